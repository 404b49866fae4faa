"""What lies around the footballers: ball, goal and pitch. One unit is about 90 centimetres."""
from math import cos, pi, sin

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
    file.material("Verge")
    file.material("Lines", "#F4FAF2")

    def floor(mesh, material, x0, z0, x1, z1, y=0.0):
        mesh.flat(material, ((x0, y, z1), (x1, y, z1), (x1, y, z0), (x0, y, z0)))

    half, end, stripes = WIDTH / 2, LENGTH / 2, 14
    edge, wide = 1.5, LENGTH / stripes
    for i in range(stripes):
        z = -end + wide * i
        floor(grass, "Grass2" if i % 2 else "Grass", -half - edge, z - (edge if i == 0 else 0), half + edge,
              z + wide + (edge if i == stripes - 1 else 0))

    def frame(x, z, tint):
        return [grass.corner("Verge", place, (0, 1, 0), None, tint)
                for place in ((-x, 0, z), (x, 0, z), (x, 0, -z), (-x, 0, -z))]
    inner, outer = frame(half + edge, end + edge, "#2F7A3B"), frame(25, 33, "#1E5A30")  # darker towards the stands
    for a, b, c, d in zip(outer, outer[1:] + outer[:1], inner[1:] + inner[:1], inner):
        grass.triangle("Verge", a, b, c)
        grass.triangle("Verge", a, c, d)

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
