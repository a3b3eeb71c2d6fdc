#!/usr/bin/env python3
"""Fails when a source file includes a folder, or a room of its folder, that cmake/folders.cmake puts behind its own."""
import pathlib
import re
import sys

top = pathlib.Path(__file__).resolve().parents[2]
lists = {name: words.split()
         for name, words in re.findall(r"^set\((\w+) ([^)]*)\)", (top / "cmake/folders.cmake").read_text(), re.M)}
folders = lists["FOLDERS"]


def up_to(order, name):
    return order[: order.index(name) + 1]


def faults_of(path):
    folder, *inside = path.relative_to(top / "src").parts
    if folder == "programs":
        return
    if folder not in folders:
        yield "lies in no known folder"
        return
    usable = lists.get(f"STANDS_ON_{folder}", up_to(folders, folder)) + [folder]
    rooms = lists.get(f"ROOMS_{folder}", [])
    room = inside[0] if len(inside) > 1 else None
    if room and room not in rooms:
        yield "lies in no known room"
        return
    for used, used_room in re.findall(r'^#include "(\w+)/(?:(\w+)/)?', path.read_text(errors="replace"), re.M):
        if used in folders and used not in usable:
            yield f"includes {used}/"
        elif used == folder and room and used_room and used_room not in up_to(rooms, room):
            yield f"includes {used}/{used_room}/"


wrong = [f"{path.relative_to(top)} {fault}"
         for path in sorted((top / "src").rglob("*.[ch]*")) for fault in faults_of(path)]
print("\n".join(wrong))
sys.exit(bool(wrong))
