#!/usr/bin/env python3
"""batch_keywords.py LIBRARY: holds the table of keywords in docs/libraries.md to the library.

The page names the keywords that the library knows. A value just outside a keyword's range gives the result of the value
that the page names for it, and so does a keyword that is not given.
"""
import ctypes
import os
import pathlib
import re
import sys
import tempfile

TOP = pathlib.Path(__file__).resolve().parents[2]
page = (TOP / "docs/libraries.md").read_text("utf-8")
rows = re.findall(r"^\| `([a-z. ]+)` \|.*\| *(.*?) *\| *(.*?) *\| (.*?) \|$", page, re.M)
known = re.findall(r'^    {"([a-z. ]+)",', (TOP / "src/batch/keywords.cpp").read_text("utf-8"), re.M)
faults = [f"only page or library has '{keyword}'" for keyword in {row[0] for row in rows} ^ set(known)]

# A unit whose result shows nearly every value.
UNIT = {"input unit system": 0, "output unit system": 0, "high stage compressor designation": "NRV 163HM",
        "drive shaft speed": 2970, "evaporating temperature": -30, "economizer mode": 2, "side load capacity": 10}
library = ctypes.CDLL(sys.argv[1])


def result(keyword, value):
    lines = [f"{v!s:20}{k}\n" for k, v in {**UNIT, keyword: value}.items() if v is not None]
    (root / "C/WORK/BATCHINPUT/DRAV1_BATCH.IN").write_text("".join(lines))
    library.QH1781()
    return (root / "C/WORK/BATCHOUTPUT/DRAV1_BATCH.OUT").read_bytes().splitlines()[2:]  # behind the time


with tempfile.TemporaryDirectory() as folder:
    os.environ["QRCROOT"] = folder
    root = pathlib.Path(folder)
    (root / "registry.txt").write_text("[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera]\n")
    (root / "C/WORK/BATCHINPUT").mkdir(parents=True)
    for keyword, span, outside, absent in rows:
        cases = [(int(span.split(" to ")[1]) + 1, outside)] if span else []
        if re.fullmatch(r"[-\d.]+", absent):
            cases.append((None, absent))
        faults += [f"'{keyword}' {given} is not taken as {taken}"
                   for given, taken in cases if result(keyword, given) != result(keyword, taken)]
sys.exit("\n".join(faults) or 0)
