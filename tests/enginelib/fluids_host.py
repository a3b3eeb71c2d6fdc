"""Calls the property routines of libqhcalc.so by the argument names of its header, and holds their answers against each
other and against the laws of thermodynamics: fluids_host.py HEADER LIBRARY. Ends with 0 when every answer is right."""
import ctypes
import math
import os
import re
import sys

header = re.sub(r"/\*.*?\*/", "", open(sys.argv[1], encoding="utf-8").read(), flags=re.S)
library = ctypes.CDLL(sys.argv[2])
TYPES = {"int32_t": ctypes.c_int32, "float": ctypes.c_float, "double": ctypes.c_double, "void": None}
TEXT_LENGTH = 255
failures = 0


class Answer(dict):
    """answer.p is a number or text, answer["x"] an array; answer.value is what the function returned."""

    def __getattr__(self, name):
        return self[name][0]


def call(name, error=0, **given):
    """What is not given starts as 0 or blank. The routine's status or error number must be `error`."""
    returned, parameters = re.search(rf"(\w+) {name}\((.*?)\);", header, re.S).groups()
    cells = {}
    for kind, key in re.findall(r"(\w+)\* (\w+)", parameters):
        values = given.pop(key, [])
        values = values if isinstance(values, list) else [values]
        if kind == "char":
            cells[key] = ctypes.create_string_buffer("".join(v.ljust(TEXT_LENGTH) for v in values).encode(), 2048)
        else:
            cells[key] = (TYPES[kind] * 6)(*values)
    assert not given, f"{name} has no {given}"
    routine = getattr(library, name)
    routine.restype = TYPES[returned]
    value = routine(*(cells.get(one.split()[-1], TEXT_LENGTH) for one in parameters.split(",")))
    answer = Answer(value=[value])
    for key, cell in cells.items():
        answer[key] = [cell.value[:TEXT_LENGTH].decode().strip()] if hasattr(cell, "raw") else list(cell)
    for key in {"status", "ierr"} & answer.keys():
        check(f"{key} of {name}", answer[key][0], error, 0)
    return answer


def check(about, found, expected, tolerance=1e-5):
    global failures
    if found != expected and (isinstance(found, str) or not abs(found - expected) <= tolerance * abs(expected)):
        print(f"{about}: {found} instead of {expected}")
        failures += 1


def check_same(about, found, expected, names, tolerance=1e-5):
    for name in names.split():
        check(f"{name} of {about}", found[name][0], expected[name][0], tolerance)


def slope(function, at, step):
    return (function(at + step) - function(at - step)) / (2 * step)


# ---- reference equations: a blend with glide, so that liquid, vapour and the whole differ ----

Z, LIQUID, VAPOUR = [0.4, 0.6], 1, 2
FOLDER = os.environ["QRCDATA"]


def set_up(*fluids):
    call("SETUP", nc=len(fluids), hfiles=[f"{FOLDER}{one}.fld" for one in fluids], hfmix=FOLDER + "HMX.BNC", hrf="DEF")


def check_one_state():
    t, d = 320, 0.5
    state, gas_constant = call("THERM2", t=t, d=d, x=Z), call("INFO", icomp=1).rgas

    def near(routine, t=t, d=d):
        return call(routine, t=t, d=d, x=Z)

    for routine, names in (("THERM", "p e h s cv cp w hjt"), ("PRESS", "p"), ("ENTHAL", "h"), ("ENTRO", "s"),
                           ("CVCP", "cv cp"), ("AG", "a g"), ("DPDD", "dpdd"), ("DPDD2", "d2pdd2"), ("DDDP", "dddp"),
                           ("DDDT", "dddt")):
        check_same(routine, near(routine), state, names, 1e-9)
    dpdd, dpdt = slope(lambda v: near("PRESS", d=v).p, d, 1e-4), slope(lambda v: near("PRESS", t=v).p, t, 0.01)
    laws = {
        "dpdd": dpdd, "dpdt": dpdt, "dddp": 1 / dpdd, "dddt": -dpdt / dpdd,
        "d2pdd2": slope(lambda v: near("DPDD", d=v).dpdd, d, 1e-4),
        "cv": t * slope(lambda v: near("ENTRO", t=v).s, t, 0.01),
        "cp": state.cv + t * dpdt**2 / (d * d * dpdd),
        "h": state.e + state.p / d, "a": state.e - t * state.s, "g": state.h - t * state.s,
        "z": state.p / (d * gas_constant * t), "xkappa": 1 / (d * dpdd), "beta": dpdt / (d * dpdd),
        "w": math.sqrt(1000 * state.cp / state.cv * dpdd / call("WMOL", x=Z).value),
        "hjt": (t * state.beta - 1) / (d * state.cp),
    }
    for name, expected in laws.items():
        check(name + " of THERM2", state[name][0], expected, 2e-5)
    residual = near("GIBBS")
    check("residual free energies", residual.gr - residual.ar, gas_constant * t * (state.z - 1 + math.log(d)))
    check("activity", near("ACTVY")["gamma"][1], 1)

    def beyond_ideal(d):  # B + C d + ...
        return (near("THERM2", d=d).z - 1) / d

    check("third virial coefficient", call("VIRC", t=t, x=Z).c, slope(beyond_ideal, 0.002, 0.001), 0.02)
    check("slope of one component", call("DPDDK", icomp=2, t=t, d=d).dpdd, call("DPDD", t=t, d=d, x=[0, 1]).dpdd)


def check_flashes():
    """A state is found again from each pair of its values, with all that belongs to it."""
    bubble, dew = (call("SATT", t=280, x=Z, kph=side) for side in (LIQUID, VAPOUR))
    for side, point in ((LIQUID, bubble), (VAPOUR, dew)):
        again = call("SATP", p=point.p, x=Z, kph=side)
        check_same("SATP", again, point, "t dl dv xliq xvap")
    for t, p, side in ((320, 500, VAPOUR), (270, 2000, LIQUID), (280, (bubble.p + dew.p) / 2, None)):
        state = call("TPFLSH", t=t, p=p, z=Z)
        given = {"t": t, "p": p, "d": state.d, "h": state.h, "s": state.s}
        for routine, first, second in (("TDFLSH", "t", "d"), ("PHFLSH", "p", "h"), ("PSFLSH", "p", "s")):
            again = call(routine, z=Z, **{first: given[first], second: given[second]})
            check_same(routine, again, state, "t p d e h s cv cp w x y" + ("" if side else " dl dv q"), 2e-4)
        if side:
            check_same("TPFLSH", state, call("THERM", t=t, d=state.d, x=Z), "p e h s cv cp w")
            check_same("TPRHO", call("TPRHO", t=t, p=p, x=Z, kph=side), state, "d")
            start = {"p": p, "z": Z, "kph": side, "t": t + 3, "d": state.d}
            check_same("PHFL1", call("PHFL1", h=state.h, **start), state, "t d")
            check_same("PSFL1", call("PSFL1", s=state.s, **start), state, "t d")
    check("the light component of both phases", (1 - state.q) * state.x + state.q * state.y, Z[0])
    check("their volume", (1 - state.q) / state.dl + state.q / state.dv, 1 / state.d)
    check_same("PSFL2", call("PSFL2", p=p, s=state.s, z=Z), state, "t dl dv x y q", 2e-4)
    guess = {"dl": bubble.dl, "dv": dew.dv, "x": dew["xliq"], "y": bubble["xvap"], "q": 0.5}
    check_same("TPFL2", call("TPFL2", t=t, p=p, z=Z, **guess), state, "dl dv x y q", 2e-4)
    return state


def check_conversions(wet):
    light, heavy = (call("INFO", icomp=i).wmm for i in (1, 2))
    mass = call("XMASS", xmol=Z)
    check("molar mass", mass.wmix, Z[0] * light + Z[1] * heavy)
    check("mass fraction", mass.xkg, Z[0] * light / mass.wmix)
    check_same("XMOLE", call("XMOLE", xkg=mass["xkg"]), mass, "xmol wmix")
    weighed = call("QMASS", qmol=wet.q, xl=wet["x"], xv=wet["y"])
    check("molar mass of the vapour", weighed.wvap, call("WMOL", x=wet["y"]).value)
    check("quality by mass", weighed.qkg, wet.q * weighed.wvap / mass.wmix)
    check("balance by mass", (1 - weighed.qkg) * weighed.xlkg + weighed.qkg * weighed.xvkg, mass.xkg)
    back = call("QMOLE", qkg=weighed.qkg, xlkg=weighed["xlkg"], xvkg=weighed["xvkg"])
    check_same("QMOLE", back, weighed, "qmol xl xv wliq wvap")


def check_constants():
    names = call("NAME", icomp=2)
    check("name", names.hname, "R134a")
    check("registry number", names.hcas, "811-97-2")
    critical, own = call("CRITP", x=[0, 1]), call("INFO", icomp=2)
    for found, expected in ((critical.tcrit, own.tc), (critical.pcrit, own.pc), (critical.dcrit, own.dc)):
        check("critical point", found, expected, 1e-3)
    limits = call("LIMITK", htype="EOS", icomp=2, t=300, d=1, p=100)
    for name, expected in (("tmin", 169.85), ("tmax", 455), ("dmax", 15.6), ("pmax", 70000)):
        check(name, limits[name][0], expected, 0.01)
    too_cold = call("LIMITX", error=1, htype="EOS", t=100, d=1, p=100, x=[0, 1])
    check_same("LIMITX", too_cold, limits, "tmin tmax dmax pmax")
    check("ERRMSG keeps the error", call("ERRMSG", error=1, ierr=1, herr=too_cold.herr).herr, too_cold.herr)


def check_changes():
    call("SETREF", hrf="OTH", ixflag=2, x0=Z, h0=1000, s0=5, t0=320, p0=100)
    state = call("TPFLSH", t=320, p=100, z=Z)
    check("enthalpy of the reference state", state.h, 1000)
    check("its entropy", state.s, 5)

    pair, pressure = call("GETKTV", icomp=1, jcomp=2), call("PRESS", t=320, d=0.5, x=Z).p
    call("SETKTV", icomp=1, jcomp=2, hmodij="LIN", fij=[1.1, 1], hfmix=FOLDER + "HMX.BNC")
    changed = call("GETKTV", icomp=1, jcomp=2)
    check("new mixing rule", changed.hmodij, "LIN")
    check("its first factor", changed.fij, 1.1)
    check("its effect", call("PRESS", t=320, d=0.5, x=Z).p < pressure, True)
    call("SETKTV", icomp=1, jcomp=2, hmodij="RST")
    check_same("the rule of the file", call("GETKTV", icomp=1, jcomp=2), pair, "hmodij fij")
    check_same("no such pair", call("GETKTV", icomp=1, jcomp=3, fij=7, hfmix="mine"),
               Answer(fij=[7], hfmix=["mine"]), "fij hfmix")

    viscosities = []
    for choice in ({"htype": "ETA", "hmix": "ECS", "hcomp": "ECS"}, {"htype": "DFL"}):
        call("SETMOD", nc=1, **choice)
        set_up("PROPANE")
        viscosities.append(call("TRNPRP", t=300, d=11.2, x=1).eta)
    check("viscosity by another model", viscosities[0], viscosities[1], 0.1)
    check("which is another", viscosities[0] != viscosities[1], True)


# ---- refrigerants by medium code ----

R22, R23, R13B1, R134A, AMMONIA, PROPANE = 6, 7, 13, 14, 21, 68


def check_ammonia():
    """Published values at 0 °C, the vapour with 20 K of superheat."""
    def ask(routine, **given):
        return call(routine, medium=AMMONIA, **given).value

    pressure, liquid_volume = ask("QH0956", celsius=0), ask("QH1404", celsius=0)
    check("conductivity of the vapour", ask("QH1406", saturation=0, celsius=20), 0.0250, 0.1)
    check("its viscosity", ask("QH1407", saturation=0, celsius=20), 9.8e-6, 0.15)  # its formula lies 11 % high
    check("conductivity of the liquid", ask("QH1409", volume=liquid_volume, celsius=0), 0.559, 0.1)
    check("critical pressure", ask("QH0971"), 11.33e6, 0.01)
    check("critical temperature", ask("QH1077"), 132.3, 0.01)
    check("tabulated exponent", ask("QH0052"), 1.31, 0.02)
    check("exponent", call("QH1168", medium=AMMONIA, pressure=pressure, celsius=20).exponent, ask("QH0052"))
    enthalpy, volume = (ask(routine, pressure=pressure, celsius=20) for routine in ("QH1373", "QH1357"))
    check("enthalpy at a volume", ask("QH1399", pressure=pressure, volume=volume, celsius=20), enthalpy)
    check("temperature of the vapour", ask("QH1359", pressure=pressure, enthalpy=enthalpy), 20, 0.002)
    enthalpy = ask("QH1408", celsius=20)
    check("temperature of the liquid", ask("QH1076", enthalpy=enthalpy), 20, 0.002)
    check("the same from its entropy", ask("QH1078", entropy=enthalpy / 293.15), 20, 0.002)
    volume = call("QH1404", medium=R134A, celsius=0).value
    check("surface tension of R134a", call("QH0970", medium=R134A, celsius=0, volume=volume).value, 0.0115, 0.1)


def check_pressures():
    def pressure(celsius, medium=AMMONIA):
        return call("QH0956", medium=medium, celsius=celsius).value

    drops = call("QH1494", medium=AMMONIA, low_pressure=pressure(-10), high_pressure=pressure(35),
                 low_pressure_drop=pressure(-10) - pressure(-11), high_pressure_drop=pressure(35) - pressure(33))
    for name, expected in (("low_saturation", -10), ("high_saturation", 35), ("low_drop", 1), ("high_drop", 2)):
        check(name, drops[name][0], expected, 0.06)
    found = call("QH1379", mode=0, medium=AMMONIA, composite=R22 * 10000 + R134A * 100 + AMMONIA, te=-10, tc=35,
                 suction_line_drop=1, discharge_line_rise=2)
    check("evaporating pressure", found.evaporating_pressure, pressure(-11))
    check("condensing pressure", found.condensing_pressure, pressure(37))
    check("their ratio", found.pressure_ratio, pressure(37) / pressure(-11))
    check("codes", sorted(found["codes"][:3]) == [R22, R134A, AMMONIA], True)
    for code, low, high in list(zip(found["codes"], found["low_saturation"], found["high_saturation"]))[:3]:
        check(f"low side of {code}", pressure(low, code), found.evaporating_pressure, 0.002)
        check(f"high side of {code}", pressure(high, code), found.condensing_pressure, 0.002)


def check_families():
    """Each family's own routine draws the line where the common one does for its code."""
    for routine, code in (("QH1285", R22), ("QH1330", R23), ("QH1284", R13B1), ("QH1282", R134A), ("QH1283", AMMONIA)):
        own = {"medium": code} if routine == "QH1285" else {}
        cycle = {"te": -40, "tc": 0, "liquid_temperature": -2, "suction_temperature": -30}
        call(routine, **own, **cycle)
        call(routine, error=3, mode=5, **own, **cycle)
        cycle["tc"] = 150
        check_same(routine, call(routine, error=1, **own, **cycle), call("QH1286", error=1, medium=code, **cycle), "limit")


set_up("R32", "R134A")
check_one_state()
check_conversions(check_flashes())
check_constants()
check_changes()
check_ammonia()
check_pressures()
check_families()
sys.exit(failures != 0)
