"""The palette and the shapes that the icons share. Everything is drawn on a 64 by 64 grid."""
from math import cos, pi, sin, sqrt

WHITE, QUIET, NIGHT = "#FFFFFF", "#A9B8D3", "#1B2440"
YELLOW, AMBER = "#FFC93C", "#E39A1C"
BLUE, DEEP_BLUE = "#4C98F5", "#2F7DE1"
GREEN, DEEP_GREEN = "#3DBE6B", "#2A9450"
RED, DEEP_RED = "#F0524F", "#C23638"
PURPLE, DEEP_PURPLE = "#B06CF5", "#8444CE"
BRONZE, DEEP_BRONZE = "#C98850", "#9E6233"
SILVER, DEEP_SILVER = "#BFC9D6", "#8D9BB0"
GOLD, DEEP_GOLD = "#F2C14B", "#CB9128"
SKIN, DEEP_SKIN = "#F0B48A", "#D08F63"

RIGHT = "M32 0H64V64H32Z"


def number(value):
    return f"{value:.2f}".rstrip("0").rstrip(".")


def path(d, fill, more=""):
    return f'<path d="{d}" fill="{fill}"{more}/>'


def circle(x, y, r, fill):
    return f'<circle cx="{number(x)}" cy="{number(y)}" r="{number(r)}" fill="{fill}"/>'


def box(x, y, w, h, r, fill):
    return (f'<rect x="{number(x)}" y="{number(y)}" width="{number(w)}" height="{number(h)}"'
            f' rx="{number(r)}" fill="{fill}"/>')


def line(d, width, colour):
    return (f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{number(width)}"'
            f' stroke-linecap="round" stroke-linejoin="round"/>')


def polygon(points, fill):
    return path("M" + "L".join(f"{number(x)} {number(y)}" for x, y in points) + "Z", fill)


def soft(d, fill, width=3):
    """A shape with rounded corners: its outline is as thick as the corners are round."""
    return (f'<path d="{d}" fill="{fill}" stroke="{fill}" stroke-width="{number(width)}"'
            ' stroke-linejoin="round"/>')


def at(shape, x=0, y=0, scale=1, turn=0):
    moved = f"translate({number(x)} {number(y)})"
    if turn:
        moved += f" rotate({number(turn)})"
    if scale != 1:
        moved += f" scale({number(scale)})"
    return f'<g transform="{moved}">{shape}</g>'


def two(shape, light, dark, cut=RIGHT):
    """A shape, given as a function of its colour, with the part inside `cut` in the darker tone."""
    name = "c" + format(abs(sum((i + 1) * ord(c) for i, c in enumerate(cut + shape(dark)))) % 99991, "x")
    return (f'{shape(light)}<clipPath id="{name}"><path d="{cut}"/></clipPath>'
            f'<g clip-path="url(#{name})">{shape(dark)}</g>')


def badge(shape, colour, sign, x=48, y=48, r=13):
    """A shape with a round sign over its corner and a gap around that."""
    return (f'<mask id="gap"><path d="M-9 -9H73V73H-9Z" fill="#fff"/>{circle(x, y, r + 3, "#000")}</mask>'
            f'<g mask="url(#gap)">{shape}</g>{circle(x, y, r, colour)}{at(sign, x, y, r / 13)}')


def star_points(x, y, outer, inner, count=5, turn=-90):
    points = []
    for i in range(count * 2):
        angle = (turn + i * 180 / count) * pi / 180
        r = inner if i % 2 else outer
        points.append((x + r * cos(angle), y + r * sin(angle)))
    return points


def star(x, y, r, light, dark=None, inner=0.5):
    d = "M" + "L".join(f"{number(a)} {number(b)}" for a, b in star_points(x, y, r, r * inner)) + "Z"
    if not dark:
        return soft(d, light, r / 7)
    return two(lambda colour: soft(d, colour, r / 7), light, dark, f"M{number(x)} 0H64V64H{number(x)}Z")


def gear(x, y, r, fill, teeth=8):
    """A gear with its hole cut out."""
    points = []
    for i in range(teeth):
        for offset, radius in ((-0.29, 0.76), (-0.19, 1), (0.19, 1), (0.29, 0.76)):
            angle = (i + offset) * 2 * pi / teeth - pi / 2
            points.append((x + r * radius * cos(angle), y + r * radius * sin(angle)))
    d = "M" + "L".join(f"{number(a)} {number(b)}" for a, b in points) + "Z"
    h = number(r * 0.36)
    hole = f"M{number(x)} {number(y - r * 0.36)}a{h} {h} 0 1 0 .01 0Z"
    return path(d + hole, fill, f' fill-rule="evenodd" stroke="{fill}" stroke-width="1.5" stroke-linejoin="round"')


def football():
    """The corners of a football's seams on the unit sphere: its 12 dark patches and its 20 light ones."""
    g = (1 + sqrt(5)) / 2
    corners = [(a, b * g, 0) for a in (-1, 1) for b in (-1, 1)]
    corners = [p[i:] + p[:i] for i in range(3) for p in corners]

    def near(a, b):
        return 0 < sum((x - y) ** 2 for x, y in zip(a, b)) < 4.1

    def seam(a, b):  # a third of the way to the neighbour
        point = tuple(x * 2 + y for x, y in zip(a, b))
        length = sqrt(sum(x * x for x in point))
        return tuple(x / length for x in point)
    dark = []
    for v in corners:
        around = [w for w in corners if near(v, w)]
        ring = [around[0]]
        while len(ring) < 5:
            ring.append(next(w for w in around if w not in ring and near(w, ring[-1])))
        dark.append([seam(v, w) for w in ring])
    light = [[seam(a, b), seam(b, a), seam(b, c), seam(c, b), seam(c, a), seam(a, c)]
             for i, a in enumerate(corners) for j, b in enumerate(corners[:i]) for c in corners[:j]
             if near(a, b) and near(b, c) and near(c, a)]
    return dark, light


def ball(x, y, r, light=WHITE, dark=NIGHT, shade=QUIET):
    """A football seen from the front, one patch turned towards the viewer."""
    turn = 0.5535743  # brings a patch to the front
    shapes = ""
    for corners in football()[0]:
        points = []
        for a, b, c in corners:
            b, c = b * cos(turn) - c * sin(turn), b * sin(turn) + c * cos(turn)
            length = sqrt(a * a + b * b + c * c)
            a, b, c = a / length, b / length, c / length
            if c < 0:  # behind the rim: pull it onto the rim
                flat = sqrt(a * a + b * b)
                a, b = a / flat, b / flat
            points.append((x + a * r, y - b * r, c))
        if max(p[2] for p in points) > 0.05:
            shapes += polygon([p[:2] for p in points], dark)
    rim = f"M{number(x + r * 0.35)} {number(y - r)}A{number(r)} {number(r)} 0 0 1 {number(x - r * 0.5)} " \
          f"{number(y + r * 0.87)}A{number(r * 1.06)} {number(r * 1.06)} 0 0 0 {number(x + r * 0.35)} {number(y - r)}Z"
    return circle(x, y, r, light) + path(rim, shade) + shapes


def person(x, y, scale, light, dark):
    """Head and shoulders, 34 wide and 40 high, about their middle."""
    body = "M-17 20V15C-17 5 -10 1 0 1S17 5 17 15V20Z"
    cut = "M0 -30H30V30H0Z"
    return at(two(lambda c: circle(0, -11, 9.5, c) + soft(body, c, 2), light, dark, cut), x, y, scale)


def arrow(x, y, scale, turn, fill):
    """A thick arrow to the right, 40 long, about its middle."""
    return at(soft("M-18 -5H2V-15L19 0L2 15V5H-18Z", fill, 3), x, y, scale, turn)


CHECK = line("M-5.5 .5L-1.5 4.5L6 -4", 3.6, WHITE)
CROSS = line("M-4.5 -4.5L4.5 4.5M4.5 -4.5L-4.5 4.5", 3.6, WHITE)
PLUS = line("M0 -6V6M-6 0H6", 3.6, WHITE)
MINUS = line("M-6 0H6", 3.6, WHITE)
UP = line("M0 6V-5M-5 -1L0 -6L5 -1", 3.6, WHITE)
