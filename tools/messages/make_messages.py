#!/usr/bin/env python3
"""Makes message_names.h and message_sections.h: make_messages.py MESSAGE_TABLE HEADER_FOLDER

The first is included by src/records/messages.h, the second by src/records/message_catalogue.cpp.
"""
import collections
import json
import pathlib
import re
import sys

HEAD = "// Made from catalogue/messages.txt: change that.\n#pragma once\n"
SECTION = re.compile(r"section +(\w+) +(error|warning|note) +(\d+) +slots((?: +\d+)+)")
MESSAGE = re.compile(r'message +(\d+)(?:-(\d+))? +(\w+|-) +"(.+)"')

Section = collections.namedtuple("Section", "place kind slots texts names")


def add_section(sections, place, kind, last_number, slots):
    slots = [int(slot) for slot in slots.split()]
    if any(other.kind == kind and set(other.slots) & set(slots) for other in sections):
        raise ValueError(f"one of these slots has its {kind}s already")
    sections.append(Section(place, kind, slots, [""] * int(last_number), {}))


def add_message(sections, first, last, name, text):
    section = sections[-1]
    for number in range(int(first), int(last or first) + 1):
        if not 1 <= number <= len(section.texts) or section.texts[number - 1]:
            raise ValueError(f"number {number} is taken or lies outside its section")
        section.texts[number - 1] = text
        if name == "-":
            continue
        if any(other.place == section.place and name in other.names for other in sections):
            raise ValueError(f"the name {name} is taken")
        section.names[name] = number


def read_sections(path):
    sections = []
    for number, line in enumerate(map(str.strip, path.read_text(encoding="ascii").splitlines()), 1):
        try:
            if found := SECTION.fullmatch(line):
                add_section(sections, *found.groups())
            elif sections and (found := MESSAGE.fullmatch(line)):
                add_message(sections, *found.groups())
            elif line and not line.startswith("#"):
                raise ValueError("neither a section nor a message of one")
        except ValueError as fault:
            sys.exit(f"{path}:{number}: {fault}")
    return sections


def names_header(sections):
    yield HEAD
    yield '#include "records/message_register.h"\n'
    for section in filter(lambda section: section.names, sections):
        yield f"namespace records::message::{section.place} {{"
        for name, number in section.names.items():
            yield f"constexpr Message {name}{{MessageKind::{section.kind}, {number}}};"
        yield "}\n"


def sections_header(sections):
    yield HEAD
    yield '#include "records/message_catalogue.h"\n'
    yield "namespace records::message_table {"
    for section in sections:
        yield f"constexpr std::string_view {section.place}_{section.kind}s[] = {{"
        yield from (f"    {json.dumps(text)}," for text in section.texts)
        yield "};"
    yield "constexpr MessageSection sections[] = {"
    for section in sections:
        for slot in section.slots:
            yield f"    {{{slot}, MessageKind::{section.kind}, {section.place}_{section.kind}s}},"
    yield "};\n}"


def write_if_changed(path, lines):
    """A corrected text should not have everything compiled anew."""
    text = "\n".join(lines) + "\n"
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def main(table, folder):
    sections = read_sections(pathlib.Path(table))
    write_if_changed(pathlib.Path(folder, "message_names.h"), names_header(sections))
    write_if_changed(pathlib.Path(folder, "message_sections.h"), sections_header(sections))


if __name__ == "__main__":
    main(*sys.argv[1:])
