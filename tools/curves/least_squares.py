"""Weighted linear least squares (Householder QR in double precision, results rounded to 32 bits) and polynomial bases."""
from math import sqrt
from struct import pack, unpack


def single(x):
    """x as the nearest 32-bit float, which is what the tables hold"""
    return unpack("f", pack("f", x))[0]


def solve(rows, targets):
    """The coefficients x that bring rows * x closest to the targets. Columns are scaled to length 1: their sizes differ by
    ten powers of ten. A column that adds nothing gets the coefficient 0."""
    a = [row + [target] for row, target in zip(rows, targets)]
    height, width = len(a), len(a[0]) - 1
    scale = [sqrt(sum(row[j] ** 2 for row in a)) or 1.0 for j in range(width)]
    for row in a:
        for j in range(width):
            row[j] /= scale[j]
    for j in range(width):
        norm = sqrt(sum(a[i][j] ** 2 for i in range(j, height)))
        if norm < 1e-13:
            continue
        mirror = [a[i][j] for i in range(j, height)]
        mirror[0] -= -norm if a[j][j] > 0 else norm
        length = sum(x * x for x in mirror)
        for c in range(j, width + 1):
            s = 2 * sum(mirror[i - j] * a[i][c] for i in range(j, height)) / length
            for i in range(j, height):
                a[i][c] -= s * mirror[i - j]
    x = [0.0] * width
    for j in range(width - 1, -1, -1):
        if abs(a[j][j]) > 1e-12:
            x[j] = (a[j][width] - sum(a[j][c] * x[c] for c in range(j + 1, width))) / a[j][j]
    return [x[j] / scale[j] for j in range(width)]


def fit(basis, points):
    """Coefficients of `basis` through points (arguments, target[, weight]); basis(*arguments) gives the column values."""
    weights = [point[2] if len(point) > 2 else 1.0 for point in points]
    rows = [[w * x for x in basis(*point[0])] for w, point in zip(weights, points)]
    return [single(x) for x in solve(rows, [w * point[1] for w, point in zip(weights, points)])]


def value(coefficients, basis, *arguments):
    """The fitted value in 32-bit steps, as the rating computes it."""
    total = 0.0
    for coefficient, x in zip(coefficients, basis(*arguments)):
        total = single(total + single(coefficient * single(x)))
    return total


def polynomial(coefficients, x):
    return sum(c * x ** i for i, c in enumerate(coefficients))


def powers(degree):
    """basis 1, x .. x^degree"""
    return lambda x: [x ** i for i in range(degree + 1)]


def powers_5x5(x, y):
    """basis x^i y^j, i and j 0..4, j running fastest"""
    return [x ** i * y ** j for i in range(5) for j in range(5)]


def steps(low, high, step):
    """low, low + step .. high, both ends included"""
    return [low + i * step for i in range(int(round((high - low) / step)) + 1)]
