"""An outside program in Python that rates screw packages through libqhcalc.so: package_host.py LIBRARY. Ends with 0 when
every answer is right."""
import ctypes
import math
import os
import struct
import sys
import tempfile

pages = tempfile.TemporaryDirectory()
os.environ["TMPDIR"] = pages.name
library = ctypes.CDLL(sys.argv[1])
failures = 0
OUT = None  # in a list of arguments: a real number that comes back


def check(about, holds):
    global failures
    if not holds:
        print("wrong:", about)
        failures += 1


def near(found, expected, share=0.001):
    return all(abs(f - e) <= share * abs(e) for f, e in zip(found, expected, strict=True))


def call(name, arguments, result=ctypes.c_int32):
    """The routine's result, if it has one, and what came back."""
    routine = getattr(library, name)
    routine.restype = result
    cells = [ctypes.c_int32(a) if isinstance(a, int) else ctypes.c_float(-1 if a is OUT else a) for a in arguments]
    answer = routine(*map(ctypes.byref, cells))
    return ([answer] if result else []) + [cell.value for cell, a in zip(cells, arguments) if a is OUT]


def rate(words):
    """status, and the words of the output with the page's name as the first"""
    record = b"".join(struct.pack("<i" if isinstance(w, int) else "<f", w) for w in words)
    output = ctypes.create_string_buffer(132)
    status = library.RATINGLINK_DRAV1(record, output)
    return status, [output.value.decode(), 0, 0, 0, *struct.unpack("<18fi10f", output.raw[16:])]


# R22 with liquid injection, economizer and side load.
WORDS = [6, 2, 4, 8, 100.0, 2950.0, 0, 0.0, 2, 1, 122.0, 122.0, -4.0, 9.0, 113.0, 3.6, 0.0, 0.0, 0.0, 0.0, 0, 0, 0, 160.0,
         -1, 1, 9.0, 0.1, 1.8, 1.5, 0, 0.0, -1, 5.0, 45.0, 2.0, 3.6, 1.0]

status, out = rate(WORDS[:32] + [0] + WORDS[33:])
check("rating", status == 0 and near([out[4], out[6], out[9], out[15], out[22]], [96.7, 189.3, 338.2, 160, 8], 0.01))
check("page", "</html>" in open(os.path.join(pages.name, out[0]), encoding="latin-1").read().lower())

# Whatever one word holds, the rating ends with a status or with numbers.
for place, word in enumerate(WORDS):
    for wrong in (-2**31, -2, 99, 2**31 - 1) if isinstance(word, int) else (math.nan, math.inf, -1e30, 1e30, 0.0):
        status, out = rate(WORDS[:place] + [wrong] + WORDS[place + 1:])
        sound = all(map(math.isfinite, out[4:])) and out[6] > 0
        check(f"word {place} = {wrong}: {out}", status != 0 or sound)
        check(f"index {wrong} in word {place} is refused", status != 0 or place > 3)

FLOAT = ctypes.c_float
CALLS = [
    ("SCREWCOMPEFF", [23, 233, 233.0, 0.0, 1, 2, 3550.0, 165.0, 4.0] + [OUT] * 7, ctypes.c_int32,
     [0, 0.9357, 0.7979, 0.9357, 0.7979, 0, 1, 1]),
    ("SCREWCOMPEFF", [23, 355, 355.0, 0.0, 2, 2, 3550.0, 165.0, 4.0] + [OUT] * 7, ctypes.c_int32,
     [6002, -1, -1, -1, -1, 0, -1, -1]),
    ("GETPARTLOADCORR", [2, 4.0, 85.0, OUT, OUT], ctypes.c_int32, [0, 0.7911, 0.8911]),
    ("GETPARTLOADCORR", [3, 4.0, 85.0, OUT, OUT], ctypes.c_int32, [8001, 1, 1]),
    ("VOLUMERATIOEFFDATACORR", [200.0, 40.0, 3.5, 2.2, 1.3, OUT, OUT], ctypes.c_int32, [0, 1.0016, 0.8846]),
    ("VOLUMERATIOEFFDATACORR", [200.0, math.nan, 3.5, 2.2, 1.3, OUT, OUT], ctypes.c_int32, [1, 1, 1]),
    ("LIOCCORR", [1, 2, 100.0, 20.0, 195.0, 80.0, 4, OUT, OUT], None, [0.9769, 0.9672]),
    ("GETOILPROPS_L", [3, 104.0] + [OUT] * 6, ctypes.c_int32, [0, 7.2254, 0.47164, 152.75, 58.526, 67.597, 0.07544]),
    ("GETOILPROPS_L", [8, 104.0] + [OUT] * 6, ctypes.c_int32, [1, 0, 0, -1, 0, 0, 0]),
    ("CALCGASVALVEPRESDROP", [12.0, 2.0, 0.0, 20.0, 0.5, 100.0], FLOAT, [1.2565]),
    ("FRICTIONFACTOR", [2.0, 5.0, 1.0, 1.0, 2], FLOAT, [64 / 3000]),
    ("CALCPIPEPRESDROP", [2.0, 100.0, -10.0, 0.0, 62.4, 2.7, 2], FLOAT, [-4.3333]),
]
for name, arguments, result, expected in CALLS:
    found = call(name, arguments, result)
    check(f"{name}{arguments}: {found}", near(found, expected))
    for place, argument in enumerate(arguments):  # it comes back from these as well
        if argument is not OUT:
            wrong = -2**31 if isinstance(argument, int) else math.nan
            call(name, arguments[:place] + [wrong] + arguments[place + 1:], result)

sys.exit(failures != 0)
