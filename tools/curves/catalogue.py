"""The tables of catalogue/: one row a line, first the kind of row, then its columns; texts with blanks in double quotes."""
import shlex


def read_rows(path):
    """Rows by kind, in the order of the file: kind -> list of columns (texts)."""
    rows = {}
    with open(path, encoding="utf-8") as lines:
        for line in lines:
            columns = shlex.split(line, comments=True)
            if columns:
                rows.setdefault(columns[0], []).append(columns[1:])
    return rows


def fixed_arrays(rows):
    """name -> list of rows of numbers"""
    arrays = {}
    for name, *values in rows["fixed"]:
        arrays.setdefault(name, []).append([float(x) for x in values])
    return arrays
