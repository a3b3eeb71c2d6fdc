"""The tables of catalogue/: one row a line, first the kind of row, then its columns; texts with blanks in double quotes."""
import shlex
import sys


def numbered_rows(path):
    """(line number, words) of every row; # begins a comment."""
    with open(path, encoding="utf-8") as lines:
        for number, line in enumerate(lines, 1):
            try:
                words = shlex.split(line, comments=True)
            except ValueError as fault:
                sys.exit(f"{path}:{number}: {fault}")
            if words:
                yield number, words


def read_table(path):
    """The rows as lists of words, in the order of the file."""
    return [words for _, words in numbered_rows(path)]


def check_columns(columns, ranges):
    """ValueError unless there is a column for each range and each figure lies within its own. None stands for a text."""
    if len(columns) != len(ranges):
        raise ValueError(f"{len(columns)} columns instead of {len(ranges)}")
    for column, limits in zip(columns, ranges):
        if limits and not limits[0] <= float(column) <= limits[1]:
            raise ValueError(f"{column} does not lie between {limits[0]} and {limits[1]}")


def read_rows(path, ranges):
    """Rows by kind, in the order of the file: kind -> list of columns (texts). `ranges` has those of `check_columns` for
    the kinds that are checked; a mistake ends the program with its place in the file."""
    rows = {}
    for number, (kind, *columns) in numbered_rows(path):
        try:
            if kind in ranges:
                check_columns(columns, ranges[kind])
        except ValueError as fault:
            sys.exit(f"{path}:{number}: {fault}")
        rows.setdefault(kind, []).append(columns)
    return rows


def read_refrigerants(path):
    """code -> constants of the vapour pressure and isentropic exponent"""
    rows = read_rows(path, {"refrigerant": [(1, 99), None, (5, 15), (500, 5000), (150, 300), (1, 1.7)]})
    return {int(code): tuple(map(float, constants)) for code, _, *constants in rows["refrigerant"]}


def fixed_arrays(rows):
    """name -> list of rows of numbers"""
    arrays = {}
    for name, *values in rows["fixed"]:
        arrays.setdefault(name, []).append([float(x) for x in values])
    return arrays
