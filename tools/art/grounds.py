#!/usr/bin/env python3
"""Makes all that the scene of the club grounds shows: textures in content/grounds, models in content/models, and the
icons of tiles and objects. An object's place is the middle of its footprint, and its front looks along -z."""
import struct
import zlib
from math import cos, hypot, pi, sin
from pathlib import Path
from random import Random

from drawing import box, circle, line, soft
from glb import File, Mesh

CONTENT = Path(__file__).resolve().parents[2] / "content"
BLUE, NAVY, GOLD, RED, WHITE = "#2F7DE1", "#20365F", "#FFC93C", "#F0524F", "#F4F6FA"
STONE, SLATE, WOOD, BARK, WATER = "#D6DAE4", "#A9B8D3", "#C98850", "#8C5A3C", "#6CC4F5"
LEAF, DEEP_LEAF, SAND, SOIL, PINK = "#58B85C", "#2F8A45", "#E3CC9A", "#6B4630", "#F59AC4"


# Textures. Their rows count from the top, as the v of a mesh does.
def save_png(name, size, pixel):
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    rows = b"".join(b"\0" + bytes(c for x in range(size) for c in pixel(x, y)) for y in range(size))
    (CONTENT / "grounds" / f"{name}.png").write_bytes(
        b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", size, size, 8, 6, 0, 0, 0))
        + chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


def shaded(tint, light=1.0, alpha=1.0):
    return (*(min(255, round(int(tint[i:i + 2], 16) * light)) for i in (1, 3, 5)), round(255 * alpha))


def speckled(name, tint, contrast):
    """Covers 8 by 8 cells and repeats without a seam."""
    size, chance, lights = 512, Random(name), {}
    for _ in range(1500):
        x, y, radius = chance.randrange(size), chance.randrange(size), chance.uniform(1.5, 4)
        light = 1 + contrast * chance.choice((-1, -0.5, 0.6))
        lights.update({((x + i) % size, (y + j) % size): light
                       for i in range(-4, 5) for j in range(-4, 5) if hypot(i, j) <= radius})
    save_png(name, size, lambda x, y: shaded(tint, lights.get((x, y), 1)))


def slabs(name):
    def pixel(x, y):
        row = y // 64
        x = (x + 32 * (row % 2)) % 512
        if min(x % 64, y % 64) < 3:
            return shaded(SLATE, 0.95)
        return shaded(STONE, (0.93, 0.96, 1, 0.98, 0.95)[(x // 64 * 3 + row * row) % 5])

    save_png(name, 512, pixel)


def kerb(name, tint):
    """Three variants of three pieces. From the top: the kerb only fills the lower left corner, where the ground
    lies below all of it; it runs along the lower edge; it runs along that and the left edge. A clear rim keeps the
    pieces from bleeding into each other."""
    size, outer, inner = 96, 0.07, 0.29

    def pixel(x, y):
        row, variant = y // size, x // size
        across, up = (x % size + 0.5) / size, 1 - (y % size + 0.5) / size
        rounded = inner - hypot(inner - across, inner - up) if max(across, up) < inner else min(across, up)
        depth = (max(across, up), up, rounded)[row]
        inside = inner - depth if row == 0 else min(depth - outer, inner - depth)
        cover = max(0, min(1, inside * size + 0.5))
        along = up if row == 2 and up > across else across
        is_joint = row > 0 and abs(along - (0.45, 0.6, 0.75)[variant]) < 0.02
        return shaded(tint, 0.82 if is_joint or depth > inner - 0.05 else 1, cover)

    save_png(name, 3 * size, pixel)


def ripples(name):
    def pixel(x, y):
        wave = sin(2 * pi * (3 * y / 128 + 0.2 * sin(4 * pi * x / 128)))
        return shaded("#BFE8FF" if wave > 0.8 else WATER)

    save_png(name, 128, pixel)


# Models. All are painted by the colours of their corners.
class Shape(Mesh):
    def __init__(self, material="Paint"):
        super().__init__()
        self.material = material

    def face(self, points, tint):
        self.flat(self.material, points, tint)

    def box(self, middle, size, tint):
        """The middle is that of its floor."""
        (x, y, z), (width, height, depth) = middle, size
        self.block(self.material, (x - width / 2, y, z - depth / 2), (x + width / 2, y + height, z + depth / 2), tint)

    def turned(self, middle, outline, tint, sides=8):
        """The outline is a list of radius and height, from below."""
        def point(radius, height, side):
            angle = 2 * pi * (side + 0.5) / sides
            return (middle[0] + radius * sin(angle), middle[1] + height, middle[2] + radius * cos(angle))

        for low, high in zip(outline, outline[1:]):
            for side in range(sides):
                corners = [point(*low, side), point(*low, side + 1), point(*high, side + 1), point(*high, side)]
                self.face(corners if low[0] else corners[1:], tint)

    def ball(self, middle, radius, tint, sides=6):
        self.turned(middle, [(0, -radius), (0.85 * radius, -radius / 2), (0.85 * radius, radius / 2), (0, radius)], tint,
                    sides)

    def picture(self, points, places, normal):
        """A flat shape that takes a texture."""
        first = [self.corner(self.material, p, normal, t) for p, t in zip(points, places)][0]
        for i in range(1, len(points) - 1):
            self.triangle(self.material, first, first + i, first + i + 1)


def save_model(name, nodes, **materials):
    """Nodes are a name, a shape and a place. What moves or changes its look is a node of its own."""
    file = File()
    file.material("Paint")
    for material, look in materials.items():
        file.material(material, **look)
    for node, shape, place in nodes:
        file.mesh(node, shape, position=place)
    file.save(CONTENT / "models" / f"{name}.glb")


def gate():
    frame, wings = Shape(), []
    frame.box((0, 0, 0), (2.2, 0.02, 2), SLATE)
    for side, name in ((1, "wing_left"), (-1, "wing_right")):  # the game mirrors x
        frame.box((1.5 * side, 0, 0), (0.95, 0.4, 1.1), SLATE)
        frame.box((1.5 * side, 0.4, 0), (0.75, 2.5, 0.85), STONE)
        frame.ball((1.5 * side, 3.8, 0), 0.28, GOLD)
        wing = Shape()
        for height in (0.3, 1.3):
            wing.box((-0.55 * side, height, 0), (1.08, 0.1, 0.07), NAVY)
        for bar in range(4):
            wing.box((-(0.14 + 0.28 * bar) * side, 0.12, 0), (0.08, 1.45 + 0.1 * bar, 0.08), NAVY)
            wing.ball((-(0.14 + 0.28 * bar) * side, 1.62 + 0.1 * bar, 0), 0.08, GOLD, 4)
        wings.append((name, wing, (1.1 * side, 0, 0)))
    frame.box((0, 2.9, 0), (4, 0.62, 1), BLUE)
    frame.box((0, 3.13, 0), (4.02, 0.16, 1.02), GOLD)
    save_model("gate", [("frame", frame, None), *wings])


def kiosk():
    house, hatch, lamp, sign = Shape(), Shape(), Shape("Lamp"), Shape("Sign")
    house.box((0, 0, 0.1), (2.8, 1.05, 1.6), BLUE)
    house.box((0, 1.05, 0.3), (2.8, 1.45, 1.2), WHITE)
    house.box((0, 1.15, -0.31), (2.3, 1.1, 0.02), NAVY)
    house.box((0, 1.05, -0.62), (2.9, 0.1, 0.66), WOOD)
    house.box((0, 2.5, 0.3), (3, 0.16, 1.4), NAVY)
    for stripe in range(7):
        left, right, tint = -1.5 + stripe * 3 / 7, -1.5 + (stripe + 1) * 3 / 7, WHITE if stripe % 2 else RED
        house.face(((left, 2.55, -0.4), (right, 2.55, -0.4), (right, 2.3, -1), (left, 2.3, -1)), tint)
        house.face(((left, 2.3, -1), (right, 2.3, -1), (right, 2.14, -1), (left, 2.14, -1)), tint)
    for x in (0.8, 1.05):
        house.turned((x, 1.15, -0.7), [(0.07, 0), (0.1, 0.24), (0, 0.24)], GOLD, 6)
    house.box((0, 2.66, 0.05), (1.9, 0.95, 0.1), NAVY)
    house.box((-1.22, 2.66, 0), (0.08, 0.3, 0.08), SLATE)
    hatch.box((0, -0.35, 0), (2.3, 0.35, 0.04), SLATE)
    lamp.ball((0, 0, 0), 0.2, "#FFFFFF", 8)
    sign.picture(((0.85, -0.38, 0), (-0.85, -0.38, 0), (-0.85, 0.38, 0), (0.85, 0.38, 0)),
                 ((0, 1), (1, 1), (1, 0), (0, 0)), (0, 0, -1))
    save_model("kiosk", [("house", house, None), ("hatch", hatch, (0, 2.25, -0.35)), ("lamp", lamp, (-1.22, 3.1, 0)),
                         ("sign", sign, (0, 3.14, -0.01))], Lamp={"tint": "#FFF0B3", "shines": True}, Sign={"tint": GOLD})


def fountain():
    basin, water, jet = Shape(), Shape("Water"), Shape()
    basin.turned((0, 0, 0), [(1, 0), (1, 0.5), (0.82, 0.5), (0.82, 0.2)], STONE, 12)
    basin.turned((0, 0, 0), [(0.22, 0.2), (0.14, 0.95), (0.48, 1.15), (0.48, 1.22), (0.4, 1.22)], SLATE)
    ring = [(sin(2 * pi * i / 12), cos(2 * pi * i / 12)) for i in range(12)]
    for radius, height in ((0.9, 0.4), (0.44, 1.2)):
        water.picture([(radius * x, height, radius * z) for x, z in ring],
                      [(0.5 + radius * x / 2, 0.5 + radius * z / 2) for x, z in ring], (0, 1, 0))
    jet.turned((0, 0, 0), [(0.05, 0), (0.07, 0.4), (0.2, 0.52), (0, 0.68)], "#BFE8FF")
    save_model("fountain", [("basin", basin, None), ("water", water, None), ("jet", jet, (0, 1.2, 0))],
               Water={"tint": WATER})


def bench():
    seat = Shape()
    for x in (-0.78, 0.78):
        seat.box((x, 0, -0.25), (0.1, 0.42, 0.1), NAVY)
        seat.box((x, 0, 0.32), (0.1, 1.05, 0.1), NAVY)
    for z in (-0.28, -0.06, 0.16):
        seat.box((0, 0.42, z), (1.9, 0.07, 0.19), WOOD)
    for y in (0.62, 0.86):
        seat.box((0, y, 0.25), (1.9, 0.18, 0.06), WOOD)
    save_model("bench", [("seat", seat, None)])


def flower_bed():
    flowers, chance = Shape(), Random(3)
    for i in range(16):
        x, z = (-0.84 + 0.56 * n + chance.uniform(-0.08, 0.08) for n in (i % 4, i // 4))
        flowers.ball((x, 0.12, z), 0.22, (LEAF, DEEP_LEAF)[i % 2], 5)
        flowers.ball((x, chance.uniform(0.38, 0.52), z), 0.16, (RED, GOLD, WHITE, PINK)[(i + i // 4) % 4], 5)
    save_model("flower_bed", [("flowers", flowers, None)])


def flag():
    pole, cloth = Shape(), Shape()
    pole.turned((0, 0, 0), [(0.3, 0), (0.22, 0.2), (0.05, 0.2), (0.04, 3.8)], STONE)
    pole.ball((0, 3.85, 0), 0.1, GOLD)
    folds = [(-0.04 - 0.3 * i, 0.09 * sin(1.7 * i)) for i in range(5)]
    for (x0, z0), (x1, z1) in zip(folds, folds[1:]):
        for top, tint in ((0, BLUE), (-0.28, GOLD), (-0.56, BLUE)):
            strip = ((x0, top - 0.28, z0), (x1, top - 0.28, z1), (x1, top, z1), (x0, top, z0))
            cloth.face(strip, tint)
            cloth.face(strip[::-1], tint)
    save_model("flag", [("pole", pole, None), ("cloth", cloth, (0, 3.7, 0))])


def lawn():
    """Its place is the middle of the grounds, which are mown; trees stand around them."""
    grass, trees, chance = Shape(), Shape(), Random(5)

    def floor(x0, z0, x1, z1, y, tint):
        grass.face(((x0, y, z1), (x1, y, z1), (x1, y, z0), (x0, y, z0)), tint)

    floor(-200, -150, 200, 250, -0.1, "#358A40")
    for stripe in range(11):
        floor(-30, -22 + 4 * stripe, 30, -18 + 4 * stripe, -0.05, "#479F4F" if stripe % 2 else "#3F9B47")
    places = [(x, 25) for x in range(-33, 34, 6)] + [(x, z) for x in (-33, 33) for z in range(-21, 22, 6)]
    for x, z in places:
        x, z, size = x + chance.uniform(-1, 1), z + chance.uniform(-1, 1), chance.uniform(1.5, 2.1)
        trees.turned((x, -0.1, z), [(0.35, 0), (0.25, 2)], BARK, 5)
        trees.ball((x, 1.5 + size, z), size, chance.choice((LEAF, DEEP_LEAF, "#46A552")), 7)
    save_model("lawn", [("grass", grass, None), ("trees", trees, None)])


ICONS = {
    "path_gravel": box(6, 6, 52, 52, 8, WOOD) + box(11, 11, 42, 42, 4, SAND)
        + "".join(circle(x, y, 2.6, WOOD) for x, y in ((21, 21), (39, 19), (31, 32), (19, 42), (43, 40), (33, 46))),
    "paving": box(6, 6, 52, 52, 8, SLATE)
        + "".join(box(x, y, w, 13, 2, WHITE) for x, y, w in ((10, 10, 21), (33, 10, 21), (10, 25.5, 10), (22, 25.5, 20),
                                                           (44, 25.5, 10), (10, 41, 21), (33, 41, 21))),
    "gate": line("M24 56V32M32 56V28M40 56V32M18 42H46", 3, SLATE) + box(6, 16, 12, 42, 2, STONE)
        + box(46, 16, 12, 42, 2, STONE) + box(3, 7, 58, 13, 3, BLUE) + box(3, 12, 58, 3, 0, GOLD),
    "kiosk": box(10, 18, 44, 26, 0, STONE) + box(16, 24, 32, 16, 2, NAVY) + box(8, 40, 48, 18, 2, BLUE)
        + "".join(box(4 + 11.2 * i, 7, 11.2, 19, 3, WHITE if i % 2 else RED) for i in range(5)),
    "fountain": line("M32 40V14C32 4 15 6 14 28M32 14C32 4 49 6 50 28", 4.5, WATER) + box(27, 28, 10, 14, 2, SLATE)
        + soft("M6 41H58L52 56H12Z", STONE),
    "bench": line("M14 16V54M50 16V54", 5, SLATE) + box(6, 12, 52, 8, 3, WOOD) + box(6, 23, 52, 8, 3, WOOD)
        + box(3, 36, 58, 9, 3, WOOD),
    "flower_bed": line("M15 48V28M32 48V18M49 48V28", 4, LEAF) + box(4, 45, 56, 13, 5, BARK)
        + "".join(circle(x, y, 9, tint) + circle(x, y, 3.5, GOLD) for x, y, tint in ((14, 28, RED), (32, 15, WHITE),
                                                                                  (50, 28, PINK))),
    "flag": line("M14 7V58", 5, STONE) + box(17, 8, 40, 27, 2, BLUE) + box(17, 17, 40, 9, 0, GOLD),
}

if __name__ == "__main__":
    (CONTENT / "grounds").mkdir(exist_ok=True)
    speckled("path_gravel", SAND, 0.09)
    speckled("soil", SOIL, 0.18)
    slabs("paving")
    ripples("water")
    for kind, tint in (("path_gravel", "#C4A56E"), ("paving", "#98A6C0"), ("soil", WOOD)):
        kerb(f"{kind}_border", tint)
    for make in (gate, kiosk, fountain, bench, flower_bed, flag, lawn):
        make()
    for kind, drawing in ICONS.items():
        (CONTENT / "icons" / f"icon_grounds_{kind}.svg").write_text(
            f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">{drawing}</svg>\n')
