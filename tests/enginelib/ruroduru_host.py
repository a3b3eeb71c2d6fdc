"""An outside program in Python that feeds the second brand's property routines with whatever a careless caller might:
ruroduru_host.py LIBRARY. A routine answers numbers, or a status and leaves the caller's values alone."""
import ctypes
import itertools
import math
import os
import sys
import tempfile

library = ctypes.CDLL(sys.argv[1])
INDICES = (23, 15, 31, 0, -1, 36, 2**31 - 1)
VALUES = (math.nan, math.inf, -1e30, -500, 0, 1.4, 60, 650, 1e30)
UNKNOWN_INDEX = 3002


def call(name, whole_numbers, reals):
    cells = [ctypes.c_float(value) for value in reals]
    before = [bytes(cell) for cell in cells]
    status = getattr(library, name)(*[ctypes.byref(ctypes.c_int32(n)) for n in whole_numbers], *map(ctypes.byref, cells))
    about = f"{name}{whole_numbers}{reals}: status {status}, {[cell.value for cell in cells]}"
    assert (status == UNKNOWN_INDEX) == (not 1 <= whole_numbers[0] <= 35), about
    if status == 0:
        assert not any(math.isnan(cell.value) for cell in cells), about
    else:
        assert before == [bytes(cell) for cell in cells], about


def standard_error_of(action):
    with tempfile.TemporaryFile() as file:
        own = os.dup(2)
        os.dup2(file.fileno(), 2)
        try:
            action()
        finally:
            os.dup2(own, 2)
        file.seek(0)
        return file.read().decode()


def wrong_index():
    call("RURPROP_L", (36, 1), [14] + [0] * 6)


library.TURNMESSAGESOFF()
assert standard_error_of(wrong_index) == ""
for index, first, second in itertools.product(INDICES, VALUES, VALUES):
    for kind in (*range(14), 100, 201):
        call("RURPROP_L", (index, kind), [first, second, first, second, 0, first, 0])
        call("RURPROP_LM", (index, kind), [first, first, second, first, 0, second, 0])
    for units in ("", "_M"):
        call("REFPHYSPROP_SUPERHEAT" + units, (index,), [first, second] + [0] * 8)
        call("REFPHYSPROP_DEWPOINT" + units, (index,), [first] + [0] * 8)
        call("REFPHYSPROP_BUBBLEPOINT" + units, (index,), [first] + [0] * 4)

library.TURNMESSAGESON()
line = standard_error_of(wrong_index)
assert line.startswith("Error in RurProp_L: Error # 3002 RefrigIndex = 36 ") and line.count("\n") == 1, line
