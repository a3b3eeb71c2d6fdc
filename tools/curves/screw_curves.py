"""The curves of the screw compressors, each in the form in which the rating evaluates it."""
from collections import namedtuple
from math import atan, log, sin

from compressor_model import (BEST, Screw, indicated_work, isentropic_work, mean_pressure, saturation_pressure,
                              saturation_temperature, screw_isentropic, screw_torque, screw_volumetric, state,
                              volumetric_line)
from least_squares import fit, polynomial, powers, powers_5x5, single, steps, value

R12, R22, R134A, R404A, R407C, R717 = 2, 6, 14, 15, 16, 21
REFERENCE_RPM = 2950
SPEEDS = (2950, 4425)
WORKING_RATIO = 16  # points beyond only keep a fit in bounds

Array = namedtuple("Array", "name comment values kind", defaults=("float",))


class Source:
    """What catalogue/ holds: refrigerants, machine constants, curve sets and fixed curves."""

    def __init__(self, refrigerants, rows, fixed):
        self.refrigerant, self.rows, self.fixed = refrigerants, rows, fixed
        self.screws = {(m, int(code)): Screw(*map(float, rest)) for m, code, *rest in rows["screw"]}

    def screw(self, machine, code, shift=0.0, friction=None):
        s = self.screws[machine, code]
        return Screw(s.intercept + shift, s.slope, s.efficiency, s.friction if friction is None else friction)


def weight(ratio):
    return 1.0 if ratio <= WORKING_RATIO else 0.1


# ---- efficiencies on a grid of condensing temperatures

def condensing_grid(low, high):
    return [tc for tc in steps(low, high, 5) if tc <= 0 or tc >= 20]


def isentropic_quartic(screw, medium, volume_ratio, tc, u):
    points = []
    for te in steps(-75, tc - 3, 1):
        suction, ratio = state(medium, te, tc)
        volumetric = screw_volumetric(screw, tc, ratio, u)
        efficiency = screw_isentropic(screw, medium, volume_ratio, volumetric, suction, ratio, u)
        points.append(((te,), max(efficiency, 0.1), weight(ratio)))
    return fit(powers(4), points)


def grid_curves(source):
    for name, machine, code, volume_ratio, shift, rpm, low, high, volumetric_high in source.rows["grid"]:
        medium, u = source.refrigerant[int(code)], float(rpm) / REFERENCE_RPM
        low, high, volumetric_high = int(low), int(high), int(volumetric_high)
        fixed = source.fixed.get(name + "_isentropic_at_35")
        screw = source.screw(machine, int(code))
        quartics = [fixed[0] if fixed and tc == 35 else isentropic_quartic(screw, medium, float(volume_ratio), tc, u)
                    for tc in condensing_grid(low, high)]
        about = f"{machine}, medium {code}, Vi {volume_ratio}, {rpm} rpm"
        yield Array(name + "_isentropic", f"{about}: isentropic efficiency at {low}..{high} deg C condensing, powers "
                    "0..4 of TE.", quartics)
        shifted = source.screw(machine, int(code), float(shift))
        yield Array(name + "_volumetric", f"{about}: volumetric efficiency at {low}..{volumetric_high} deg C "
                    "condensing, intercept and slope over ratio - 1.",
                    [volumetric_line(shifted, tc, u) for tc in condensing_grid(low, volumetric_high)])


def r12_curves(source):
    """Cubics in TE whose coefficients are quadratics in TC, and the lines of the fixed first port moved for the others."""
    medium, screw, first = source.refrigerant[R12], source.screw("kra", R12), source.fixed["kra_r12_port_1_volumetric"]
    slopes = [slope for _, slope in first]

    def slope_at(tc):
        i = min(max(int((tc - 30) // 5), 0), 11)
        return slopes[i] + ((tc - 30) / 5 - i) * (slopes[i + 1] - slopes[i])

    def basis(te, tc):
        return [x * y for x in (te ** 3, te ** 2, te, 1) for y in (1, tc, tc * tc)]

    yield Array("kra_r12_port_1_isentropic", "kra, R12, port 1: isentropic efficiency, k1..k12.",
                source.fixed["kra_r12_port_1_isentropic"][0])
    yield Array("kra_r12_port_1_volumetric", "kra, R12, port 1: volumetric efficiency at 30..90 deg C condensing, "
                "intercept and slope.", first)
    # Below 40 deg C the rating of port 2 takes off `low` per kelvin, so the fit must lie above the target by as much.
    for port, volume_ratio, low in ((2, 3.0, 0.0044), (3, 4.8, 0.0)):
        points = []
        for tc in steps(30, 85, 5):
            for te in steps(-45, min(tc - 8, 45), 3):
                suction, ratio = state(medium, te, tc)
                filling = max(0.92 - slope_at(tc) * (ratio - 1), 0.3)
                efficiency = screw_isentropic(screw, medium, volume_ratio, filling, suction, ratio)
                points.append(((te, tc), efficiency / (1 - max(40 - tc, 0) * low), weight(ratio)))
        name = f"kra_r12_port_{port}"
        yield Array(name + "_isentropic", f"kra, R12, port {port}: isentropic efficiency, k1..k12.", fit(basis, points))
        yield Array(name + "_volumetric", f"kra, R12, port {port}: volumetric efficiency at 30..90 deg C "
                    "condensing, intercept and slope.",
                    [(0.92 - 0.005 * (port - 1), (1 + 0.05 * (port - 1)) * slope) for slope in slopes])


# ---- torque of krb, large kra and type 15, and what liquid injection costs

def torque_surface(target, tcs, ratios):
    points = [((tc, ratio), target(tc, ratio)) for tc in tcs for ratio in ratios]
    return fit(powers_5x5, [(arguments, torque, 1 / torque) for arguments, torque in points])


def torque_curves(source):
    r22, r717 = source.refrigerant[R22], source.refrigerant[R717]
    krb = source.screw("krb", R22)
    low6, low7 = (sum(source.fixed[name], []) for name in ("large_kra_r22_torque_low", "krb_r22_torque_low"))

    def large_kra(code, tc, ratio):
        medium = source.refrigerant[code]
        return screw_torque(source.screw("large_kra", code), medium, 7.74, BEST, tc,
                            saturation_pressure(medium, tc) / ratio, ratio)

    def small_krb(tc, ratio):
        return screw_torque(krb, r22, 0.85, 4.5, tc, saturation_pressure(r22, tc) / ratio, ratio)

    # The fixed tables end at ratio 6 and 7. Beyond, the model continues them from their edge.
    def above_6(tc, ratio):
        return value(low6, powers_5x5, tc, 6.0) * large_kra(R22, tc, ratio) / large_kra(R22, tc, 6.0)

    def above_7(tc, ratio):
        return value(low7, powers_5x5, tc, 7.0) * small_krb(tc, ratio) / small_krb(tc, 7.0)

    form = "N m at 2950 rpm, 5 x 5 in TC and ratio"
    yield Array("large_kra_r22_torque_low", f"large kra and type 15, R22: torque up to ratio 6, {form}.", low6)
    yield Array("large_kra_r22_torque_high", "The same above ratio 6.",
                torque_surface(above_6, steps(-10, 60, 5), steps(6, 20, 1)))
    for name, comment, low, high in (
            ("large_kra_r717_torque_low", f"large kra and type 15, R717: torque up to ratio 6, {form}.", 1.25, 6),
            ("large_kra_r717_torque_high", "The same above ratio 6.", 6, 20)):
        yield Array(name, comment, torque_surface(lambda tc, ratio: large_kra(R717, tc, ratio), steps(-20, 60, 5),
                                                  steps(low, high, (high - low) / 14)))
    yield Array("krb_r22_torque_low", f"krb, R22, Vi 4.5: torque up to ratio 7, {form}.", low7)
    yield Array("krb_r22_torque_high", "The same above ratio 7.",
                torque_surface(above_7, steps(10, 60, 5), steps(7, 20, 1)))


def volumetric_lines(source):
    fixed = source.fixed
    line = "volumetric efficiency at {} deg C condensing, intercept and slope"
    yield Array("krb_r22_volumetric", f"krb, R22, Vi 4.5 and 2.3: {line.format('10, 15 .. 60')}.",
                [fixed["krb_r22_volumetric"][:11], fixed["krb_r22_volumetric"][11:]])
    yield Array("large_kra_r22_volumetric", f"large kra, R22: {line.format('-30, -20 .. 60')}.",
                fixed["large_kra_r22_volumetric"])
    yield Array("large_kra_r717_volumetric", f"large kra, R717: {line.format('-30, -20 .. 60')}.",
                fixed["large_kra_r717_volumetric"])


def injection_factors(source):
    def plane(constant, per_tc, per_te):
        table = [0.0] * 25
        table[0], table[5], table[1] = constant, per_tc, per_te
        return table

    form = "factor of liquid injection, 5 x 5 in TC and TE"
    yield Array("injection_r22_volumetric", f"R22: volumetric {form}.", sum(source.fixed["injection_r22_volumetric"], []))
    yield Array("injection_r22_isentropic", f"R22: isentropic {form}.", plane(0.975, -0.0004, 0.0002))
    yield Array("injection_r717_volumetric", f"R717: volumetric {form}.", plane(0.990, 0.0, 0.0))
    yield Array("injection_r717_isentropic", f"R717: isentropic {form}.", plane(0.985, -0.0003, 0.0001))


# ---- Brenna family: polynomials in the suction pressure for up to nine discharge pressures

NO_CURVE = (0.0, 0.0, [0.0] * 6, [0.0] * 6)


def pressure_curve(screw, medium, swept_volume, volume_ratio, tc, degree, unit):
    discharge = saturation_pressure(medium, tc)
    limit, low = min(discharge / 1.735, 10.030693), max(0.3, discharge / 18)
    filling, torque = [], []
    for i in range(25):
        suction = low * (limit / low) ** (i / 24)
        ratio = discharge / suction
        filling.append(((suction,), screw_volumetric(screw, tc, ratio)))
        t = screw_torque(screw, medium, swept_volume, volume_ratio, tc, suction, ratio) / unit
        torque.append(((suction,), t, 1 / t))
    unused = [0.0] * (5 - degree)
    return discharge, limit, fit(powers(degree), filling) + unused, fit(powers(degree), torque) + unused


def pressure_curves(source):
    grids = {R717: (-20, -10, 0, 20, 30, 40, 50, 60), R22: (-20, -10, 0, 20, 30, 40, 50, 60), R134A: range(0, 81, 10)}
    fixed, arrays = source.fixed, {}
    for name, size, swept_volume, unit, friction, shift, degree, media, volume_ratios in source.rows["pressure"]:
        by_medium = []
        for code in map(int, media.split(",")):
            screw = source.screw("brenna", code, float(shift), float(friction))
            by_port = []
            for port, volume_ratio in enumerate(map(float, volume_ratios.split(","))):
                curves = [pressure_curve(screw, source.refrigerant[code], float(swept_volume), volume_ratio, tc, int(degree),
                                         float(unit)) for tc in grids[code]]
                if (name, code) == ("brenna_13_to_19", R717):
                    pressures = list(zip(fixed["brenna_13_to_19_grid"][0], fixed["brenna_13_to_19_suction_limits"][0]))
                    curves = [pressures[i] + curve[2:] for i, curve in enumerate(curves)]
                    if port == 0:
                        curves[0] = curves[0][:2] + (fixed["brenna_13_to_19_volumetric"][0],
                                                     fixed["brenna_13_to_19_torque"][0])
                by_port.append(curves + [NO_CURVE] * (9 - len(curves)))
            by_medium.append(by_port)
        arrays.setdefault(name, []).append(by_medium)
    for name, values in arrays.items():
        rows = [row for row in source.rows["pressure"] if row[0] == name]
        sizes, media, ports = ", ".join(row[1] for row in rows), rows[0][7], len(rows[0][8].split(","))
        unit = "% of 49.0917 N m" if name == "brenna_13_to_19" else "N m"
        if len(rows) == 1 and rows[0][1] == "any":
            about, values = "Small geared models", values[0]
        else:
            about = f"Sizes {sizes}"
        yield Array(name, f"{about}: media {media}, ports 1..{ports}, discharge pressures. Torque in {unit}.", values,
                    "BrennaCurve")


def part_load_sets(source):
    """13 coefficients a0..a12 each. The target is the part-load power of the standard families, never below the load."""
    by_load = source.fixed["curve_model_part_load"]

    def target(ratio, load):
        percent = polynomial(by_load[0], 100 * load) + ratio * polynomial(by_load[1], 100 * load)
        return min(max(percent / 100, load), 1.0)

    points = [((ratio, load), target(ratio, load), 3.0 if load > 0.99 else 1.0)
              for ratio in steps(2, 16, 1) for load in [0.1 + 0.05 * i for i in range(19)]]

    def place(places, coefficients):
        a = [0.0] * 13
        for i, coefficient in zip(places, coefficients):
            a[i] = coefficient
        return a

    def quotient(places, numerator, denominator):
        """f = N / (1 + D), solved from N - f D = f"""
        return place(places, fit(lambda r, x: numerator(r, x) + [-target(r, x) * d for d in denominator(r, x)], points))

    def cubic(transform):
        def basis(ratio, x):
            p = transform(ratio)
            return [1, p, x, p * p, x * x, p * x, p ** 3, x ** 3, x * x * p, x * p * p]
        return place(range(10), fit(basis, points))

    general = quotient((0, 1, 2, 4, 5, 6, 7, 8, 10, 11), lambda r, x: [1, r, r * r, x, x * x, x ** 3],
                       lambda r, x: [r, r * r, x, x * x])
    eco_1_r717, eco_1_others = cubic(lambda ratio: 1 / ratio), cubic(log)
    eco_2_r717 = quotient((0, 2, 4, 8, 10, 1, 3), lambda r, x: [1, log(r), x, x * x, x * log(r)], lambda r, x: [log(r), x])
    eco_2_others = quotient((0, 2, 4, 8, 10, 1, 3), lambda r, x: [1, r, log(x), log(x) ** 2, r * log(x)],
                            lambda r, x: [r, log(x)])
    plain = [general] * 3
    ports = [[[plain, plain, plain], [plain, [r717, others, others], plain]]
             for r717, others in ((eco_1_r717, eco_1_others), (eco_2_r717, eco_2_others))]
    yield Array("brenna_part_load", "Slide-valve part load by port, economizer (without, with), type 21..23 and medium "
                "(R717, R22, R134A): a0..a12.", ports)


# ---- economizer correlations

def economizer_curves(source):
    refrigerant, fixed = source.refrigerant, source.fixed
    p1_low, p1_high = fixed["economizer_pressure_r22"]
    p2_low, p2_middle, p2_high = fixed["economizer_gain_r22"]

    def port_pressure(code, ratio):
        """over the suction pressure; scaled from R22 by the isentropic exponent"""
        r22 = polynomial(p1_low if ratio <= 5 else p1_high, ratio)
        return max(r22 ** (refrigerant[code].k / refrigerant[R22].k), 1.0)

    def gain(scale, ratio):
        """power with economizer over power without; `scale` is the share of flash gas against R22"""
        r22 = polynomial(p2_low if ratio <= 6 else p2_middle if ratio <= 15 else p2_high, ratio)
        return max(1 + scale * (r22 - 1), 1.0)

    def by_range(function, edges):
        return [fit(powers(6), [((ratio,), function(ratio)) for ratio in steps(low, high, (high - low) / 40)])
                for low, high in zip(edges, edges[1:])]

    groups = ((R134A, 1.20, (5, 15)), (R404A, 1.45, (6,)), (R407C, 1.18, (5.5, 13)), (R717, 0.64, (6, 11.5)))
    pressure = [by_range(lambda ratio: port_pressure(code, ratio), (1.2, 5, 25)) for code, _, _ in groups]
    power = [by_range(lambda ratio: gain(scale, ratio), (1.2, *cuts, 25)) for _, scale, cuts in groups]
    order = "groups R134A, 61 and 62, 66 and its like, R717; ranges of the ratio; powers 0..6"
    yield Array("economizer_pressure_r22", "Economizer over suction pressure, R22, ratio up to 5 and above: powers 0..6.",
                fixed["economizer_pressure_r22"])
    yield Array("economizer_gain_r22", "Power gain of the economizer, R22, ratio up to 6, up to 15 and above: "
                "powers 0..6.", fixed["economizer_gain_r22"])
    yield Array("economizer_pressure", f"Economizer over suction pressure: {order}.", pressure)
    yield Array("economizer_gain", f"Power gain of the economizer: {order}. The second group has two ranges.",
                [ranges + [[0.0] * 7] * (3 - len(ranges)) for ranges in power])

    def temperature(code, te, liquid):
        medium = refrigerant[code]
        suction = saturation_pressure(medium, te)
        ratio = max(saturation_pressure(medium, liquid) / suction, 1.2)
        return saturation_temperature(medium, port_pressure(code, ratio) * suction)

    def reaches(code, te, t, distance):
        medium = refrigerant[code]
        return t >= te + distance and saturation_pressure(medium, t) / saturation_pressure(medium, te) < 25

    def power_gain(code, scale, te, tc):
        medium = refrigerant[code]
        return gain(scale, max(saturation_pressure(medium, tc - 5) / saturation_pressure(medium, te), 1.2))

    scales = ((R12, 1.10), (R22, 1.00), (R717, 0.64))
    classes = (1.0, 0.95, 0.90)
    tes, warm = steps(-50, 10, 5), steps(0, 60, 5)
    yield Array("economizer_temperature_by_family", "Economizer temperature of R12, R22, R717: 5 x 5 in TE and "
                "liquid temperature.",
                [fit(powers_5x5, [((te, tl), temperature(code, te, tl)) for te in tes for tl in warm
                                  if reaches(code, te, tl, 10)]) for code, _ in scales])
    yield Array("economizer_gain_by_family", "Power gain of R12, R22, R717, volume-ratio class 1..3: 5 x 5 in TE and TC.",
                [[fit(powers_5x5, [((te, tc), power_gain(code, scale * factor, te, tc)) for te in tes for tc in warm
                                   if reaches(code, te, tc, 15)]) for factor in classes] for code, scale in scales])
    yield Array("economizer_gain_at_35", "Power gain of R22, R717, volume-ratio class 1, 2 at 35 deg C condensing: "
                "powers 0..5 of TE.",
                [[fit(powers(5), [((te,), power_gain(code, scale * factor, te, 35)) for te in steps(-50, 15, 1)])
                  for factor in classes[:2]] for code, scale in scales[1:]])


# ---- curves of the standard families

def standard_curves(source):
    fixed, grid = source.fixed, source.fixed["nr_163_r22_volumetric"]
    type_15 = Screw(0.930, 0.0100, 1.0, 0.0)

    def six(ratio, tc):
        return [1, ratio, tc, tc * tc, ratio * tc, ratio * tc * tc]

    yield Array("nrv_202_r22_volumetric", "Type 15, R22: volumetric efficiency, k0..k5.",
                fixed["nrv_202_r22_volumetric"][0])
    yield Array("nrv_202_r717_volumetric", "Type 15, R717: volumetric efficiency, k0..k5.",
                fit(six, [((ratio, tc), screw_volumetric(type_15, tc, ratio))
                          for ratio in steps(1.5, 14, 0.5) for tc in steps(-10, 55, 5)]))
    yield Array("nr_163_r22_volumetric", "Types 7, 11, 17, R22: volumetric efficiency at 2950 and 4425 rpm, -30, -20 "
                ".. 70 deg C condensing, intercept and slope.", [grid[:11], grid[11:]])
    yield Array("nr_110_r22_volumetric", "Type 12, R22: the same, and the grid that its ratio is taken from.",
                [grid[:11], grid[11:], [[0.99 * x for x in row] for row in grid[11:]]])
    r717 = source.screw("standard", R717)
    yield Array("nr_163_r717_volumetric", "Types 7, 11, 12, R717: volumetric efficiency at 2950 and 4425 rpm, -30, -20 "
                ".. 60 deg C condensing, intercept and slope. Serves QH0961 too.",
                [[volumetric_line(r717, tc, rpm / REFERENCE_RPM) for tc in steps(-30, 60, 10)] for rpm in SPEEDS])
    for name, code, volume_ratio, about in (
            ("nr_163_r22_variant_1_isentropic", R22, BEST, "R22, variant 1. Serves QH0959 too"),
            ("nr_163_r22_variant_2_isentropic", R22, 2.2, "R22, other variants"),
            ("nr_163_r717_variant_1_isentropic", R717, BEST, "R717, variant 1. Serves QH0963 too"),
            ("nr_163_r717_variant_2_isentropic", R717, 2.2, "R717, other variants")):
        yield Array(name, f"Isentropic efficiency at 2950 and 4425 rpm, 5 x 5 in TC and TE: {about}.",
                    [isentropic_surface(source.screw("standard", code), source.refrigerant[code], volume_ratio,
                                        rpm / REFERENCE_RPM) for rpm in SPEEDS])


def isentropic_surface(screw, medium, volume_ratio, u):
    points = []
    for tc in steps(-20, 60, 5):
        for te in steps(-60, min(tc - 5, 25), 5):
            suction, ratio = state(medium, te, tc)
            volumetric = screw_volumetric(screw, tc, ratio, u)
            efficiency = screw_isentropic(screw, medium, volume_ratio, volumetric, suction, ratio, u)
            points.append(((tc, te), max(efficiency, 0.1), weight(ratio)))
    return fit(powers_5x5, points)


def sine_curves(source):
    """D0 D1 D2 B C E H0 H1 V0 V1 of V + D sin(C atan(..)), up to 288.15 K condensing and above; 64-bit in the rating."""
    order = "up to 288.15 K condensing and above: D0 D1 D2 B C E H0 H1 V0 V1"
    fixed = source.fixed["nrv_128_r717_volumetric"]
    for name, _, _, shift in source.rows["wave"]:
        # The others know one range only: they would inherit the jump of the fixed curve at its border.
        shifted = [fixed[1][:8] + [fixed[1][8] + float(shift)] + fixed[1][9:]] * 2
        yield Array(name + "_volumetric", f"Volumetric efficiency {order}.", fixed if name == "nrv_128_r717" else shifted,
                    "double")
    yield Array("nrv_volumetric_speed", "Speed polynomial s0..s4 of these four.", source.fixed["nrv_volumetric_speed"][0],
                "double")

    b, c, e, h0 = 3.5, 1.55, 0.98, 0.8
    ratios = (1.5, 1.8, 2.2, 2.7, 3.3, 4, 5, 6, 7.5, 9, 11, 13, 16, 20)

    def basis(ratio, tc):
        x, t = b * (ratio - h0), (tc + 273.15) / 100
        wave = sin(c * atan(x - e * (x - atan(x))))
        return [1, t / 10, wave, wave * t / 10, wave * t * t]

    def half(screw, medium, lift, tcs):
        points = []
        for tc in tcs:
            for ratio in ratios:
                suction, filling = saturation_pressure(medium, tc) / ratio, screw_volumetric(screw, tc, ratio)
                points.append(((ratio, tc), screw_isentropic(screw, medium, BEST, filling, suction, ratio) + lift))
        v0, v1, d0, d1, d2 = fit(basis, points)
        return [d0, d1, d2, b, c, e, h0, 0.0, v0, v1]

    # The rating takes 0.02 off the curves of the media other than R717.
    for name, medium, efficiency, _ in source.rows["wave"]:
        code = int(medium)
        screw = source.screw("standard", code)._replace(efficiency=float(efficiency))
        lift = 0.0 if code == R717 else 0.02
        yield Array(name + "_isentropic", f"Isentropic efficiency {order}.",
                    [half(screw, source.refrigerant[code], lift, steps(*tcs, 5)) for tcs in ((-30, 15), (15, 60))],
                    "double")
    yield Array("nrv_isentropic_speed", "Speed polynomial s0..s4 of these four, 1 at 2950 rpm.",
                isentropic_speed_factor(source), "double")


def isentropic_speed_factor(source):
    """at 35 deg C condensing and ratio 4; the term with ln(ratio) / rpm^3 is not used"""
    screw, medium, ratio = source.screw("standard", R717), source.refrigerant[R717], 4
    suction = saturation_pressure(medium, 35) / ratio

    def efficiency(rpm):
        u = rpm / REFERENCE_RPM
        return screw_isentropic(screw, medium, BEST, screw_volumetric(screw, 35, ratio, u), suction, ratio, u)

    s0, s1, s3, s4 = fit(powers(3), [((rpm,), efficiency(rpm) / efficiency(REFERENCE_RPM))
                                     for rpm in steps(1000, 6000, 250)])
    return [s0, s1, 0.0, s3, s4]


def power_polynomials(source):
    fixed = source.fixed
    form = "% of full-load power; power 0..4 of the ratio, then of the load in %"
    yield Array("kra_part_load", f"Part-load power of kra, below 15 deg C condensing and from there on: {form}.",
                [fixed["kra_part_load"][:5], fixed["kra_part_load"][5:]])
    yield Array("curve_model_part_load", f"Part-load power of the curve models: {form}.", fixed["curve_model_part_load"])
    yield Array("grid_model_part_load", f"Part-load power of the grid models: {form}.", fixed["grid_model_part_load"])
    yield Array("hydrocarbon_power", "Power correction for hydrocarbon mixtures: power 0..4 of the temperature, then of "
                "the ratio.", fixed["hydrocarbon_power"])


def screw_arrays(source):
    for group in (grid_curves, r12_curves, volumetric_lines, torque_curves, injection_factors, pressure_curves,
                  part_load_sets, economizer_curves, standard_curves, sine_curves, power_polynomials):
        yield from group(source)
