"""Tube plates: where the tubes of a shell stand."""
import math

TUBE_PITCH = 0.024  # m
ROW_PITCH = 0.0208  # m, tubes in equilateral triangles
EDGE = 0.014  # m, least distance of a tube centre from the shell


class TubePlate:
    """Rows of a triangular layout from the bottom, one of them on the shell's axis.

    `tubes` is the part of the shell that holds them: "full", "none", "receiver", or a number f for the rows up to f times
    the radius.
    """

    def __init__(self, centimetres, tubes):
        self.diameter = centimetres / 100
        marks = {"full": "0", "receiver": "R"}
        self.designation = "000000"
        self.rows = []  # (height above the axis in rows, number of tubes)
        if tubes == "none":
            self.diameter = 0.0
            return
        mark = marks.get(tubes) or str(round(float(tubes) * 10))
        self.designation = f"{centimetres:02d}{mark}000"
        radius = self.diameter / 2
        lowest = -0.4 * radius if tubes == "receiver" else -radius
        highest = radius if tubes in marks else float(tubes) * radius
        reach = radius - EDGE
        for row in range(-math.floor(reach / ROW_PITCH), math.floor(reach / ROW_PITCH) + 1):
            height = row * ROW_PITCH
            if not lowest <= height <= highest:
                continue
            half_width = math.sqrt(reach**2 - height**2) / TUBE_PITCH
            # Every second row is shifted by half a pitch: it has no tube above the axis.
            count = 2 * math.floor(half_width + 0.5) if row % 2 else 2 * math.floor(half_width) + 1
            if count:
                self.rows.append((row, count))

    @property
    def tube_count(self):
        return sum(count for _, count in self.rows)

    @property
    def rows_below_axis(self):
        return sum(row < 0 for row, _ in self.rows)

    @property
    def centre_row_tubes(self):
        return sum(count for row, count in self.rows if row == 0)

    @property
    def bundle_clearance(self):
        """Free ring around the tube centres, m."""
        corners = [math.hypot(row * ROW_PITCH, (count - 1) / 2 * TUBE_PITCH) for row, count in self.rows]
        return self.diameter / 2 - max(corners) if corners else 0.0
