#!/usr/bin/env python3
"""Makes THLIMITS.BNR and REFCORR.BNR: make_plate_data.py PLATE_TABLE DATA_FOLDER

Both are packed, little-endian. Their readers are src/hxplate/plates/plate_limits.h and refrigerant_corrections.h.
"""
import collections
import pathlib
import struct
import sys

from catalogue import check_columns, numbered_rows

RECORD_LENGTH = 96
RANGES = 4
NOT_GIVEN = -32767
ANY_FLUID = -1

# max plates, port, port distance, width, length, gap, enlargement
PRESSING_RANGES = [(4, 2000), (0.005, 0.5), (0.1, 3), (0.03, 2), (0.1, 3), (1, 10), (1, 1.5)]

Law = collections.namedtuple("Law", "factor ranges")
Pressing = collections.namedtuple("Pressing", "max_plates port port_distance width length gap enlargement")
Model = collections.namedtuple("Model", "name kind pressing channel_types")


class Catalogue:
    def __init__(self, path):
        self.laws, self.pressings, self.models, self.corrections = {}, {}, [], {}
        for number, words in numbered_rows(path):
            try:
                self.take(*words)
            except KeyError as unknown:
                sys.exit(f"{path}:{number}: {unknown} stands in no row above")
            except (TypeError, ValueError) as fault:
                sys.exit(f"{path}:{number}: {fault}")

    def take(self, key, name, *words):
        if key in ("heat", "friction"):
            self.laws[key, name] = Law(float(words[0]), [tuple(map(float, word.split(":"))) for word in words[1:]])
        elif key == "wall_viscosity_exponent":
            self.wall_exponent = float(name)
        elif key == "pressing":
            check_columns(words, PRESSING_RANGES)
            self.pressings[name] = Pressing(int(words[0]), *map(float, words[1:]))
        elif key == "model":
            self.models.append(Model(name, words[0], self.pressings[words[1]], words[2:]))
        elif key == "correction":
            self.corrections[name] = float(words[0])
        else:
            raise ValueError(f'unknown row "{key}"')


def record(*fields):
    """A record of zeros with the fields (offset, format, values...) put in."""
    raw = bytearray(RECORD_LENGTH)
    for offset, form, *values in fields:
        struct.pack_into("<" + form, raw, offset, *values)
    return raw


def padded(text, width):
    if len(text) > width:
        raise ValueError(f'"{text}" is longer than {width} characters')
    return text.ljust(width).encode("ascii")


def law_field(offset, law, scale=1.0):
    """First range counted from 1, bound and exponent of four ranges with the unused ones in front, last factor."""
    unused = RANGES - len(law.ranges)
    pairs = [0.0, 0.0] * unused + [value for pair in law.ranges for value in pair]
    return offset, "h9f", unused + 1, *pairs, law.factor * scale


def friction_scale(pressing):
    """Turns a Fanning factor into the file's: channel loss in Pa = 1e6 × factor × (flow per channel)² / density."""
    gap = pressing.gap / 1000
    return 2 * pressing.length / (2 * gap * (gap * pressing.width) ** 2) * 1e-6


def plate_records(catalogue, model):
    """The main record, the two law records of every channel type, then the data record of every channel type."""
    p, wall = model.pressing, (catalogue.wall_exponent, 0, 0)
    records = [record((12, "3h", len(model.channel_types), 0, NOT_GIVEN), (28, "2s", padded(model.kind, 2)),
                      (32, "3s", b"  *"), (36, "hf", p.max_plates, p.port), (46, "f", p.port_distance))]
    for number, name in enumerate(model.channel_types, 1):
        records.append(record((0, "6sh", padded(name, 6), number), law_field(8, catalogue.laws["heat", name[0]])))
        records.append(record(law_field(4, catalogue.laws["friction", name[0]], friction_scale(p))))
    data = record((4, "f", 2000 / p.width), (12, "4f", p.width * p.length * p.enlargement, p.enlargement, p.port,
                                             2 * p.gap), (32, "f", 3.0), (44, "6f", *wall, *wall))
    return records + [data] * len(model.channel_types)


def limits_file(catalogue):
    names, plates = [], []
    for model in catalogue.models:
        names.append(record((0, "8s", padded(model.name, 8)), (24, "h", len(plates) + 1)))
        plates += plate_records(catalogue, model)
    return b"".join([record(), record((4, "h", len(names)))] + names + plates)


def corrections_file(catalogue):
    raw = b""
    for model in catalogue.models:
        for side in (0, 1):
            raw += struct.pack("<10s3h", model.name.encode("ascii"), side, ANY_FLUID, len(catalogue.corrections))
            for corrugation, value in catalogue.corrections.items():
                raw += struct.pack("<10sf2h5f", corrugation.encode("ascii"), 0, 0, model.pressing.max_plates,
                                   0, 0, 0, 0, value)
    return raw


if __name__ == "__main__":
    table, folder = map(pathlib.Path, sys.argv[1:])
    plates = Catalogue(table)
    (folder / "THLIMITS.BNR").write_bytes(limits_file(plates))
    (folder / "REFCORR.BNR").write_bytes(corrections_file(plates))
