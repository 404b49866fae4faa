"""Writes binary glTF 2.0 files: coloured meshes, a skeleton, clips. Numbers are stored as small as they allow."""
import json
from array import array
from math import acos, cos, pi, sin, sqrt

FLOAT, SHORT, UNSIGNED_SHORT, BYTE, UNSIGNED_BYTE = 5126, 5122, 5123, 5120, 5121
CODES = {FLOAT: "f", SHORT: "h", UNSIGNED_SHORT: "H", BYTE: "b", UNSIGNED_BYTE: "B"}
WIDTHS = {1: "SCALAR", 2: "VEC2", 3: "VEC3", 4: "VEC4", 16: "MAT4"}


# Vectors are tuples of three, rotations are quaternions (x, y, z, w).
def add(a, b):
    return tuple(x + y for x, y in zip(a, b))


def sub(a, b):
    return tuple(x - y for x, y in zip(a, b))


def cross(a, b):
    return (a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])


def unit(a):
    length = sqrt(sum(x * x for x in a)) or 1
    return tuple(x / length for x in a)


def product(a, b):
    ax, ay, az, aw = a
    bx, by, bz, bw = b
    return (aw * bx + ax * bw + ay * bz - az * by, aw * by - ax * bz + ay * bw + az * bx,
            aw * bz + ax * by - ay * bx + az * bw, aw * bw - ax * bx - ay * by - az * bz)


def inverse(q):
    return (-q[0], -q[1], -q[2], q[3])


def rotate(q, v):
    return product(product(q, (*v, 0)), inverse(q))[:3]


def turn(x=0, y=0, z=0):
    """Degrees about z first, then x, then y."""
    x, y, z = (a * pi / 360 for a in (x, y, z))
    return product(product((0, sin(y), 0, cos(y)), (sin(x), 0, 0, cos(x))), (0, 0, sin(z), cos(z)))


def between(a, b, share):
    dot = sum(x * y for x, y in zip(a, b))
    if dot < 0:
        b, dot = tuple(-x for x in b), -dot
    if dot > 0.9995:
        return unit(tuple(x + (y - x) * share for x, y in zip(a, b)))
    angle = acos(dot)
    return tuple((x * sin((1 - share) * angle) + y * sin(share * angle)) / sin(angle) for x, y in zip(a, b))


def colour(text):
    """What a file stores for "#3F9B47": light as it adds up, not as the screen shows it."""
    def light(c):
        return round(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4, 4)
    return tuple(light(int(text[i:i + 2], 16) / 255) for i in (1, 3, 5))


class Mesh:
    """Triangles by material. Corners may carry a texture place, a colour and the bones they follow."""

    def __init__(self):
        self.parts = {}  # material to [corners, triangles]

    def corner(self, material, position, normal, texture=None, tint=None, bones=None):
        corners, _ = self.parts.setdefault(material, ([], []))
        corners.append((position, normal, texture, tint, bones))
        return len(corners) - 1

    def triangle(self, material, a, b, c):
        self.parts[material][1].append((a, b, c))

    def flat(self, material, points, tint=None):
        """A flat shape of its own, its corners against the clock as seen from outside."""
        normal = unit(cross(sub(points[1], points[0]), sub(points[2], points[0])))
        first = [self.corner(material, p, normal, None, tint) for p in points][0]
        for i in range(1, len(points) - 1):
            self.triangle(material, first, first + i, first + i + 1)

    def block(self, material, low, high, tint=None):
        (x0, y0, z0), (x1, y1, z1) = low, high
        for points in (((x0, y0, z1), (x1, y0, z1), (x1, y1, z1), (x0, y1, z1)),
                       ((x1, y0, z0), (x0, y0, z0), (x0, y1, z0), (x1, y1, z0)),
                       ((x0, y1, z1), (x1, y1, z1), (x1, y1, z0), (x0, y1, z0)),
                       ((x0, y0, z0), (x1, y0, z0), (x1, y0, z1), (x0, y0, z1)),
                       ((x1, y0, z1), (x1, y0, z0), (x1, y1, z0), (x1, y1, z1)),
                       ((x0, y0, z0), (x0, y0, z1), (x0, y1, z1), (x0, y1, z0))):
            self.flat(material, points, tint)


class File:
    def __init__(self):
        self.binary = bytearray()
        self.json = {"asset": {"version": "2.0", "generator": "Touchline"}, "scene": 0, "scenes": [{"nodes": []}],
                     "nodes": [], "buffers": [], "bufferViews": [], "accessors": [], "materials": [], "meshes": []}
        self.materials = {}

    def numbers(self, rows, kind, share=False, limits=False, target=None):
        """Stores rows of numbers; those of a share are between -1 and 1."""
        width = len(rows[0])
        flat = [x for row in rows for x in row]
        if share:
            most = {BYTE: 127, UNSIGNED_BYTE: 255, SHORT: 32767, UNSIGNED_SHORT: 65535}[kind]
            flat = [round(x * most) for x in flat]
        values = array(CODES[kind], flat)
        size = values.itemsize * width
        row = size + (-size % 4 if target == 34962 else 0)  # rows of corners start at fours
        while len(self.binary) % 4:
            self.binary.append(0)
        view = {"buffer": 0, "byteOffset": len(self.binary), "byteLength": row * len(rows)}
        data = values.tobytes()
        for i in range(len(rows)):
            self.binary += data[i * size:(i + 1) * size] + bytes(row - size)
        if target:
            view["target"] = target
        if target == 34962:
            view["byteStride"] = row
        self.json["bufferViews"].append(view)
        accessor = {"bufferView": len(self.json["bufferViews"]) - 1, "componentType": kind, "count": len(rows),
                    "type": WIDTHS[width]}
        if share:
            accessor["normalized"] = True
        if limits:
            columns = [list(values[i::width]) for i in range(width)]
            accessor["min"], accessor["max"] = [min(c) for c in columns], [max(c) for c in columns]
        self.json["accessors"].append(accessor)
        return len(self.json["accessors"]) - 1

    def material(self, name, tint="#FFFFFF", alpha=1, shines=False):
        surface = {"baseColorFactor": [*colour(tint), alpha], "metallicFactor": 0, "roughnessFactor": 0.9}
        entry = {"name": name, "pbrMetallicRoughness": surface}
        if alpha < 1:
            entry["alphaMode"] = "BLEND"
        if shines:
            entry["extensions"] = {"KHR_materials_unlit": {}}
            self.json["extensionsUsed"] = ["KHR_materials_unlit"]
        self.materials[name] = len(self.json["materials"])
        self.json["materials"].append(entry)

    def node(self, name, parent=None, position=None, **more):
        entry = {"name": name, **more}
        if position and any(position):
            entry["translation"] = [round(x, 5) for x in position]
        self.json["nodes"].append(entry)
        index = len(self.json["nodes"]) - 1
        siblings = self.json["scenes"][0]["nodes"] if parent is None else \
            self.json["nodes"][parent].setdefault("children", [])
        siblings.append(index)
        return index

    def mesh(self, name, mesh, parent=None, position=None, skin=None):
        """A node that shows the mesh."""
        primitives = []
        for material, (corners, triangles) in mesh.parts.items():
            positions, normals, textures, tints, bones = zip(*corners)
            attributes = {"POSITION": self.numbers(positions, FLOAT, limits=True, target=34962),
                          "NORMAL": self.numbers(normals, BYTE, share=True, target=34962)}
            if textures[0]:
                attributes["TEXCOORD_0"] = self.numbers(textures, UNSIGNED_SHORT, share=True, target=34962)
            if tints[0]:
                rows = [colour(t) for t in tints]
                attributes["COLOR_0"] = self.numbers(rows, UNSIGNED_SHORT, share=True, target=34962)
            if bones[0]:
                rows = [(list(b.items()) + [(0, 0)] * 4)[:4] for b in bones]
                joints, weights = [[b for b, _ in r] for r in rows], [[w for _, w in r] for r in rows]
                attributes["JOINTS_0"] = self.numbers(joints, UNSIGNED_BYTE, target=34962)
                attributes["WEIGHTS_0"] = self.numbers(weights, UNSIGNED_BYTE, share=True, target=34962)
            indices = self.numbers([(i,) for t in triangles for i in t], UNSIGNED_SHORT, target=34963)
            primitives.append({"attributes": attributes, "indices": indices, "material": self.materials[material]})
        self.json["meshes"].append({"name": name, "primitives": primitives})
        more = {"mesh": len(self.json["meshes"]) - 1}
        if skin is not None:
            more["skin"] = skin
        return self.node(name, parent, position, **more)

    def skin(self, bones, places):
        """Bones are nodes; at rest none is turned, so that their places say all."""
        rows = [(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1) for x, y, z in places]
        self.json.setdefault("skins", []).append({"joints": bones, "inverseBindMatrices": self.numbers(rows, FLOAT)})
        return len(self.json["skins"]) - 1

    def animation(self, name, rate, rotations, positions):
        """Rotations and positions: node to one value a frame. Frames that follow from their neighbours go."""
        animation = {"name": name, "samplers": [], "channels": []}
        clocks = {}
        last = len(next(iter((rotations or positions).values()))) - 1
        for path, tracks in (("rotation", rotations), ("translation", positions)):
            for node, values in tracks.items():
                keys = needed(values, path == "rotation")
                if len(keys) == 2 and values[0] == values[-1]:
                    keys = [0]
                if last not in keys and not animation["samplers"]:
                    keys = [0, last]  # the first one says how long the clip is
                clock = tuple(keys)
                if clock not in clocks:
                    clocks[clock] = self.numbers([(k / rate,) for k in keys], FLOAT, limits=True)
                rows = [values[k] for k in keys]
                output = self.numbers(rows, SHORT, share=True) if path == "rotation" else self.numbers(rows, FLOAT)
                animation["samplers"].append({"input": clocks[clock], "output": output})
                animation["channels"].append({"sampler": len(animation["samplers"]) - 1,
                                              "target": {"node": node, "path": path}})
        self.json.setdefault("animations", []).append(animation)

    def save(self, file):
        while len(self.binary) % 4:
            self.binary.append(0)
        self.json["buffers"] = [{"byteLength": len(self.binary)}]
        text = json.dumps({k: v for k, v in self.json.items() if v != []}, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        size = 12 + 8 + len(text) + 8 + len(self.binary)
        with open(file, "wb") as out:
            out.write(array("I", [0x46546C67, 2, size, len(text), 0x4E4F534A]).tobytes() + text)
            out.write(array("I", [len(self.binary), 0x004E4942]).tobytes() + self.binary)
        lists = [part["indices"] for mesh in self.json["meshes"] for part in mesh["primitives"]]
        triangles = sum(self.json["accessors"][indices]["count"] // 3 for indices in lists)
        print(f"{file.name}: {size / 1024:.0f} KB, {triangles} triangles")


def needed(values, is_rotation):
    """The frames from which the others follow closely enough by going straight from one to the next."""
    def error(a, b, i):
        share = (i - a) / (b - a)
        if is_rotation:
            guess = between(values[a], values[b], share)
            return 1 - abs(sum(x * y for x, y in zip(guess, values[i])))
        return max(abs(x + (y - x) * share - v) for x, y, v in zip(values[a], values[b], values[i]))

    def split(a, b):
        if b - a < 2:
            return []
        worst = max(range(a + 1, b), key=lambda i: error(a, b, i))
        if error(a, b, worst) < (2e-5 if is_rotation else 2e-3):
            return []
        return split(a, worst) + [worst] + split(worst, b)
    return [0] + split(0, len(values) - 1) + [len(values) - 1]
