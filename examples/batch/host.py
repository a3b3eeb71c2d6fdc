#!/usr/bin/env python3
"""Has libqhcalc.so compute the units of keyword files and prints the result files.

QRCDATA=$PWD/build/DATA/ examples/batch/host.py build/lib/libqhcalc.so examples/batch/*.in
"""
import ctypes
import os
import pathlib
import sys
import tempfile

library = ctypes.CDLL(os.path.abspath(sys.argv[1]))
with tempfile.TemporaryDirectory() as folder:
    os.environ["QRCROOT"] = folder
    root = pathlib.Path(folder)
    (root / "registry.txt").write_text("[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera]\n")
    (root / "C/WORK/BATCHINPUT").mkdir(parents=True)
    for name in sys.argv[2:]:
        (root / "C/WORK/BATCHINPUT/DRAV1_BATCH.IN").write_bytes(pathlib.Path(name).read_bytes())
        library.QH1781()
        print((root / "C/WORK/BATCHOUTPUT/DRAV1_BATCH.OUT").read_text("cp865"))
