#!/usr/bin/env python3
"""Fails when a source file includes a folder that stands behind its own in cmake/folders.cmake."""
import pathlib
import re
import sys

top = pathlib.Path(__file__).resolve().parents[2]
text = (top / "cmake/folders.cmake").read_text()
order = re.search(r"set\(FOLDERS ([^)]*)\)", text)[1].split()
alone = re.search(r"set\(ON_BASE_ALONE ([^)]*)\)", text)[1].split()
wrong = []
for path in sorted((top / "src").rglob("*.[ch]*")):
    folder = path.relative_to(top / "src").parts[0]
    if folder not in order:
        continue
    allowed = {"base", folder} if folder in alone else set(order[: order.index(folder) + 1])
    for used in re.findall(r'^#include "(\w+)/', path.read_text(errors="replace"), re.M):
        if used in order and used not in allowed:
            wrong.append(f"{path.relative_to(top)} includes {used}/")
print("\n".join(wrong))
sys.exit(bool(wrong))
