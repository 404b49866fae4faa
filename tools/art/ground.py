"""What stands around the footballers: ball, goal, pitch and stand. One unit is about 90 centimetres."""
from math import cos, pi, sin
from random import Random

from drawing import football
from glb import File, Mesh, add, cross, sub, unit

BALL_RADIUS = 0.28769
WIDTH, LENGTH = 28, 42  # of the pitch between its lines
GOAL_LINE = 2.58  # from the goal's place to its mouth, which is on the line


def ball(folder):
    """Its middle is its place."""
    file, mesh = File(), Mesh()
    for name, patches, tint in zip(("Dark", "Light"), football(), ("#1B2440", "#FFFFFF")):
        file.material(name, tint)

        def corner(p):
            return mesh.corner(name, tuple(x * BALL_RADIUS for x in unit(p)), unit(p))

        for patch in patches:
            middle = unit(tuple(sum(p[i] for p in patch) for i in range(3)))
            if sum(a * b for a, b in zip(cross(sub(patch[0], middle), sub(patch[1], middle)), middle)) < 0:
                patch = patch[::-1]
            for a, b in zip(patch, patch[1:] + patch[:1]):
                half = add(a, b)
                m, p, h, q = corner(middle), corner(a), corner(half), corner(b)
                mesh.triangle(name, m, p, h)
                mesh.triangle(name, m, h, q)
    file.mesh("ball", mesh)
    file.save(folder / "ball.glb")


def rod(mesh, material, a, b, thickness, sides=6):
    way = unit(sub(b, a))
    side = unit(cross(way, (0, 0, 1) if abs(way[2]) < 0.9 else (0, 1, 0)))
    other = cross(way, side)
    ring = [
        tuple(thickness * (cos(2 * pi * i / sides) * x + sin(2 * pi * i / sides) * y)
              for x, y in zip(side, other))
        for i in range(sides)
    ]
    for i in range(sides):
        corners = [
            mesh.corner(material, add(end, r), unit(r)) for end in (a, b) for r in (ring[i], ring[(i + 1) % sides])
        ]
        mesh.triangle(material, corners[0], corners[1], corners[3])
        mesh.triangle(material, corners[0], corners[3], corners[2])


def goal(folder):
    """Opens towards +z; its place is on the ground behind the net."""
    file, posts, net = File(), Mesh(), Mesh()
    file.material("Posts", "#FFFFFF")
    file.material("Frame", "#A9B8D3")
    file.material("Net", "#FFFFFF", 0.55)
    half, height, mouth, top, back = 3.0, 2.35, GOAL_LINE, GOAL_LINE - 0.9, GOAL_LINE - 2.0
    for x in (-half, half):
        rod(posts, "Posts", (x, 0, mouth), (x, height + 0.07, mouth), 0.075, 8)
        rod(posts, "Frame", (x, height, mouth), (x, height, top), 0.03)
        rod(posts, "Frame", (x, height, top), (x, 0.03, back), 0.03)
        rod(posts, "Frame", (x, 0.03, back), (x, 0.03, mouth), 0.03)
    rod(posts, "Posts", (-half, height, mouth), (half, height, mouth), 0.075, 8)
    rod(posts, "Frame", (-half, height, top), (half, height, top), 0.03)
    rod(posts, "Frame", (-half, 0.03, back), (half, 0.03, back), 0.03)

    def thread(a, b, flat):
        """A strip as wide as a thread, lying in the plane whose upright is `flat`."""
        side = tuple(0.012 * x for x in unit(cross(sub(b, a), flat)))
        strip = (sub(a, side), add(a, side), add(b, side), sub(b, side))
        net.flat("Net", strip)
        net.flat("Net", strip[::-1])

    def depth(y):  # of the sloping back at this height
        return back + (top - back) * y / height

    slope = (0, top - back, -height)
    columns, rows = 20, 8
    for i in range(1, columns):
        x = -half + 2 * half * i / columns
        thread((x, 0, back), (x, height, top), slope)
        thread((x, height, top), (x, height, mouth), (0, 1, 0))
    for i in range(1, rows):
        y = height * i / rows
        thread((-half, y, depth(y)), (half, y, depth(y)), slope)
        for x in (-half, half):
            thread((x, y, depth(y)), (x, y, mouth), (1, 0, 0))
    for i in range(1, 3):
        z = top + (mouth - top) * i / 3
        thread((-half, height, z), (half, height, z), (0, 1, 0))
    for i in range(1, 7):
        z = back + (mouth - back) * i / 7
        for x in (-half, half):
            thread((x, 0, z), (x, min(height, height * (z - back) / (top - back)), z), (1, 0, 0))
    file.mesh("posts", posts)
    file.mesh("net", net)
    file.save(folder / "goal.glb")


def pitch(folder):
    """Its middle is its place, the goals are at both ends of z."""
    file, grass, lines = File(), Mesh(), Mesh()
    file.material("Grass", "#3F9B47")
    file.material("Grass2", "#479F4F")
    file.material("Verge", "#2F7A3B")
    file.material("Lines", "#F4FAF2")

    def floor(mesh, material, x0, z0, x1, z1, y=0.0):
        mesh.flat(material, ((x0, y, z1), (x1, y, z1), (x1, y, z0), (x0, y, z0)))

    half, end, stripes = WIDTH / 2, LENGTH / 2, 14
    edge, wide = 1.5, LENGTH / stripes
    for i in range(stripes):
        z = -end + wide * i
        floor(grass, "Grass2" if i % 2 else "Grass", -half - edge, z - (edge if i == 0 else 0), half + edge,
              z + wide + (edge if i == stripes - 1 else 0))
    floor(grass, "Verge", -25, -33, -half - edge, 33)
    floor(grass, "Verge", half + edge, -33, 25, 33)
    floor(grass, "Verge", -half - edge, -33, half + edge, -end - edge)
    floor(grass, "Verge", -half - edge, end + edge, half + edge, 33)

    thick, y = 0.07, 0.012

    def line(x0, z0, x1, z1):
        floor(lines, "Lines", min(x0, x1) - thick, min(z0, z1) - thick, max(x0, x1) + thick, max(z0, z1) + thick, y)

    def arc(x, z, r, start, stop):
        steps = max(3, round(abs(stop - start) * r / 22))
        angles = [(start + (stop - start) * i / steps) * pi / 180 for i in range(steps + 1)]
        points = [(cos(angle), sin(angle)) for angle in angles]
        for (c0, s0), (c1, s1) in zip(points, points[1:]):
            inner, outer = r - thick, r + thick
            lines.flat("Lines", ((x + inner * c0, y, z + inner * s0), (x + inner * c1, y, z + inner * s1),
                                 (x + outer * c1, y, z + outer * s1), (x + outer * c0, y, z + outer * s0)))

    def spot(x, z):
        lines.flat("Lines", [(x + 0.17 * sin(i * pi / 4), y, z + 0.17 * cos(i * pi / 4)) for i in range(8)])

    line(-half, -end, half, -end)
    line(-half, end, half, end)
    line(-half, -end, -half, end)
    line(half, -end, half, end)
    line(-half, 0, half, 0)
    arc(0, 0, 3.7, 0, 360)
    spot(0, 0)
    for way in (-1, 1):
        for wide, deep in ((3.25, 2.0), (7.5, 6.2)):
            line(-wide, way * end, -wide, way * (end - deep))
            line(wide, way * end, wide, way * (end - deep))
            line(-wide, way * (end - deep), wide, way * (end - deep))
        spot(0, way * (end - 4.4))
        arc(0, way * (end - 4.4), 3.0, *((217, 323) if way > 0 else (37, 143)))
        for x in (-half, half):
            start = {(-1, -1): 0, (1, -1): 90, (1, 1): 180, (-1, 1): 270}[(1 if x > 0 else -1, way)]
            arc(x, way * end, 0.8, start, start + 90)
    file.mesh("grass", grass)
    file.mesh("lines", lines)
    file.save(folder / "pitch.glb")


def stand(folder):
    """Faces +z; its place is on the ground before the middle of its first row. The crowd sits in three groups that
    move by themselves: clips "idle" and "cheer"."""
    file, house, lamps = File(), Mesh(), Mesh()
    file.material("Concrete", "#2A4170")
    file.material("Seats", "#20365F")
    file.material("Wall", "#17294A")
    file.material("Roof", "#3A5488")
    file.material("Boards", "#D6DAE4")
    file.material("Crowd", "#CDD1DB")
    file.material("Lamps", "#FFF6DC", shines=True)
    half, rows, deep, rise, low = 22, 9, 0.95, 0.55, 1.1
    back, top = -rows * deep, low + rows * rise
    for r in range(rows):
        y, z = low + r * rise, -r * deep
        house.flat("Seats", ((-half, y - rise, z), (half, y - rise, z), (half, y, z), (-half, y, z)))
        house.flat("Concrete", ((-half, y, z), (half, y, z), (half, y, z - deep), (-half, y, z - deep)))
    house.block("Wall", (-half - 0.4, 0, back - 0.5), (half + 0.4, top + 3.4, back))
    for x in (-half - 0.4, half):
        house.flat("Wall", ((x, 0, 0), (x, 0, back), (x, top, back), (x, low, 0)))
        house.flat("Wall", ((x + 0.4, 0, back), (x + 0.4, 0, 0), (x + 0.4, low, 0), (x + 0.4, top, back)))
        house.flat("Wall", ((x, low, 0), (x, top, back), (x + 0.4, top, back), (x + 0.4, low, 0)))
        house.flat("Wall", ((x, 0, 0), (x, low, 0), (x + 0.4, low, 0), (x + 0.4, 0, 0))[::-1])
    house.block("Roof", (-half - 0.8, top + 3.4, back - 0.9), (half + 0.8, top + 3.75, -1.2))
    boards = ("#2F7DE1", "#20365F", "#FFC93C", "#20365F")
    for i in range(11):
        x = -half + 4 * i
        house.block("Boards", (x + 0.05, 0.05, 0.5), (x + 3.95, 0.95, 0.62), boards[i % 4])
    for x in (-half + 3, half - 3):
        house.block("Roof", (x - 0.2, top + 3.7, back), (x + 0.2, top + 9, back + 0.4))
        house.block("Wall", (x - 2.3, top + 8, back + 0.4), (x + 2.3, top + 10.6, back + 0.7))
        for i in range(8):
            lx, ly = x - 1.65 + 1.1 * (i % 4), top + 8.7 + 1.2 * (i // 4)
            lamps.flat("Lamps",
                       [(lx + 0.42 * sin(-a * pi / 4), ly + 0.42 * cos(a * pi / 4), back + 0.72) for a in range(8)])
    file.mesh("house", house)
    file.mesh("lamps", lamps)

    chance, groups = Random(7), [Mesh() for _ in range(3)]
    shirts = ("#D9534F", "#3F78C4", "#E0B23C", "#DDE4EE", "#8C9DBD", "#4C5F85", "#5C6B88", "#A9504E")
    skins = ("#F0B48A", "#D08F63", "#8C5A3C", "#F3C7A2")
    for r in range(rows):
        for i in range(58):
            if chance.random() < 0.1:
                continue
            x = -half + 0.4 + i * 0.74 + chance.uniform(-0.1, 0.1)
            y, z = low + r * rise + chance.uniform(0, 0.08), -r * deep - 0.4
            mesh, shirt, skin = chance.choice(groups), chance.choice(shirts), chance.choice(skins)
            mesh.flat("Crowd",
                      ((x - 0.27, y, z), (x + 0.27, y, z), (x + 0.2, y + 0.55, z - 0.1), (x - 0.2, y + 0.55, z - 0.1)),
                      shirt)
            mesh.flat("Crowd", [(x + 0.17 * sin(-a * pi / 3), y + 0.7 + 0.19 * cos(a * pi / 3), z - 0.08)
                                for a in range(6)], skin)
    nodes = [file.mesh(f"crowd_{i + 1}", mesh) for i, mesh in enumerate(groups)]
    for name, frames, jump, turns in (("idle", 75, 0.05, 1), ("cheer", 48, 0.42, 3)):
        tracks = {
            node: [(0, round(jump * abs(sin(pi * (turns * f / frames + g / 3))), 4), 0) for f in range(frames + 1)]
            for g, node in enumerate(nodes)
        }
        file.animation(name, 25, {}, tracks)
    file.save(folder / "stand.glb")
