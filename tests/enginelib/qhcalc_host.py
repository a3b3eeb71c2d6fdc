"""An outside program in Python that loads libqhcalc.so: qhcalc_host.py LIBRARY. Ends with 0 when every answer is right."""
import ctypes
import math
import os
import pathlib
import sys
import tempfile

library = ctypes.CDLL(sys.argv[1])
failures = 0


def call(name, *arguments, answers_value=True):
    """Calls a routine with everything by address: int and float go in, the status words behind them come out."""
    routine = getattr(library, name)
    routine.restype = ctypes.c_float if answers_value else None
    cells = [ctypes.c_int32(a) if isinstance(a, int) else ctypes.c_float(a) for a in arguments]
    status, member_status = ctypes.c_int32(-1), ctypes.c_int32(0)
    value = routine(*map(ctypes.byref, cells), ctypes.byref(status), ctypes.byref(member_status))
    return value, status.value


def check(about, routine, arguments, status, value=None):
    global failures
    found, found_status = call(routine, *arguments)
    if found_status != status or (value is not None and abs(found / value - 1) > 0.005):
        print(f"{about}: {found} with status {found_status} instead of {value} with status {status}")
        failures += 1


AMMONIA, PROPANE, R407A = 21, 68, 64
check("saturation pressure", "QH0956", (AMMONIA, 0.0), 0, 429400)
check("saturation temperature", "QH1394", (AMMONIA, 1.0e6), 0, 24.9)
check("saturation temperature without pressure", "QH1394", (AMMONIA, -1.0), 8)
check("vapour volume", "QH1357", (AMMONIA, 290752.0, -5.0), 0, 0.4277)
check("vapour volume of no temperature", "QH1357", (AMMONIA, 290752.0, math.nan), 1)
check("liquid enthalpy above the critical point", "QH1408", (AMMONIA, 140.0), 10)
check("vapour heat capacity below saturation", "QH1403", (AMMONIA, 10.0, 5.0), 9)
check("entropy of a code without formulas", "QH1400", (R407A, 0.1, 5.0), 4)
check("temperature of a code that does not exist", "QH1360", (4711, 1.0e5, 5.0), 4)
for medium, pressure in ((PROPANE, 474000), (R407A, 498400)):
    if call("QH1485", medium, answers_value=False)[1] != 0:
        print("no set-up of", medium)
        failures += 1
    check(f"saturation pressure of {medium}", "QH0956", (medium, 0.0), 0, pressure)
# After a batch call the library holds a plant, and can set its refrigerant up again.
with tempfile.TemporaryDirectory() as folder:
    os.environ["QRCROOT"] = folder
    root = pathlib.Path(folder)
    (root / "registry.txt").write_text("[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera]\n")
    (root / "C/WORK/BATCHINPUT").mkdir(parents=True)
    unit = (pathlib.Path(__file__).parents[2] / "examples/batch/reciprocating_unit.in").read_text("cp865")
    (root / "C/WORK/BATCHINPUT/DRAV1_BATCH.IN").write_text(unit.replace("717 ", "290 "), "cp865")
    library.QH1781()
call("QH1485", R407A, answers_value=False)
if call("QH1068", answers_value=False)[1] != 0:
    print("no set-up of the plant's media")
    failures += 1
check("saturation pressure of the plant's refrigerant", "QH0956", (PROPANE, 0.0), 0, 474000)
for wild in (math.nan, math.inf, -math.inf, 3.0e38, -273.15):
    for medium in range(-2, 103):
        for routine in ("QH0956", "QH1394", "QH1404", "QH1405", "QH1408", "QH1410"):
            value, status = call(routine, medium, wild)
            if status == 0 and not math.isfinite(value):
                print(f"{routine} of code {medium} at {wild}: {value} with status 0")
                failures += 1
sys.exit(failures != 0)
