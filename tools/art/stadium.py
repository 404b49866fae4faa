"""The stadium around the pitch: a closed bowl of seats, its crowd on a match evening, and the roof.

Its rows run round the pitch as four straight ones and four bends. A `way` is a stretch of them: a function from the
share that has been walked, from left to right, and the depth behind the first row to the place on the ground and the
direction in which one sits there.
"""
from math import cos, pi, sin
from random import Random

from glb import File, Mesh, unit
from ground import LENGTH, WIDTH

ROWS, DEEP, RISE, LOW = 9, 1.08, 0.62, 1.1  # The first row is LOW above the grass.
SEAT, TALL = 0.88, 1.2
BEND = 5  # from the middle of a bend to its first row
SHORT, LONG = WIDTH / 2 + 2, LENGTH / 2 + 1  # half of what is straight of an end and of a side

BLUE, NAVY = "#2463B8", "#1B2F5C"  # of the boards
SHIRTS = ("#3F78C4", "#3F78C4", "#2F62AE", "#2F62AE", "#DDE4EE", "#C9D3E4", "#9FB0CE", "#5C74A3", "#4C5F85", "#3A4E78",
          "#B98F35", "#A9504E")
SKINS = ("#F0B48A", "#D08F63", "#8C5A3C", "#F3C7A2")
HAIRS = ("#3A2A20", "#5B3A26", "#26262C", "#3A2A20", "#B48A4E", "#8D8D92", "#2F62AE")  # and a cap


def straight(start, end):
    return lambda share, deep: ((start + (end - start) * share, -deep), (0, 1))


def bend(side):
    """Leads round the corner at the left (-1) or right (1) of a long side."""
    def way(share, deep):
        angle = pi / 2 * (share if side > 0 else share - 1)
        c, s = cos(angle), sin(angle)
        return (side * LONG + (BEND + deep) * s, BEND - (BEND + deep) * c), (-s, c)
    return way


def lit(tint, row):
    """The colour in the floodlight, of which less and less arrives towards the roof."""
    share = 1 - 0.5 * (row / ROWS) ** 1.3
    return "#" + "".join(f"{round(int(tint[i:i + 2], 16) * share):02X}" for i in (1, 3, 5))


def strip(mesh, material, way, steps, first, second, tint=None):
    """A surface along a way between two lines, which are given by depth and height. It shows its front where the second
    line is above the first, or behind it."""
    for i in range(steps):
        corners = ((i, first), (i + 1, first), (i + 1, second), (i, second))
        places = [(way(share / steps, deep)[0], y) for share, (deep, y) in corners]
        mesh.flat(material, [(x, y, z) for (x, z), y in places], tint)


def terrace(mesh, way, steps, stairs):
    """Rows of seats with a wall behind them. The stairs are stretches of the way."""
    for row in range(ROWS):
        y, deep = LOW + row * RISE, row * DEEP
        strip(mesh, "Stand", way, steps, (deep, y - RISE if row else 0), (deep, y), lit("#1C3058", row))
        strip(mesh, "Stand", way, steps, (deep, y), (deep + DEEP, y), lit("#24396B", row))
        for stair in stairs if row else ():
            for half in (0.5, 0):  # two steps a row
                low, front = y - RISE * half, deep - DEEP * half - 0.02
                strip(mesh, "Stand", stair, 1, (front, low - RISE / 2), (front, low), lit("#2C4177", row))
                strip(mesh, "Stand", stair, 1, (front, low), (front + DEEP / 2, low), lit("#465C94", row))
    back, top = ROWS * DEEP, LOW + (ROWS - 1) * RISE
    strip(mesh, "Stand", way, steps, (back, top), (back, top + 1.2), "#111F3A")
    strip(mesh, "Stand", way, steps, (back, top + 1.2), (back + 0.5, top + 1.2), "#1E3157")


def person(mesh, seat, y, ahead, shirt, skin, hair, cheers, is_near):
    """One of the crowd: a body and a head, whose shapes are rounder from nearby. Some cheer with both arms up."""
    def turned(right, front):
        return ahead[1] * right + ahead[0] * front, ahead[1] * front - ahead[0] * right

    def at(right, up, front):
        x, z = turned(right, front)
        return seat[0] + TALL * x, y + TALL * up, seat[1] + TALL * z

    def ring(up, wide, deep, lean, tint):
        corners = []
        for right, front in ((-1, 1), (1, 1), (1, -1), (-1, -1)):
            x, z = turned(right, front)
            place = at(right * wide, up, front * deep)
            corners.append(mesh.corner("Crowd", place, unit((x, lean, z)), None, tint))
        return corners

    def around(low, high):
        for a, b, c, d in zip(low, low[1:] + low[:1], high[1:] + high[:1], high):
            mesh.triangle("Crowd", a, b, c)
            mesh.triangle("Crowd", a, c, d)

    def lid(a, b, c, d):
        mesh.triangle("Crowd", a, b, c)
        mesh.triangle("Crowd", a, c, d)

    if is_near:
        shoulders, brow = ring(0.55, 0.21, 0.12, 0.9, shirt), ring(0.74, 0.15, 0.15, 0.2, skin)
        around(ring(0, 0.27, 0.17, 0, shirt), shoulders)
        lid(*shoulders)
        around(ring(0.55, 0.09, 0.09, -0.7, skin), brow)
        crown = ring(0.92, 0.09, 0.1, 1.7, hair)
        around(brow, crown)
    else:
        around(ring(0, 0.27, 0.17, 0, shirt), ring(0.56, 0.2, 0.13, 0.6, shirt))
        crown = ring(0.92, 0.12, 0.12, 1.2, hair)
        around(ring(0.5, 0.15, 0.15, -0.5, skin), crown)
    lid(*crown)
    if cheers:
        for side in (-1, 1):
            for low, high, tint in ((0.42, 0.86, shirt), (0.86, 1.0, skin)):
                mesh.flat("Crowd", [at(side * (0.03 + 0.38 * up) + wide, up, 0.1) for wide, up in
                                    ((-0.06, low), (0.06, low), (0.06, high), (-0.06, high))], tint)


def crowd(chance, blocks, way, length, stairs, is_near):
    """Fills the rows along a way, whose length at a depth is given. On some seats there are stairs. Each block has a
    mesh of its own, so that only those in sight are drawn: lists from below to above of lists from left to right."""
    for row in range(ROWS):
        deep = row * DEEP + 0.45
        seats = round(length(deep) / SEAT)
        line = blocks[row * len(blocks) // ROWS]
        for seat in range(seats):
            if seat in stairs or chance.random() < 0.06:
                continue
            place, ahead = way((seat + 0.5 + chance.uniform(-0.13, 0.13)) / seats, deep)
            tints = (lit(chance.choice(kind), row) for kind in (SHIRTS, SKINS, HAIRS))
            person(line[seat * len(line) // seats], place, LOW + row * RISE + chance.uniform(0, 0.08), ahead, *tints,
                   chance.random() < 0.1, is_near)


def boards(mesh, way, tints):
    """Boards that shine along the front: chevrons on blue ones and diamonds on navy ones."""
    for i, tint in enumerate(tints):
        (x0, z0), (x1, z1) = (way((i + end) / len(tints), -0.5)[0] for end in (0.01, 0.99))
        long = ((x1 - x0) ** 2 + (z1 - z0) ** 2) ** 0.5

        def sign(points, tint, out=0.015):
            """Points are shares of the length and heights."""
            mesh.flat("Boards", [(x0 + (x1 - x0) * share + (z0 - z1) / long * out, 0.05 + y,
                                  z0 + (z1 - z0) * share + (x1 - x0) / long * out) for share, y in points], tint)
        sign(((0, 0), (1, 0), (1, 0.9), (0, 0.9)), tint, 0)
        sign(((0, 0.84), (1, 0.84), (1, 0.9), (0, 0.9)), "#8FA3C8")
        signs = 5 if long > 3 else 3
        for k in range(signs):
            middle, wide = 0.5 + 0.62 / long * (k - signs // 2), 0.2 / long
            if tint == BLUE:
                for low, high, lean in ((0.16, 0.43, wide), (0.43, 0.7, -wide)):
                    a = middle - wide if lean > 0 else middle
                    sign(((a, low), (a + wide, low), (a + wide + lean, high), (a + lean, high)), "#DDE6F5")
            else:
                sign(((middle, 0.2), (middle + wide, 0.43), (middle, 0.66), (middle - wide, 0.43)),
                     "#E3B23A" if k == signs // 2 else "#8FA3C8")


def stand(folder):
    """Faces +z; its place is on the ground before the middle of its first row. The blocks of the crowd move by
    themselves: clips "idle" and "cheer". The wings are what a long side has more, with the bends at its ends. The crowd
    of stand_near.glb is for the menus, where one sees it from the grass."""
    for name, is_near in (("stand", False), ("stand_near", True)):
        file, chance, people = File(), Random(7), []
        for material in ("Stand", "Crowd"):
            file.material(material)
        file.material("Boards", shines=True)

        def part(parent, *ways):
            """Ways come with their steps, their length by depth, their boards, how many blocks lie side by side, and
            the seats that are stairs."""
            house = Mesh()
            for way, steps, length, tints, across, stairs in ways:
                seats = length(0) / SEAT
                terrace(house, way, steps, [
                    lambda share, deep, seat=seat: way((seat + 0.08 + 0.84 * share) / seats, deep) for seat in stairs])
                boards(house, way, tints)
                blocks = [[Mesh() for _ in range(across)] for _ in range(3)]
                crowd(chance, blocks, way, length, stairs, is_near)
                for mesh in sum(blocks, []):
                    people.append(file.mesh(f"crowd_{len(people) + 1}", mesh, parent))
            file.mesh("house", house, parent)

        part(None, (straight(-SHORT, SHORT), 1, lambda _: 2 * SHORT, (BLUE, NAVY, BLUE, NAVY, BLUE, NAVY, BLUE), 4,
                    (5, 13, 22, 30)))
        part(file.node("wings"),
             (straight(-LONG, -SHORT), 1, lambda _: LONG - SHORT, (BLUE, NAVY), 1, ()),
             (straight(SHORT, LONG), 1, lambda _: LONG - SHORT, (NAVY, BLUE), 1, ()),
             *((bend(side), 6, lambda deep: (BEND + deep) * pi / 2, (NAVY, BLUE, NAVY), 2, ()) for side in (-1, 1)))

        for clip, frames, jump, turns in (("idle", 75, 0.05, 1), ("cheer", 48, 0.42, 3)):
            def height(frame, late):
                return round(jump * abs(sin(pi * (turns * frame / frames + late / 3))), 4)
            tracks = {node: [(0, height(frame, i % 3), 0) for frame in range(frames + 1)]
                      for i, node in enumerate(people)}
            file.animation(clip, 25, {}, tracks)
        file.save(folder / f"{name}.glb")


def roof(folder):
    """Covers all stands, with beams below it and a strip of light along its front. Its place is that of the pitch."""
    file, canopy, lamps = File(), Mesh(), Mesh()
    file.material("Roof")
    file.material("Lamps", "#FFF6DC", shines=True)
    front, back, low = 4.2, ROWS * DEEP, LOW + ROWS * RISE + 1.7
    high = low + 0.3

    def around(way, away, quarters):
        """The way of the stand that is so far from the middle, after quarter turns."""
        def there(share, deep):
            (x, z), ahead = way(share, deep)
            z -= away
            for _ in range(quarters):
                x, z = z, -x
            return (x, z), ahead
        return there

    ways = [(around(straight(-SHORT, SHORT), LONG + BEND, quarters), 8) for quarters in (0, 2)]
    ways += [(around(way, SHORT + BEND, quarters), steps) for quarters in (1, 3)
             for way, steps in ((straight(-LONG, LONG), 12), (bend(-1), 6), (bend(1), 6))]
    for way, steps in ways:
        strip(canopy, "Roof", way, steps, (back, LOW), (back, low), "#0F1C36")
        strip(canopy, "Roof", way, steps, (back, low), (front, low), "#16264A")
        strip(canopy, "Roof", way, steps, (front, high), (back + 1, high), "#1B2D54")
        strip(lamps, "Lamps", way, steps, (front, low), (front, high))
        for i in range(steps):
            def beam(share, deep):
                return way((i + 0.46 + 0.08 * share) / steps, deep)
            strip(canopy, "Roof", beam, 1, (back, low - 0.02), (front, low - 0.02), "#2A4075")
    file.mesh("canopy", canopy)
    file.mesh("lamps", lamps)
    file.save(folder / "roof.glb")
