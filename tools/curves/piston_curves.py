"""The curves of the reciprocating compressors, each in the form in which the rating evaluates it."""
from math import exp

from compressor_model import Piston, piston_isentropic, piston_volumetric, state
from least_squares import fit, steps
from screw_curves import Array, weight

R114, R502, R744 = 9, 11, 20
BOOSTER = 2  # the condensing class below 15 deg C


def isentropic_terms(te, tc, rpm):
    d = tc - te
    return [1, tc, tc * tc, rpm, rpm * rpm, d, d * tc, d * tc * tc, d * rpm, d * rpm * rpm, d * d, d * d * tc,
            d * d * tc * tc, d ** 3, d ** 3 * tc, d ** 3 * tc * tc]


def volumetric_terms(te, tc):
    d = tc - te
    return [1, d, d * tc, d * d, d * d * tc, d * d * tc * tc, d ** 3, d ** 3 * tc]


def operating_points(code, condensing_class):
    """evaporating and condensing temperatures that a curve must serve"""
    if condensing_class == BOOSTER:
        tcs, coldest = steps(-25, 15, 5), -62
    else:
        tcs, coldest = steps(40, 115, 5) if code == R114 else steps(10, 60 if code == R502 else 80, 5), -62
    if code == R114:
        coldest = -10
    return [(tc - lift, tc) for tc in tcs for lift in steps(8, 84, 4) if tc - lift >= coldest]


def temperature_fit(piston, medium, points, speeds, booster, late_factor):
    isentropic, volumetric = [], []
    for te, tc in points:
        suction, ratio = state(medium, te, tc)
        w = weight(ratio * 1.3)
        # The rating takes the logarithm of the volumetric polynomial.
        volumetric.append(((te, tc), exp(piston_volumetric(piston, medium, ratio)), w))
        isentropic += [((te, tc, rpm), piston_isentropic(piston, medium, suction, ratio, rpm / piston.reference_rpm, booster)
                        / late_factor(te, tc), w) for rpm in speeds]
    return fit(isentropic_terms, isentropic) + fit(volumetric_terms, volumetric)


def temperature_fits(source, pistons):
    yield Array("krd_s_r22_warm", "KRD S, medium 6, condensing class 1.", source.fixed["krd_s_r22_warm"][0])
    for name, machine, code, condensing_class in source.rows["piston_fit"]:
        speeds = (450, 750, 1000) if machine == "KRD 180" else (700, 1100, 1500, 1800)

        def late_factor(te, tc):
            # The rating multiplies the result of this one curve by the factor, so the fit must lie above the target.
            return 1 - 0.00012 * (tc - te) * (15 - tc) if name == "vln_2_r717_cold" else 1.0

        yield Array(name, f"{machine}, medium {code}, condensing class {condensing_class}.",
                    temperature_fit(pistons[machine], source.refrigerant[int(code)],
                                    operating_points(int(code), int(condensing_class)), speeds,
                                    int(condensing_class) == BOOSTER, late_factor))


def r744_fit(source, pistons):
    def isentropic_basis(te, tc, speed):
        lift = tc - te
        return [x * y for x in (1, lift, lift ** 2, lift ** 3) for y in (1, tc, tc * tc)] + [60 * speed - 1470]

    piston, medium, isentropic, volumetric = pistons["VLN 2x"], source.refrigerant[R744], [], []
    for tc in steps(-35, 25, 5):
        for te in [tc - lift for lift in steps(6, 60, 3) if tc - lift >= -56]:
            suction, ratio = state(medium, te, tc)
            volumetric.append(((te, tc), exp(piston_volumetric(piston, medium, ratio))))
            isentropic += [((te, tc, speed),
                            piston_isentropic(piston, medium, suction, ratio, speed * 60 / piston.reference_rpm))
                           for speed in (15, 24.5, 30)]
    yield Array("vln_2_r744", "VLN 2x, R744, both condensing classes: c0..c12 (isentropic), e0..e7 (volumetric).",
                fit(isentropic_basis, isentropic) + fit(volumetric_terms, volumetric))


def dwu_fits(source, pistons):
    def basis(x, y):
        return [1, x, y, x * x, x * y, x * x * y, y * y, x * y * y, x * x * y * y]

    yield Array("dwu_r22", "DWU, medium 6: A0..A8 (isentropic), B0..B8 (volumetric).", source.fixed["dwu_r22"][0])
    for name, machine, code in source.rows["dwu_fit"]:
        piston, medium, isentropic, volumetric = pistons[machine], source.refrigerant[int(code)], [], []
        for tc in steps(20, 60, 5):
            for te in steps(-40, min(tc - 10, 20), 5):
                suction, ratio = state(medium, te, tc)
                volumetric.append(((te, tc), piston_volumetric(piston, medium, ratio), weight(ratio)))
                isentropic.append(((te, tc), piston_isentropic(piston, medium, suction, ratio), weight(ratio)))
        yield Array(name, f"DWU, medium {code}.", fit(basis, isentropic) + fit(basis, volumetric))


def piston_arrays(source):
    pistons = {machine: Piston(*map(float, constants)) for machine, *constants in source.rows["piston"]}
    for group in (temperature_fits, r744_fit, dwu_fits):
        yield from group(source, pistons)
