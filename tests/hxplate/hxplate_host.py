#!/usr/bin/env python3
"""hxplate_host.py LIBRARY INPUT: a Python program that rates one evaporator at several loads through libhxplate.so."""
import ctypes
import os
import pathlib
import re
import sys
import tempfile

library = ctypes.CDLL(sys.argv[1])
example = pathlib.Path(sys.argv[2]).read_text()


def values(name):
    """The lines of a result file by their key."""
    found = {}
    for line in pathlib.Path(name).read_text("cp437").splitlines():
        found.setdefault(line[35:], []).append(line[:20].strip())
    return found


def rate(kilowatts):
    pathlib.Path("HXRATE.INP").write_text(re.sub(r"(?m)^\S+(?= +heat load)", str(kilowatts), example))
    library.hxplate()
    return values("HXRATE.OUT")


with tempfile.TemporaryDirectory() as folder:
    os.chdir(folder)
    open_files = os.listdir("/proc/self/fd")
    evaporating = []
    for load in (200, 280, 360, 200):
        report = rate(load)
        assert float(report["Heat Load, Hot side"][0]) == load, report
        assert abs(float(report["Margin"][0]) - 10) < 0.3, report
        assert len(values("PROFILE.OUT")["Profile, Temp., Cold side"]) == 11
        evaporating.append(float(report["Dew Point, Cold side"][0]))
    assert evaporating[0] > evaporating[1] > evaporating[2] and evaporating[3] == evaporating[0], evaporating
    assert os.listdir("/proc/self/fd") == open_files
    assert not hasattr(library, "CalculateW4K"), "the library exports nothing but its entry"
    os.chdir("/")
