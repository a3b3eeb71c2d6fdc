"""Model of positive-displacement compressors behind the representative curves.

Pressures in bar, temperatures in deg C, torque in N m, swept volume in dm3 per revolution. `ratio` is the pressure ratio,
`u` the speed over the reference speed of the machine.
"""
from collections import namedtuple
from math import exp, log, pi, sqrt

Refrigerant = namedtuple("Refrigerant", "a b c k")  # ln p = a - b / (T + c); isentropic exponent
Screw = namedtuple("Screw", "intercept slope efficiency friction")
Piston = namedtuple("Piston", "clearance heating fixed_loss valve_loss friction reference_rpm")

BEST = None  # built-in volume ratio that follows the pressure ratio


def saturation_pressure(medium, celsius):
    return exp(medium.a - medium.b / (celsius + medium.c))


def saturation_temperature(medium, pressure):
    return medium.b / (medium.a - log(pressure)) - medium.c


def state(medium, te, tc):
    """suction pressure and pressure ratio between two saturation temperatures"""
    suction = saturation_pressure(medium, te)
    return suction, saturation_pressure(medium, tc) / suction


def isentropic_work(k, ratio):
    """in multiples of suction pressure times suction volume"""
    return k / (k - 1) * (ratio ** ((k - 1) / k) - 1)


def indicated_work(k, ratio, volume_ratio):
    """work with a built-in volume ratio: what does not fit the pressure ratio is lost"""
    if volume_ratio is BEST:
        volume_ratio = min(max(ratio ** (1 / k), 1.8), 4.5)
    return (volume_ratio ** (k - 1) - k) / (k - 1) + ratio / volume_ratio


def volumetric_line(screw, tc, u=1.0):
    """intercept and slope of the volumetric efficiency over ratio - 1; leakage weighs less at high speed"""
    a = screw.intercept + 0.02 * (1 - ((tc - 5) / 30) ** 2)
    b = screw.slope * (0.55 + 0.45 * ((tc + 5) / 40) ** 2)
    leakage = u ** -0.6
    return 1 - (1 - a) * leakage, b * leakage


def screw_volumetric(screw, tc, ratio, u=1.0):
    intercept, slope = volumetric_line(screw, tc, u)
    return max(intercept - slope * (ratio - 1), 0.3)


def mean_pressure(screw, medium, volume_ratio, volumetric, suction, ratio, u=1.0):
    """the pressure that the shaft works against, per swept volume"""
    work = indicated_work(medium.k, ratio, volume_ratio) + 0.03
    return sqrt(volumetric) * work * suction / screw.efficiency + screw.friction * u


def screw_isentropic(screw, medium, volume_ratio, volumetric, suction, ratio, u=1.0):
    return (volumetric * isentropic_work(medium.k, ratio) * suction
            / mean_pressure(screw, medium, volume_ratio, volumetric, suction, ratio, u))


def screw_torque(screw, medium, swept_volume, volume_ratio, tc, suction, ratio):
    volumetric = screw_volumetric(screw, tc, ratio)
    return swept_volume * 100 / (2 * pi) * mean_pressure(screw, medium, volume_ratio, volumetric, suction, ratio)


def piston_volumetric(piston, medium, ratio):
    re_expansion = 1 - piston.clearance * (ratio ** (1 / medium.k) - 1)
    return max((1 - piston.fixed_loss) * re_expansion * ratio ** -piston.heating, 0.1)


# The part of a reciprocating machine's losses that stays when it runs slower: leaks, warm cylinder walls and the rings'
# tension. The rest of the valve loss goes with the square of the speed, the rest of the friction with the speed itself.
STEADY_SHARE = 0.7


def booster_friction(discharge):
    """share of the friction that is left at low discharge pressures (bar), since bearings and rings carry less"""
    return min(1, 0.2 + 0.8 * discharge / 6.5)


def piston_isentropic(piston, medium, suction, ratio, u=1.0, booster=False):
    volumetric, work = piston_volumetric(piston, medium, ratio), isentropic_work(medium.k, ratio)
    valve_loss = piston.valve_loss * (STEADY_SHARE + (1 - STEADY_SHARE) * u * u)
    friction = piston.friction * (STEADY_SHARE + (1 - STEADY_SHARE) * u)
    if booster:
        friction *= booster_friction(suction * ratio)
    return volumetric * work / (volumetric * (work + valve_loss) + friction / suction)
