#!/usr/bin/env python3
"""make_plate_fluids.py TABLE FILE: writes the plate library's fluid database, as src/hxplate/fluids/fluid_file.cpp
reads it."""
import struct
import sys
from dataclasses import dataclass, field

from catalogue import numbered_rows

VERSION = 1
NOT_GIVEN, NO_CODE = -1e35, -32767
HOTTEST_VAPOUR = 150.0  # °C
RECORD = struct.Struct("<i20sh23f2h8f23f")
assert RECORD.size == 246


@dataclass
class Fluid:
    name: str
    ids: list
    model: int
    gas: bool
    limits: list
    concentration: float
    constants: list = field(default_factory=lambda: [NOT_GIVEN] * 4)
    liquid: list = field(default_factory=list)
    vapour: list = field(default_factory=list)


def numbers(cells, count):
    if len(cells) != count:
        raise ValueError(f"{count} values expected")
    return [NOT_GIVEN if cell == "-" else float(cell) for cell in cells]


def take_row(fluids, kind, name, *cells):
    if kind == "fluid":
        ids, model, phase, *values = cells
        ids = [int(number) for number in ids.split(",")]
        if len(name) > 20 or name in fluids or any(set(ids) & set(other.ids) for other in fluids.values()):
            raise ValueError("name too long, or name or id used twice")
        *limits, concentration = numbers(values, 3)
        gas = {"liquid": False, "gas": True}[phase]
        fluids[name] = Fluid(name, ids, NO_CODE if model == "-" else int(model), gas, limits, concentration)
    elif kind == "constants":
        fluids[name].constants = numbers(cells, 4)
    else:
        points, width = {"liquid": (fluids[name].liquid, 5), "vapour": (fluids[name].vapour, 6)}[kind]
        if len(points) == 3:
            raise ValueError("more than three points")
        points.append(numbers(cells, width))


def read_fluids(path):
    fluids = {}
    for number, cells in numbered_rows(path):
        try:
            take_row(fluids, *cells)
        except (ValueError, KeyError, TypeError) as fault:
            sys.exit(f"{path}:{number}: {fault!r}")
    return fluids.values()


def part(points, limits, tables):
    """Three temperatures, the two limits, and three values for each of the tables."""
    def column(index):
        values = [point[index] for point in points if index < len(point)]
        return values + [NOT_GIVEN] * (3 - len(values))
    return column(0) + limits + [value for index in range(1, tables + 1) for value in column(index)]


def record(fluid, fluid_id):
    vapour_limits = [fluid.limits[0], HOTTEST_VAPOUR] if fluid.vapour else [NOT_GIVEN] * 2
    newtonian = True
    return RECORD.pack(fluid_id, fluid.name.encode("ascii"), fluid.model, *part(fluid.liquid, fluid.limits, 6),
                       newtonian, fluid.gas, fluid.concentration, *[NOT_GIVEN] * 3, *fluid.constants,
                       *part(fluid.vapour, vapour_limits, 6))


def main(table, target):
    records = [record(fluid, fluid_id) for fluid in read_fluids(table) for fluid_id in fluid.ids]
    with open(target, "wb") as file:
        file.write(struct.pack("<h", VERSION) + b"".join(records))


if __name__ == "__main__":
    main(*sys.argv[1:])
