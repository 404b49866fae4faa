"""The footballer: a low figure two units tall with a large head, in parts that share one skeleton.

He faces +z, his left hand is at +x. Each part is a mesh of its own ("shirt"), coloured by its materials ("Shirt" and,
for trimmings, "Shirt2"), so that kits are colours and parts can be exchanged. The parts' texture places fill the
regions of one shared picture.
"""
from math import cos, pi, sin

import footballer_clips
from glb import File, Mesh, add, cross, sub, unit

BONES = {  # name: parent, place
    "hips": (None, (0, 0.86, 0)),
    "spine": ("hips", (0, 0.98, 0)),
    "chest": ("spine", (0, 1.15, 0)),
    "head": ("chest", (0, 1.40, 0)),
    "arm_L": ("chest", (0.235, 1.30, 0)),
    "forearm_L": ("arm_L", (0.31, 1.055, 0)),
    "hand_L": ("forearm_L", (0.365, 0.825, 0)),
    "leg_L": ("hips", (0.105, 0.84, 0)),
    "shin_L": ("leg_L", (0.11, 0.46, 0)),
    "foot_L": ("shin_L", (0.11, 0.09, 0)),
}
for name, (parent, (x, y, z)) in list(BONES.items()):
    if name.endswith("_L"):
        BONES[name[:-1] + "R"] = (parent[:-1] + "R" if parent.endswith("_L") else parent, (-x, y, z))
ORDER = list(BONES)
PLACE = {name: place for name, (_, place) in BONES.items()}

# x, y, width, height in a picture of 1024, from its lower left corner
REGIONS = {"Trousers": (0, 0, 512, 512), "Skin": (512, 0, 512, 512), "Shirt": (0, 512, 512, 512),
           "Hair": (512, 512, 256, 512), "Socks": (768, 512, 256, 256), "Shoes": (768, 768, 256, 256)}

COLOURS = {"Skin": "#E9AE84", "Hair": "#4A2F20", "Eyes": "#1B2440", "Shirt": "#2F7DE1", "Shirt2": "#FFFFFF",
           "Trousers": "#FFFFFF", "Trousers2": "#2F7DE1", "Socks": "#2F7DE1", "Socks2": "#FFFFFF", "Shoes": "#1B2440"}


def follow(**shares):
    return {ORDER.index(name): share for name, share in shares.items()}


def on(bone):
    return {ORDER.index(bone): 1}


class Part:
    """A mesh made of round shapes: rings of corners, one after another."""

    def __init__(self, region, size=1):
        self.mesh = Mesh()
        self.region = REGIONS[region]
        self.size = size  # towards the neck

    def placed(self, place):
        return tuple(neck + (x - neck) * self.size for x, neck in zip(place, NECK))

    def texture(self, u, v):
        x, y, w, h = self.region
        return ((x + 2 + (w - 4) * u) / 1024, 1 - (y + 2 + (h - 4) * v) / 1024)

    def grid(self, rings, span=(0, 1)):
        """Rings of places from below to above; each comes with the material up to the next one and its bones."""
        rows, columns = len(rings), len(rings[0][0])
        places = [ring[0] for ring in rings]
        for r in range(rows - 1):
            material, corners = rings[r][1], []
            for row in (r, r + 1):
                for c in range(columns + 1):
                    here = places[row][c % columns]
                    around = sub(places[row][(c + 1) % columns], places[row][c - 1 if c else -1])
                    along = sub(places[min(row + 1, rows - 1)][c % columns], places[max(row - 1, 0)][c % columns])
                    if around == (0, 0, 0):  # the ring is a point
                        middle = places[row - 1 if row else 1]
                        normal = unit(sub(here, tuple(sum(p[i] for p in middle) / columns for i in range(3))))
                    else:
                        normal = unit(cross(around, along))
                    v = span[0] + (span[1] - span[0]) * row / (rows - 1)
                    corners.append(self.mesh.corner(material, self.placed(here), normal, self.texture(c / columns, v),
                                                    bones=rings[row][2]))
            for c in range(columns):
                a, b = corners[c], corners[c + 1]
                d, e = corners[c + columns + 1], corners[c + columns + 2]
                if places[r][0] != places[r][1]:
                    self.mesh.triangle(material, a, b, e)
                if places[r + 1][0] != places[r + 1][1]:
                    self.mesh.triangle(material, a, e, d)

    def tube(self, rings, segments=8, axis=(0, 1, 0), span=(0, 1), round_=1.0, floor=None):
        """Rings: middle, half width, half depth, material, bones. Starts at the back, so that the seam is there."""
        side = unit(cross(axis, (0, 0, 1))) if abs(axis[2]) < 0.9 else (-1, 0, 0)
        front = unit(cross(side, axis))

        def ring(middle, width, depth):
            places = []
            for i in range(segments):
                angle = 2 * pi * i / segments - pi / 2
                c, s = (abs(f(angle)) ** round_ * (1 if f(angle) > 0 else -1) for f in (cos, sin))
                place = add(middle, tuple(-a * width * c + b * depth * s for a, b in zip(side, front)))
                places.append((place[0], max(place[1], floor), place[2]) if floor is not None else place)
            return places
        self.grid([(ring(m, w, d), material, bones) for m, w, d, material, bones in rings], span)

    def blob(self, material, middle, size, bones, segments=8, rows=5):
        rings = []
        for r in range(rows + 1):
            angle = pi * r / rows - pi / 2
            rings.append((add(middle, (0, size[1] * sin(angle), 0)), size[0] * cos(angle) if 0 < r < rows else 0,
                          size[2] * cos(angle) if 0 < r < rows else 0, material, bones))
        self.tube(rings, segments)


def both(build):
    """Builds left and right: a limb's places are given for the left."""
    for letter, sign in (("L", 1), ("R", -1)):
        build(letter, lambda x, y, z: (sign * x, y, z))


def along(a, b, share):
    return tuple(x + (y - x) * share for x, y in zip(a, b))


NECK, HEAD_SIZE = (0, 1.39, 0), 0.88  # larger ones hide the shirts from above
HEAD = [(1.375, 0.0), (1.38, 0.13), (1.42, 0.215), (1.50, 0.285), (1.61, 0.315), (1.73, 0.31), (1.84, 0.265),
        (1.92, 0.18), (1.96, 0.09), (1.975, 0.0)]  # height, radius


def head_radius(y):
    for (y0, r0), (y1, r1) in zip(HEAD, HEAD[1:]):
        if y0 <= y <= y1:
            return r0 + (r1 - r0) * (y - y0) / (y1 - y0)
    return 0


def head():
    part = Part("Skin", HEAD_SIZE)
    part.tube([((0, y, 0.01), r, r * 0.96, "Skin", on("head")) for y, r in HEAD], 12, span=(0.5, 1))
    part.blob("Skin", (0, 1.60, 0.315), (0.035, 0.042, 0.05), on("head"), 6, 4)
    for x in (-1, 1):
        part.blob("Skin", (x * 0.315, 1.62, 0), (0.035, 0.07, 0.05), on("head"), 6, 4)
        part.blob("Eyes", (x * 0.115, 1.665, 0.277), (0.034, 0.05, 0.02), on("head"), 8, 4)
        part.blob("Hair", (x * 0.118, 1.768, 0.268), (0.058, 0.014, 0.022), on("head"), 6, 3)
    smile = []
    for x in (-0.065, -0.05, -0.025, 0, 0.025, 0.05, 0.065):
        width, depth = (0.009, 0.012) if abs(x) < 0.06 else (0, 0)
        smile.append(((x, 1.497 + 5 * x * x, 0.287 - 2 * x * x), width, depth, "Eyes", on("head")))
    part.tube(smile, 5, (1, 0, 0))
    return part.mesh


def hair():
    """A cap over the head whose edge runs from the forehead over the ears to the neck."""
    part, segments, rows = Part("Hair", HEAD_SIZE), 12, 5
    rings = []
    for r in range(-1, rows + 1):
        places = []
        for i in range(segments):
            angle = 2 * pi * i / segments - pi / 2
            front = (1 + sin(angle)) / 2  # 1 at the forehead
            edge = 1.56 + 0.235 * front ** 1.5 + (0.03 if i % 2 and front > 0.6 else 0)
            share = max(r, 0) / rows
            y = edge + (1.97 - edge) * sin(share * pi / 2)
            thick = -0.02 if r < 0 else 0.035 + 0.02 * share
            radius = max(head_radius(min(y, 1.96)) + thick, 0) if r < rows else 0
            lift = 0.055 * share + (0.03 * front if 0 < r < rows else 0)
            places.append((-radius * cos(angle), y + (lift if r >= 0 else 0), 0.01 + radius * 0.97 * sin(angle)))
        if r == rows:
            places = [(0, 2.055, 0.02)] * segments
        rings.append((places, "Hair", on("head")))
    part.grid(rings)
    return part.mesh


def shirt():
    part = Part("Shirt")
    hips, chest = on("hips"), on("chest")
    part.tube([
        ((0, 0.775, 0), 0.0, 0.0, "Shirt", hips),
        ((0, 0.775, 0), 0.225, 0.175, "Shirt2", hips),
        ((0, 0.805, 0), 0.23, 0.178, "Shirt", hips),
        ((0, 0.94, 0), 0.222, 0.172, "Shirt", follow(hips=0.3, spine=0.7)),
        ((0, 1.08, 0), 0.245, 0.185, "Shirt", follow(spine=0.6, chest=0.4)),
        ((0, 1.23, 0), 0.27, 0.192, "Shirt", chest),
        ((0, 1.32, 0), 0.24, 0.168, "Shirt", chest),
        ((0, 1.375, 0), 0.135, 0.12, "Shirt2", chest),
        ((0, 1.41, 0), 0.105, 0.1, "Shirt2", chest)], 12, span=(0, 0.7), round_=0.85)

    def sleeve(letter, place):
        top, end = place(*PLACE["arm_L"]), place(*PLACE["forearm_L"])
        rings = ((0.74, 0.0, 0.0, "Shirt2"), (0.74, 0.108, 0.108, "Shirt2"), (0.60, 0.106, 0.108, "Shirt"),
                 (0.25, 0.102, 0.108, "Shirt"), (-0.06, 0.092, 0.104, "Shirt"), (-0.27, 0.055, 0.066, "Shirt"),
                 (-0.35, 0.0, 0.0, "Shirt"))
        part.tube([(along(top, end, share), w, d, material, on("arm_" + letter)) for share, w, d, material in rings],
                  8, unit(sub(top, end)), (0.7, 1))
    both(sleeve)
    return part.mesh


def trousers():
    part = Part("Trousers")
    hips = on("hips")
    part.tube([
        ((0, 0.70, 0), 0.0, 0.0, "Trousers", hips),
        ((0, 0.715, 0), 0.10, 0.12, "Trousers", hips),
        ((0, 0.77, 0), 0.212, 0.162, "Trousers", hips),
        ((0, 0.88, 0), 0.2, 0.15, "Trousers", hips)], 12, span=(0.7, 1), round_=0.85)

    def leg(letter, place):
        upper, bent = on("leg_" + letter), follow(**{"leg_" + letter: 0.75, "hips": 0.25})
        part.tube([
            (place(0.12, 0.535, 0.004), 0.0, 0.0, "Trousers2", upper),
            (place(0.12, 0.535, 0.004), 0.122, 0.13, "Trousers2", upper),
            (place(0.119, 0.57, 0.002), 0.12, 0.129, "Trousers", upper),
            (place(0.112, 0.70, 0), 0.11, 0.13, "Trousers", upper),
            (place(0.1, 0.80, 0), 0.1, 0.128, "Trousers", bent),
            (place(0.1, 0.87, 0), 0.05, 0.08, "Trousers", hips)], 8, span=(0, 0.7))
    both(leg)
    return part.mesh


def skin():
    part = Part("Skin")
    part.tube([
        ((0, 1.34, 0), 0.085, 0.08, "Skin", on("chest")),
        ((0, 1.44, 0.005), 0.09, 0.085, "Skin", on("head"))], 8, span=(0.4, 0.5))

    def limbs(letter, place):
        top, elbow, wrist = (place(*PLACE[bone]) for bone in ("arm_L", "forearm_L", "hand_L"))
        arm, forearm, hand, leg, shin = (on(f"{bone}_{letter}") for bone in ("arm", "forearm", "hand", "leg", "shin"))
        part.tube([
            (along(elbow, wrist, 1.22), 0.042, 0.048, "Skin", hand),  # inside the hand, however it turns
            (wrist, 0.052, 0.056, "Skin", forearm),
            (along(elbow, wrist, 0.45), 0.064, 0.066, "Skin", forearm),
            (elbow, 0.063, 0.065, "Skin", follow(**{"arm_" + letter: 0.5, "forearm_" + letter: 0.5})),
            (along(top, elbow, 0.6), 0.068, 0.07, "Skin", arm)], 7, unit(sub(elbow, wrist)), (0, 0.2))
        palm = along(wrist, elbow, -0.30)
        part.blob("Skin", palm, (0.06, 0.086, 0.07), hand, 7, 4)
        part.blob("Skin", add(palm, (0, 0.025, 0.066)), (0.027, 0.046, 0.034), hand, 5, 3)
        part.tube([
            (place(0.11, 0.36, 0), 0.073, 0.077, "Skin", shin),
            (place(0.11, 0.46, 0.004), 0.076, 0.082, "Skin", follow(**{"leg_" + letter: 0.5, "shin_" + letter: 0.5})),
            (place(0.112, 0.58, 0), 0.087, 0.091, "Skin", leg)], 7, span=(0.2, 0.4))
    both(limbs)
    return part.mesh


def socks():
    part = Part("Socks")

    def sock(letter, place):
        shin = on("shin_" + letter)
        part.tube([
            (place(0.11, 0.06, -0.01), 0.052, 0.057, "Socks", on("foot_" + letter)),
            (place(0.11, 0.13, -0.004), 0.06, 0.063, "Socks", shin),
            (place(0.11, 0.27, -0.008), 0.085, 0.091, "Socks", shin),
            (place(0.11, 0.36, 0), 0.084, 0.088, "Socks2", shin),
            (place(0.11, 0.405, 0), 0.085, 0.089, "Socks2", shin),
            (place(0.11, 0.405, 0), 0.0, 0.0, "Socks2", shin)], 8)
    both(sock)
    return part.mesh


def shoes():
    part = Part("Shoes")
    rings = ((-0.105, 0.0, 0.0), (-0.095, 0.045, 0.05), (-0.05, 0.068, 0.074), (0.04, 0.074, 0.073),
             (0.12, 0.083, 0.06), (0.18, 0.07, 0.046), (0.21, 0.037, 0.028), (0.215, 0.0, 0.0))  # from heel to toe

    def shoe(letter, place):
        part.tube([(place(0.115, 0.06, z), w, h, "Shoes", on("foot_" + letter)) for z, w, h in rings], 8, (0, 0, 1),
                  floor=0.004)
    both(shoe)
    return part.mesh


def save(folder):
    file = File()
    for name, tint in COLOURS.items():
        file.material(name, tint)
    figure = file.node("footballer")
    nodes = {}
    for name, (parent, place) in BONES.items():
        nodes[name] = file.node(name, nodes.get(parent, figure), sub(place, PLACE[parent]) if parent else place)
    bones = file.skin([nodes[name] for name in ORDER], [PLACE[name] for name in ORDER])
    for build in (head, hair, shirt, trousers, skin, socks, shoes):
        file.mesh(build.__name__, build(), figure, skin=bones)
    for name, clip in footballer_clips.clips(BONES).items():
        file.animation(name, footballer_clips.RATE, {nodes[b]: t for b, t in clip.rotations.items()},
            {nodes["hips"]: clip.hips})
    file.save(folder / "footballer.glb")
