#!/usr/bin/env python3
"""Writes the tables of docs/jobs.md anew from the code. Each stands between <!-- NAME --> and <!-- end -->."""

import re
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]


def read(path):
    return (ROOT / path).read_text(encoding="utf-8")


def array(path, name):
    """The rows of a C++ array, with the file's text constants written out."""
    source = read(path)
    rows = re.search(rf"\b{name}\[\] = {{\n(.*?)\n}};", source, re.S)[1]
    for constant, text in re.findall(r'string_view (\w+) = (".*");', source):
        rows = re.sub(rf"\b{constant}\b", text, rows)
    return rows


def table(head, rows):
    return "\n".join("| " + " | ".join(row) + " |" for row in [head, ["---"] * len(head), *rows])


def models():
    derived = re.findall(r'{(\d+), "(.*?)"(?:, "(.*?)")?}', array("src/models/availability.cpp", "rows"))
    own = re.findall(r'{ *(\d+), "(.*?)", +"(.*?)", +"(.*?)", +"(.*?)"}', array("src/models/type_codes.cpp", "rows"))
    rows = []
    for code, family, sizes, high, low in own:
        fitting = (names for c, names, only in derived if c == code and only in ("", sizes))
        rows.append([family, sizes, high, "the same" if low == high else low, next(fitting, "")])
    rows.sort(key=lambda row: row[0])
    return table(["`name`", "`type` and `length`", "refrigerants", "in the low stage", "derived"], rows)


def coded(path, *names):
    """Code and name of every row that is offered."""
    rows = [row for name in names for row in array(path, name).splitlines() if "not_offered" not in row]
    pairs = re.findall(r'{(\d+), +"(.+?)"', "\n".join(rows))
    return ", ".join(f"{code} `{' '.join(name.split())}`" for code, name in pairs)


def exchangers():
    rows = re.findall(r'^type +(\w+) .* (\w+) +"(.*)"$', read("catalogue/exchangers.txt"), re.M)
    return table(["`name`", "use", "list of models"], [[name, use, sizes] for name, sizes, use in rows])


def tags():
    groups = re.split(r" *// (.*)\n", array("src/xmlio/job/tag_dictionary.h", "tags"))[1:]
    lists = [", ".join(f"{n} `{name}`" for n, name in re.findall(r'{(\d+), "(.*?)"}', rows)) for rows in groups[1::2]]
    return table(["group", "elements"], zip(groups[::2], lists))


MEDIA = "src/records/medium_names.cpp"
TABLES = {
    "models": models(),
    "refrigerants": coded(MEDIA, "refrigerants"),
    "brines": coded(MEDIA, "brines", "other_brines"),
    "oils": coded(MEDIA, "compressor_oils"),
    "exchangers": exchangers(),
    "tags": tags(),
}

page = re.sub(r"(<!-- (\w+) -->\n).*?(<!-- end -->)", lambda m: f"{m[1]}\n{TABLES[m[2]]}\n\n{m[3]}",
              read("docs/jobs.md"), flags=re.S)
(ROOT / "docs/jobs.md").write_text(page, encoding="utf-8")
