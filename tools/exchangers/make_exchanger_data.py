#!/usr/bin/env python3
"""Makes the exchanger files of the data folder: make_exchanger_data.py CATALOGUE_FOLDER DATA_FOLDER

The files are packed binary records of fixed length, counted from 1, little-endian, texts padded with blanks. Their
readers are src/exchanger/catalogue/geometry_files.h and the engine library.
"""
import math
import pathlib
import re
import struct
import sys

from catalogue import numbered_rows, read_table
from make_plate_names import plate_names
from tube_plates import ROW_PITCH, TUBE_PITCH, TubePlate

# material: code in the records, density kg/m³, modulus of elasticity N/m²
MATERIALS = {"steel": (0, 7850, 2.06e11), "copper": (1, 8930, 1.2e11), "titanium": (3, 4510, 1.05e11)}
PLATE_TYPE = "TRIA"


class Record:
    """A record of blanks or zeros into which fields are put at their byte offsets."""

    def __init__(self, length):
        self.bytes = bytearray(length)

    def text(self, offset, width, text):
        raw = text.encode("latin-1")
        if len(raw) > width:
            raise ValueError(f'"{text}" is longer than {width} characters')
        self.bytes[offset : offset + width] = raw.ljust(width)

    def integer(self, offset, *values):
        struct.pack_into(f"<{len(values)}i", self.bytes, offset, *values)

    def real(self, offset, *values):
        struct.pack_into(f"<{len(values)}f", self.bytes, offset, *values)

    def byte(self, offset, value):
        self.bytes[offset] = value


def write_file(path, length, records):
    """Writes the records (or their bytes) behind each other."""
    raw = b"".join(bytes(r.bytes) for r in records)
    assert len(raw) == length * len(records)
    path.write_bytes(raw)


def count_record(length, last):
    record = Record(length)
    record.integer(0, last)
    return record


def text_list(length, width, texts):
    """Texts behind each other, blank to the end of the record."""
    if len(texts) * width > length:
        raise ValueError(f"{len(texts)} entries are too many for one record")
    record = Record(length)
    record.text(0, length, "".join(text.ljust(width) for text in texts))
    return record


def model_size(model):
    """Shell diameter in m, tube length in m and passes that the model's name tells; None for a name without them."""
    code = re.fullmatch(r"(\d\d)(\d\d)(\d)0", model)
    return (int(code[1]) / 100, int(code[2]) / 10, int(code[3])) if code else None


def check_models(models, tubes):
    for model in models:
        size = model_size(model)
        named_by_size = tubes != "none" or model[0].isdigit()
        if named_by_size and not (size and size[0] and size[1] and bool(size[2]) == (tubes != "none")):
            raise ValueError(f'"{model}" is no model: it takes the form DDLLP0')


class Catalogue:
    def __init__(self, path):
        self.stamp, self.pipes, self.types, self.lists = "", [], [], {}
        for number, row in numbered_rows(path):
            try:
                self.add(*row)
            except ValueError as fault:
                sys.exit(f"{path}:{number}: {fault}")

    def add(self, kind, *row):
        if kind == "stamp":
            self.stamp = row[0]
        elif kind == "pipe":
            self.pipes.append(row)
        elif kind == "type":
            self.types.append(row)
        elif kind == "list":
            check_models(row[2:], row[1])
            self.lists.setdefault(row[0], []).extend((model, row[1]) for model in row[2:])
        else:
            raise ValueError(f'unknown line "{kind}"')


def pipe_record(row, stamp):
    key, material, *numbers, description = row
    surface = numbers.pop(9)
    (d1, d2, di, wall, outer, inner, fin, fin_conductivity, pitch, slowest, fastest,
     inner_share, inner_height, inner_times, roughness) = map(float, numbers)
    d1, d2, di, fin, pitch, inner_height = (value / 1000 for value in (d1, d2, di, fin, pitch, inner_height))
    surface = math.pi * d1 if surface == "-" else float(surface)
    code, density, modulus = MATERIALS[material]
    record = Record(200)
    record.text(0, 10, key)
    record.text(10, 8, stamp)
    record.text(18, 8, "")
    record.text(26, 4, "CAT1")
    record.text(30, 40, description)
    record.real(70, d1, d2, fin, fin_conductivity, pitch, surface)
    record.real(98, di, math.pi / 4 * di**2)
    if inner_share:
        record.real(106, inner_height, 0, wall, inner_share)  # their thickness doesn't count in any rating
    record.real(126, roughness, (d2 - di) / 2, wall, surface / (inner_times * math.pi * di), 0.00015)
    inertia = math.pi / 64 * (d2**4 - di**4)
    record.real(146, math.pi / 4 * (d2**2 - di**2) * density, inertia, modulus)
    record.integer(158, int(outer), int(inner), code)
    record.real(170, slowest, fastest, -1, 0.8)
    return record


def write_pipes(folder, catalogue):
    keys = [pipe[0] for pipe in catalogue.pipes]
    numbers = Record(1000)
    numbers.integer(0, *range(2, len(keys) + 2))
    write_file(folder / "PIPEDATA.IN0", 1000, [Record(1000), text_list(1000, 10, keys), numbers])
    pipes = [pipe_record(pipe, catalogue.stamp) for pipe in catalogue.pipes]
    write_file(folder / "PIPEDATA.DA0", 200, [count_record(200, len(pipes) + 1), *pipes])


def plate_records(plate, stamp):
    """The plate record and the count record behind it."""
    record = Record(1024)
    record.text(0, 4, PLATE_TYPE)
    record.text(4, 6, plate.designation)
    record.text(10, 8, stamp)
    record.text(18, 4, "CAT1")
    record.real(22, plate.diameter, ROW_PITCH, TUBE_PITCH)
    record.text(34, 4, "SYNN")  # staggered, a row on the axis, no exceptions of the pitches
    record.byte(38, len(plate.rows))
    record.byte(39, plate.rows_below_axis)
    for place, (_, tubes) in enumerate(plate.rows):
        record.byte(44 + 10 * place, tubes)
    count = Record(1024)
    count.integer(102, plate.tube_count)
    count.real(106, plate.centre_row_tubes, 1.0, -1.0, plate.bundle_clearance)
    return [record, count]


def write_plates(folder, catalogue, plates):
    types = Record(1024)
    types.text(0, 800, PLATE_TYPE)
    types.integer(4, 3)
    designations = Record(1024)
    designations.text(0, 1000, "")
    for place, plate in enumerate(plates):
        designations.text(10 * place, 6, plate.designation)
        designations.integer(10 * place + 6, 2 + 2 * place)
    write_file(folder / "TUBEPLAT.IN0", 1024, [Record(1024), types, designations])
    records = [record for plate in plates for record in plate_records(plate, catalogue.stamp)]
    write_file(folder / "TUBEPLAT.DA0", 1024, [count_record(1024, len(records) + 1), *records])


def baffle_spaces(rule, diameter, length):
    if rule == "1":
        return 1
    spacing = {"b": 0.45, "o": 0.25, "n": 0.16}[rule] * diameter
    return max(3, int(length / spacing + 0.5))


def model_record(row, model, tubes, plate, stamp):
    type_code, _, tube_model, shell_model, class_code, pipe, baffles, *_ = row
    diameter, length, passes = model_size(model) or (1.0, 1.0, 1)
    passes = max(1, passes)
    vessel = class_code[1] == "8"
    record = Record(300)
    record.text(0, 8, stamp)
    record.text(8, 8, "")
    record.text(16, 4, "CAT1")
    for offset, width, text in ((20, 4, type_code), (24, 6, model), (30, 4, PLATE_TYPE), (34, 6, plate.designation)):
        record.text(offset, width, text)
    record.text(40, 10, pipe)
    record.integer(50, int(tube_model), int(shell_model), passes, baffle_spaces(baffles, diameter, length))
    record.real(66, 0.25 * diameter, 0, 0, 0.005, diameter, 0, length, 0.030)
    record.real(98, 0.25 * diameter, (0.15 if vessel else 0.25) * diameter, 0.35 * diameter, 0.35 * diameter)
    record.real(114, 0.25 * diameter if vessel or tubes == "receiver" else 0)
    record.real(122, 0.0015)
    record.text(126, 1, "X")
    record.real(147, 0.030)
    per_pass = plate.tube_count // passes
    in_pass = [per_pass] * (passes - 1) + [plate.tube_count - per_pass * (passes - 1)]
    # Only the first six passes have a place of their own.
    in_pass = (in_pass + [0] * 6)[:6]
    record.real(155, *in_pass[:3])
    record.real(231, *in_pass[3:])
    record.integer(183, 1)
    record.real(191, 1)
    record.integer(195, 1)
    record.integer(243, 1 if vessel else 0)
    return record


def write_models(folder, catalogue, plates):
    index = Record(12000)
    index.text(0, 3000, "")
    type_list = Record(12004)
    type_list.text(0, 400, "")
    lists, name_lists, models = [], [], []
    for place, row in enumerate(catalogue.types):
        type_code, kind, class_code, model_list = row[0], row[1], row[4], catalogue.lists[row[7]]
        index.text(30 * place, 4, type_code)
        index.integer(30 * place + 4, 3 + 2 * place)
        index.text(30 * place + 8, 22, kind + " " + class_code.ljust(20, "0"))
        type_list.text(4 * place, 4, type_code)

        names = [model for model, _ in model_list]
        numbers = Record(12000)
        numbers.integer(0, *range(len(models) + 2, len(models) + 2 + len(names)))
        lists += [text_list(12000, 6, names), numbers]
        name_list = Record(12004)
        name_list.integer(0, len(names))
        name_list.text(4, 12000, "".join(name.ljust(6) for name in names))
        name_lists.append(name_list)
        for model, tubes in model_list:
            plate = plates[plate_key(model, tubes)]
            models.append(model_record(row, model, tubes, plate, catalogue.stamp))
    write_file(folder / "EXCHDATA.II0", 12000, [Record(12000), index, *lists])
    write_file(folder / "EXCHDATA.SS0", 12004, [type_list, *name_lists])
    write_file(folder / "EXCHDATA.DA0", 300, [count_record(300, len(models) + 1), *models])


def plate_key(model, tubes):
    return (0, "none") if tubes == "none" else (int(model[:2]), tubes)


def write_packages(folder, rows):
    elements = ("kind", "compressor", "length", "width", "height", "weight", "dampers", "charge")
    lines = []
    for row in rows:
        lines.append("<package>*start*</package>")
        lines += [f"<{element}>{value}</{element}>" for element, value in zip(elements, row, strict=True)]
        lines.append("<package>*end*</package>")
    (folder / "PACKAGES.XML").write_text("\n".join(lines) + "\n", encoding="latin-1")


def main():
    catalogue_folder, data_folder = map(pathlib.Path, sys.argv[1:3])
    catalogue = Catalogue(catalogue_folder / "exchangers.txt")
    catalogue.lists["plates"] = [(model, "none") for model in plate_names(catalogue_folder / "plates.txt")]
    keys = sorted({plate_key(*entry) for models in catalogue.lists.values() for entry in models})
    plates = {key: TubePlate(*key) for key in keys}
    data_folder.mkdir(parents=True, exist_ok=True)
    write_pipes(data_folder, catalogue)
    write_plates(data_folder, catalogue, list(plates.values()))
    write_models(data_folder, catalogue, plates)
    write_packages(data_folder, read_table(catalogue_folder / "packages.txt"))


if __name__ == "__main__":
    main()
