"""What each icon shows, by its name."""
from drawing import *

SHIRT = "M23 8L8 15L12 30L18 28V55H46V28L52 30L56 15L41 8C38 14 26 14 23 8Z"
SHIELD = "M32 5L55 12V31C55 45 45 54 32 59C19 54 9 45 9 31V12Z"
BOLT = "M37 5L13 36H29L25 59L51 26H35Z"
HEART = "M32 55C14 42 7 33 7 22C7 8 26 6 32 19C38 6 57 8 57 22C57 33 50 42 32 55Z"
GEM = "M17 10H47L59 26L32 57L5 26Z"
BOOT = "M8 21C8 15 13 15 16 18C19 21 23 20 26 16C29 12 33 13 35 17C39 25 45 28 52 30C58 32 60 37 60 43H8Z"
STUDS = "M11 46H20L18 53H13ZM25 46H34L32 53H27ZM44 46H53L51 53H46Z"
GLOVE = ("M17 57V40L8 30C5 26 10 21 14 24L19 29V13C19 7 27 7 27 13V11C27 5 35 5 35 11V13C35 7 43 7 43 13V18"
         "C43 13 51 13 51 19V39C51 44 48 47 47 50V57Z")
HAND = ("M25 58C20 50 14 44 9 37C7 32 13 29 17 32L22 37V12C22 5 31 5 31 12V27C32 22 39 22 40 28C41 24 48 24 48 30"
        "C50 27 56 28 56 34V44C56 50 53 54 52 58Z")


def coin(light, dark, sign, r=27):
    return (two(lambda c: circle(32, 32, r, c), light, dark)
            + f'<circle cx="32" cy="32" r="{r - 5}" fill="none" stroke="{WHITE}" stroke-opacity=".45" stroke-width="2.5"/>'
            + sign)


def shield(light, dark, sign=""):
    return two(lambda c: soft(SHIELD, c), light, dark) + sign


def shirt(light, dark, sign=""):
    return two(lambda c: soft(SHIRT, c), light, dark) + sign


def gem(light, dark):
    return (soft(GEM, light) + path("M32 57L59 26H43Z", dark) + path("M17 10L21 26H5ZM47 10L43 26H59Z", dark)
            + path("M21 26H43L32 57Z", WHITE, ' opacity=".35"'))


def heart(left, right, x=32, y=32, scale=1):
    return at(two(lambda c: soft(HEART, c, 2), left, right), x - 32 * scale, y - 32 * scale, scale)


def hearts(left, right):
    """Two hearts side by side; the one in front has a gap around it."""
    front = at(soft(HEART, "#000", 12), 23, 21, 0.62)
    return (f'<mask id="gap"><path d="M0 0H64V64H0Z" fill="#fff"/>{front}</mask>'
            f'<g mask="url(#gap)">{at(two(lambda c: soft(HEART, c, 2), *left), 1, 4, 0.66)}</g>'
            + at(two(lambda c: soft(HEART, c, 2), *right), 23, 21, 0.62))


def pack(light, dark, sign):
    """A foil pack of cards with toothed ends."""
    teeth = "".join(f"l2.25 {3 if i % 2 else -3}" for i in range(16))
    back = "".join(f"l-2.25 {3 if i % 2 else -3}" for i in range(16))
    d = f"M14 8{teeth}V56{back}Z"
    return (two(lambda c: soft(d, c, 2), light, dark)
            + path("M13 15H51V18H13ZM13 46H51V49H13Z", WHITE, ' opacity=".35"') + sign)


def card(light, dark, sign):
    return two(lambda c: box(12, 5, 40, 54, 6, c), light, dark) + sign


def cup(light, dark):
    handles = line("M18 15H9C9 28 14 33 22 34M46 15H55C55 28 50 33 42 34", 5, dark)
    bowl = "M17 8H47V22C47 34 41 41 32 41S17 34 17 22Z"
    return (handles + two(lambda c: soft(bowl, c) + path("M28 40H36V50H28Z", c) + box(19, 49, 26, 9, 3, c), light,
        dark))


def crate(light, dark):
    return (soft("M8 24L32 14L56 24L32 34Z", light) + soft("M8 26L31 36V58L8 48Z", light)
            + soft("M56 26L33 36V58L56 48Z", dark) + path("M20 18.5L44 29V37L39 39V31L15 20.5Z", WHITE,
                ' opacity=".6"'))


def storefront(light, dark):
    awning = "".join(path(f"M{8 + i * 9.6:.1f} 9h9.6v17a4.8 4.8 0 0 1 -9.6 0Z",
        WHITE if i % 2 else light) for i in range(5))
    return (path("M11 28H53V57H11Z", dark) + awning + path("M17 36H31V49H17Z", WHITE)
        + path("M36 36H47V57H36Z", NIGHT))


def sheet(light, dark, lines):
    """A sheet of paper with a folded corner."""
    return soft("M13 6H39L51 18V58H13Z", light) + soft("M39 6V18H51Z", dark) + line(lines, 3.6, dark)


def clipboard(marks):
    return (box(10, 9, 44, 50, 6, AMBER) + box(15, 15, 34, 39, 3, WHITE) + box(22, 4, 20, 11, 4, QUIET) + marks)


def scoreboard_row(y, colour, width):
    return (circle(15, y, 5, colour) + box(24, y - 4, width, 8, 4, WHITE)
        + box(24 + width - 10, y - 4, 10, 8, 4, QUIET))


def cone(x=32, y=32, scale=1):
    return at(soft("M-4 -24H4L17 17H-17Z", YELLOW, 4) + path("M0 -26H5L19 19H0Z", AMBER)
              + path("M-8.2 -11H8.2L11 -2H-11ZM-14 7H14L16 14H-16Z", WHITE) + box(-25, 17, 50, 8, 4, AMBER), x, y,
                  scale)


def speaker(extra):
    return soft("M8 24H18L32 11V53L18 40H8Z", WHITE) + path("M8 24H18V40H8Z", QUIET) + extra


def notes():
    return (line("M24 47V15L50 9V41", 5.5, WHITE) + path("M22 13L52 6V18L22 25Z", WHITE)
            + at('<ellipse rx="9" ry="7" fill="%s"/>' % QUIET, 17, 48, 1, -15)
            + at('<ellipse rx="9" ry="7" fill="%s"/>' % QUIET, 43, 42, 1, -15))


def clock(light=WHITE, dark=QUIET):
    return two(lambda c: circle(32, 32, 27, c), light, dark) + line("M32 16V32L42 39", 5, NIGHT)


def whistle(light=YELLOW, dark=AMBER):
    return (two(lambda c: soft("M29 21H59V31H46C46 59 8 59 8 38C8 27 17 21 29 21Z", c), light, dark,
        "M0 38H64V64H0Z")
            + circle(27, 39, 7.5, NIGHT) + line("M20 12L17 6M30 12V5M40 12L43 6", 4, WHITE))


def boot(light=WHITE, dark=QUIET):
    return (soft(BOOT, light) + path("M8 38H59V44H8Z", dark) + path(STUDS, dark)
            + line("M35 22L29 26M40 27L35 31", 3, NIGHT))


def glove(light=GREEN, dark=DEEP_GREEN):
    return (soft(GLOVE, light) + line("M27 14V28M35 13V28M43 19V29", 2.6, dark)
            + path("M15.5 47H48.5V58.5H15.5Z", WHITE) + path("M15.5 51H48.5V54.5H15.5Z", dark))


def battery(level, colour, sign=""):
    return (path("M13 11H25V6H39V11H51V59H13Z", WHITE,
        f' stroke="{WHITE}" stroke-width="3" stroke-linejoin="round"')
            + box(17, 16, 30, 39, 2, NIGHT) + box(20, 52 - level, 24, level, 2, colour) + sign)


SMILE = ("".join(f'<ellipse cx="{x}" cy="30.4" rx="2.4" ry="3" fill="{NIGHT}"/>' + circle(x - 0.7, 29.3, 0.9, WHITE)
                 for x in (26, 38)) + line("M27 38C30 41 34 41 37 38", 2.4, NIGHT))
GLASSES = ("".join(f'<circle cx="{x}" cy="30" r="5" fill="{WHITE}" fill-opacity=".25" stroke="{NIGHT}" stroke-width="1.8"/>'
                   for x in (26, 38)) + line("M31 29.5H33", 1.8, NIGHT))
HAIRCUTS = {  # what lies behind the head, and what before it
    "short": ("", "M18 26C14 6 32 4 36 6C48 6 49 16 46 26C44 19 41 17 36 17C28 18 22 16 18 26Z"),
    "crop": ("", "M19 25C16 7 48 7 45 25C44 18 41 16 32 16S20 18 19 25Z"),
    "quiff": ("", "M19 26C15 18 18 14 20 13C18 3 32 1 42 4C50 7 48 13 45 15C47 18 47 22 45 26C44 20 42 18 38 18C30 18 24 15 22 17"
              "C20 19 20 22 19 26Z"),
    "long": ("M16 28C12 4 52 4 48 28V47C43 51 21 51 16 47Z", "M18 28C15 6 49 6 46 28C44 20 38 17 33 11C30 17 22 19 18 28Z"),
    "bun": ("M26.5 7.5A5.5 5 0 0 1 37.5 7.5A5.5 5 0 0 1 26.5 7.5Z", "M18.5 26C16 8 48 8 45.5 26C43 18 37 15.5 32 15.5S21 18 18.5 26Z"),
    "bald": ("", "M19.5 33C15 27 17 19 20 17C20 22 20.5 28 19.5 33ZM44.5 33C49 27 47 19 44 17C44 22 43.5 28 44.5 33Z"),
}
BEARD = "M20 29C22 35 26 35 32 34C38 35 42 35 44 29C46 52 18 52 20 29Z"


def face(hair, shade, cap=None, extra="", mood=SMILE, cut="short", skin=(SKIN, DEEP_SKIN), beard=None):
    """Somebody who talks to the player: head, hair or cap, shoulders."""
    behind, before = HAIRCUTS[cut]
    ears = circle(19.5, 31, 3.2, skin[0]) + circle(44.5, 31, 3.2, skin[1])
    head = ears + two(lambda c: soft("M20 24C20 8 44 8 44 24V30C44 50 20 50 20 30Z", c, 2), *skin)
    if beard:
        head += soft(BEARD, beard, 1) + f'<ellipse cx="32" cy="39" rx="6" ry="3.4" fill="{skin[0]}"/>'
    top = (soft("M18 21C17 3 47 3 46 21Z", cap[0], 2) + path("M32 7C42 7 47 13 46.5 22H32Z", cap[1])
           + soft("M19 21H53C53 25 49 26 45 26H19Z", cap[1], 2)) if cap else soft(before, hair, 2)
    return ((soft(behind, hair, 2) if behind else "") + two(lambda c: soft("M7 60C7 47 18 43 32 43S57 47 57 60Z", c, 2), *shade)
            + head + top + extra + mood)


def pitch(marks):
    lines = f'<g fill="none" stroke="{WHITE}" stroke-width="2.6">'
    return (two(lambda c: box(10, 4, 44, 56, 5, c), "#47A556", "#3B8F45", "M0 18H64V32H0ZM0 46H64V60H0Z") + lines
            + '<path d="M13 32H51M22 5V14H42V5M22 59V50H42V59"/><circle cx="32" cy="32" r="7"/></g>' + marks)


def position(y):
    return pitch(circle(32, y, 11, NIGHT) + circle(32, y, 8.5, YELLOW))


def motion(rows):
    return line(rows, 4.5, QUIET)


def question(colour=WHITE):
    return line("M23 25C23 12 41 12 41 24C41 32 32 31 32 39", 6, colour) + circle(32, 49, 3.8, colour)


def sign_round(light, dark, sign):
    return two(lambda c: circle(32, 32, 27, c), light, dark) + sign


def warning(light=YELLOW, dark=AMBER):
    return (two(lambda c: soft("M32 9L58 54H6Z", c, 6), light, dark) + line("M32 25V38", 6.5, NIGHT)
        + circle(32, 48, 3.8, NIGHT))


def gift(light, dark):
    return (path("M10 30H54V58H10Z", light) + path("M32 30H54V58H32Z", dark) + box(6, 19, 52, 13, 3, light)
            + path("M32 19H55A3 3 0 0 1 58 22V29A3 3 0 0 1 55 32H32Z", dark) + path("M27 19H37V58H27Z", WHITE)
            + line("M32 17C20 17 15 5 23 5C29 5 32 12 32 17C32 12 35 5 41 5C49 5 44 17 32 17", 4.5, WHITE))


def chest(light, dark):
    return (path("M7 29C7 15 13 9 21 9H43C51 9 57 15 57 29Z", light)
        + path("M43 9C51 9 57 15 57 29H47C47 17 46 12 43 9Z", dark)
            + box(7, 32, 50, 25, 3, dark) + path("M7 32H47V57H10A3 3 0 0 1 7 54Z", light)
                + path("M5 28H59V34H5Z", WHITE)
            + box(25, 25, 14, 17, 3, YELLOW) + circle(32, 32, 2.8, NIGHT) + path("M30.8 32H33.2L34 38H30Z", NIGHT))


def sparkles(light, dark):
    big = "M0 -22C2 -6 6 -2 22 0C6 2 2 6 0 22C-2 6 -6 2 -22 0C-6 -2 -2 -6 0 -22Z"
    return (at(two(lambda c: path(big, c), light, dark, "M0 -30H30V30H0Z"), 26, 36, 1.1)
            + at(path(big, light), 49, 15, 0.55) + at(path(big, dark), 52, 50, 0.42))


def padlock(light=YELLOW, dark=AMBER):
    return (line("M20 30V20C20 4 44 4 44 20V30", 7, QUIET) + two(lambda c: box(11, 27, 42, 32, 6, c), light, dark)
            + circle(32, 40, 4.6, NIGHT) + path("M30 41H34L35.5 51H28.5Z", NIGHT))


def key(light=YELLOW, dark=AMBER):
    ring = "M20 5a15 15 0 1 0 .01 0ZM20 14a6 6 0 1 1 -.01 0Z"
    return at(path("M27 27L33 21L59 47V57H49V50H43V43H37Z", dark) + path(ring, light, ' fill-rule="evenodd"'), 1, 2)


def calendar(colour=RED):
    dots = "".join(box(16 + 12 * (i % 3), 31 + 11 * (i // 3), 8, 7, 2,
        QUIET if i != 4 else colour) for i in range(6))
    return (box(8, 10, 48, 49, 6, WHITE) + path("M8 25V16A6 6 0 0 1 14 10H50A6 6 0 0 1 56 16V25Z", colour)
            + line("M20 6V14M44 6V14", 5, QUIET) + dots)


def gamepad():
    body = "M20 15H44C54 15 58 24 61 42C63 54 51 55 43 43H21C13 55 1 54 3 42C6 24 10 15 20 15Z"
    return (path(body, WHITE) + line("M20 23V35M14 29H26", 5, QUIET)
            + box(37, 28, 8, 8, 4, RED) + box(45, 22, 8, 8, 4, GREEN))


def puzzle(light=WHITE, dark=QUIET):
    d = ("M8 20H21C16 6 38 6 33 20H46V33C60 28 60 50 46 45V58H33C38 44 16 44 21 58H8Z")
    return two(lambda c: soft(d, c), light, dark, "M27 0H64V64H27Z")


def paper_contract():
    return (sheet(WHITE, QUIET, "M21 21H31M21 29H43M21 37H43")
        + line("M20 49C24 43 26 52 29 47S33 49 35 47", 3, DEEP_BLUE)
            + circle(45, 49, 9, RED) + star(45, 49, 5, WHITE))


def glow(colour):
    return (f'<radialGradient id="g"><stop offset=".2" stop-color="{colour}" stop-opacity=".9"/>'
            f'<stop offset="1" stop-color="{colour}" stop-opacity="0"/></radialGradient>{circle(32, 32, 32, "url(#g)")}')


def sponsor(light, dark, sign):
    """The round badge of a sponsor who sets tasks."""
    return two(lambda c: circle(32, 32, 29, c), light, dark) + circle(32, 32, 23.5, WHITE) + sign
