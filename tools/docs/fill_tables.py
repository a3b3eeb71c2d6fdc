#!/usr/bin/env python3
"""Writes the tables of the pages anew from the code and the built server.

Each stands between <!-- NAME --> and <!-- end -->.
"""

import re
import shlex
from pathlib import Path

import server

ROOT = Path(__file__).resolve().parents[2]
PAGES = ["docs/products.md", "docs/errors.md"]
MEDIA = "src/records/medium_names.cpp"
TAGS = "src/elements/tag_dictionary.h"


def read(path):
    return (ROOT / path).read_text(encoding="utf-8")


def array(path, name):
    """The rows of a C++ array, with the file's text constants written out."""
    source = read(path)
    rows = re.search(rf"\b{name}\[\] = *{{\n?(.*?)\n?}};", source, re.S)[1]
    for constant, text in re.findall(r'string_view (\w+) = (".*");', source):
        rows = re.sub(rf"\b{constant}\b", text, rows)
    return rows


def catalogue(name, kind):
    """The columns of every row of this kind."""
    return [shlex.split(line)[1:] for line in read(f"catalogue/{name}.txt").splitlines() if line.startswith(kind + " ")]


def table(head, rows):
    return "\n".join("| " + " | ".join(row) + " |" for row in [head, ["---"] * len(head), *rows])


def merged(rows):
    """Rows that differ in their second column only become one."""
    groups = {}
    for first, second, *rest in rows:
        groups.setdefault((first, *rest), []).append(second)
    return [[first, " ".join(seconds), *rest] for (first, *rest), seconds in groups.items()]


def families():
    """(code, name, models, refrigerants, refrigerants in the low stage)"""
    return re.findall(r'{ *(\d+), "(.*?)", +"(.*?)", +"(.*?)", +"(.*?)"}', array("src/models/type_codes.cpp", "rows"))


def models():
    derived = re.findall(r'{(\d+), "(.*?)"(?:, "(.*?)")?}', array("src/models/availability.cpp", "rows"))
    rows = []
    for code, family, sizes, high, low in families():
        fitting = (names for c, names, only in derived if c == code and only in ("", sizes))
        rows.append([family, sizes, high, "the same" if low == high else low, next(fitting, "")])
    rows.sort(key=lambda row: row[0])
    return table(["`name`", "`type` and `length`", "refrigerants", "in the low stage", "derived"], merged(rows))


def rating(family, model, refrigerants):
    """The job that rates this compressor."""
    size, length = (model, "") if family == "BITZ" else re.fullmatch(r"(\d+)(.*)", model).groups()
    return f"""<DRAV1_INPUT>
<computation_mode>DRAV1_COMPUTATION</computation_mode>
<refrigerant_designation>{"R717" if "717" in refrigerants else "R22"}</refrigerant_designation>
<compressor>
<name>{family}</name>
<type>{size}</type>
<length>{length}</length>
<motor_capacity>0</motor_capacity>
<motor_pole_number>{6 if size in ("186", "188") else 4}</motor_pole_number>
</compressor>
</DRAV1_INPUT>
""".encode()  # the faster motor is beyond KRD 186 and 188; a screw's has 2 poles in any case


def swept_volumes(build):
    models = [(family, model, media) for _, family, sizes, media, _ in families() for model in sizes.split()]
    rows = {}
    for (family, model, _), answer in zip(models, server.answer_files(build, [rating(*model) for model in models])):
        found = {(*sections[-1:], name): value for sections, name, value in server.values(server.lines(answer))}
        speed, volume = (float(found[path]) for path in [("computed_compressor", "speed"),
                                                         ("computed_details", "swept_volume")])
        if volume:  # a model without data has none
            rows.setdefault((family, speed), []).append((3600 * volume, model))
    return table(["`name`", "rpm", "`type` and `length` with m³/h"],
                 [[family, f"{speed:.0f}", " · ".join(f"{model} {volume:.0f}" for volume, model in sorted(row))]
                  for (family, speed), row in sorted(rows.items())])


def coded(path, *names, without=()):
    """Code and name of every row that is offered."""
    rows = [row for name in names for row in array(path, name).splitlines() if "not_offered" not in row]
    pairs = re.findall(r'{(\d+), +"([^"]+)"', "\n".join(rows))
    return " · ".join(f"{code} `{' '.join(name.split())}`" for code, name in pairs if code not in without)


def refrigerants():
    return coded(MEDIA, "refrigerants", without=re.findall(r"case (\d+): +// R", read(MEDIA)))


def exchangers():
    sizes = {"plates": [model for model, *_ in catalogue("plates", "model")]}
    for name, _tubes, *listed in catalogue("exchangers", "list"):
        sizes.setdefault(name, []).extend(listed)
    rows = [[name, use, " ".join(sizes[listed])] for name, *_, listed, use in catalogue("exchangers", "type")]
    return table(["`name`", "use", "`type`"], rows)


def other_exchangers():
    header, source = "src/exchanger/catalogue/type_tables.h", "src/exchanger/catalogue/type_tables.cpp"
    codes = dict(re.findall(r'string_view (\w+) = "(\w+)";', read(header)))
    rows = []
    for use, listed in re.findall(r'{types::(\w+), +"\d+", (\w+)}', array(source, "compiled")):
        sizes = "a [plate](#plates)" if listed == "plate_names" else re.sub('[",]', "", array(source, listed))
        rows.append([codes[use], use.replace("_", " "), sizes])
    return table(["`name`", "use", "`type`"], rows)


def plates():
    kinds = {"B": "brazed", "C": "brazed", "M": "gasketed", "W": "semi-welded"}
    pressings = {name: [most, port, f"{width} × {length}"]
                 for name, most, port, _distance, width, length, *_ in catalogue("plates", "pressing")}
    rows = [[model, kinds[kind], " ".join(channels), *pressings[pressing]]
            for model, kind, pressing, *channels in catalogue("plates", "model")]
    return table(["`type`", "kind", "`channel_type`", "most plates", "port, m", "plate, m"], rows)


def chillers():
    rows = {title.partition(":")[2]: [compressor, power, evaporator, condenser]
            for _file, title, compressor, power, _poles, _speed, evaporator, condenser, _glycol
            in catalogue("projects", "project") if ":" in title}
    return table(["chiller", "compressor", "motor, kW", "evaporator", "condenser"],
                 [[name, *(f"`{cell}`" if "#" in cell else cell for cell in row)] for name, row in rows.items()])


def tags():
    groups = re.split(r" *// (.*)\n", array(TAGS, "tags"))[1:]
    lists = [", ".join(f"{n} `{name}`" for n, name in re.findall(r'{(\d+), "(.*?)"}', rows)) for rows in groups[1::2]]
    return table(["group", "elements"], zip(groups[::2], lists))


TABLES = {
    "models": models,
    "refrigerants": refrigerants,
    "brines": lambda: coded(MEDIA, "brines", "other_brines"),
    "oils": lambda: coded(MEDIA, "compressor_oils"),
    "exchangers": exchangers,
    "other_exchangers": other_exchangers,
    "plates": plates,
    "materials": lambda: coded("src/records/plate_materials.h", "plate_materials"),
    "chillers": chillers,
    "tags": tags,
}


def filled(page, build):
    """The page's text with its tables as the code and the built server have them now."""
    tables = TABLES | {"swept_volumes": lambda: swept_volumes(build)}
    return re.sub(r"(<!-- (\w+) -->\n).*?(<!-- end -->)", lambda m: f"{m[1]}\n{tables[m[2]]()}\n\n{m[3]}", read(page),
                  flags=re.S)


if __name__ == "__main__":
    for page in PAGES:
        (ROOT / page).write_text(filled(page, ROOT / "build"), encoding="utf-8")
