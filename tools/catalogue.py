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


def read_rows(path):
    """Rows by kind, in the order of the file: kind -> list of columns (texts)."""
    rows = {}
    for kind, *columns in read_table(path):
        rows.setdefault(kind, []).append(columns)
    return rows


def fixed_arrays(rows):
    """name -> list of rows of numbers"""
    arrays = {}
    for name, *values in rows["fixed"]:
        arrays.setdefault(name, []).append([float(x) for x in values])
    return arrays
