#!/usr/bin/env python3
"""Draws the pictures of the advisor's tips into content/Sprites/Icons/Tips. They have no words, and use the icons
that icons.py has drawn."""
import subprocess
from math import atan2, cos, degrees, sin
from pathlib import Path

from icon_shapes import *
from packs import icon

FOLDER = Path(__file__).resolve().parents[2] / "content" / "Sprites" / "Icons" / "Tips"
WIDTH, HEIGHT = 696, 250
PIXELS_A_UNIT = 2


def grass(*marks):
    """Half a pitch from above, with the goal on the right."""
    stripes = "".join(box(x, 16, 83, 218, 0, "#479F4F") for x in (99, 265, 431))
    lines = line("M120 16V234M680 56H580V194H680M680 92H640V158H680M120 75A50 50 0 0 1 120 175A50 50 0 0 1 120 75",
        3, "#FFFFFF70")
    return box(16, 16, 664, 218, 8, "#3F9B47") + stripes + lines + "".join(marks)


def footballer(x, y, own=True):
    light, dark = (BLUE, DEEP_BLUE) if own else (RED, DEEP_RED)
    return circle(x, y, 27, NIGHT) + circle(x, y, 24, WHITE) + person(x, y - 2, 0.85, light, dark)


def ghost(x, y):
    return f'<g opacity="0.55">{circle(x, y, 25, WHITE)}{person(x, y - 2, 0.85, BLUE, DEEP_BLUE)}</g>'


def way(x0, y0, x1, y1, colour):
    """An arrow between two footballers, which touches neither."""
    turn = atan2(y1 - y0, x1 - x0)
    length = (x1 - x0) * cos(turn) + (y1 - y0) * sin(turn) - 34
    shape = line(f"M36 0H{number(length - 18)}", 8, colour) + soft(f"M{number(length)} 0l-22 -13v26Z", colour)
    return at(shape, x0, y0, 1, degrees(turn))


def sign(shape, x):
    return at(shape, x, 125)


THEN = line("M-10 -20L10 0L-10 20", 9, QUIET)
OR = line("M10 -26L-10 26", 6, QUIET)
BENCH = (box(-78, 22, 156, 14, 5, BRONZE) + box(-66, 36, 12, 28, 3, DEEP_BRONZE) + box(54, 36, 12, 28, 3, DEEP_BRONZE)
    + person(-36, -12, 1.6, BLUE, DEEP_BLUE) + person(36, -12, 1.6, BLUE, DEEP_BLUE))

PICTURES = {
    "tip_planning_1": grass(way(190, 180, 340, 160, WHITE), footballer(190, 180), way(210, 70, 390, 60, WHITE),
        footballer(210, 70), way(560, 80, 400, 110, "#FF8F89"), footballer(560, 80, False),
        way(540, 190, 400, 190, "#FF8F89"), footballer(540, 190, False)),
    "tip_planning_2": grass(way(290, 60, 520, 80, WHITE), footballer(290, 60), ghost(520, 80),
        way(190, 180, 520, 80, YELLOW), footballer(190, 180), ball(212, 200, 13), footballer(470, 185, False)),
    "tip_planning_3": grass(f'<g opacity="0.45">{way(250, 125, 490, 100, WHITE)}</g>', ghost(490, 100),
        line("M352 94L392 134M392 94L352 134", 9, RED), footballer(250, 125), icon("help_hand_wip", 262, 168, 1.3)),
    "tip_stamina_1": icon("icon_stamina_full", 130, 125, 2.2) + sign(THEN, 240) + icon("icon_ball", 348, 125, 1.8)
        + sign(THEN, 456) + icon("icon_out_of_stamina_large", 566, 125, 2.2),
    "tip_stamina_2": icon("icon_clock", 130, 125, 1.9) + sign(OR, 228) + icon("category_stamina_icon", 310, 125, 2.2)
        + sign(THEN, 430) + icon("icon_stamina_full", 560, 125, 2.2),
    "tip_stamina_3": person(160, 130, 2.6, BLUE, DEEP_BLUE) + icon("icon_out_of_stamina_large", 222, 84, 0.9)
        + way(254, 105, 410, 105, QUIET) + way(410, 150, 254, 150, GREEN) + at(BENCH, 510, 128, 1.15)
        + icon("icon_stamina_full", 610, 76, 0.9),
}


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    for name, shapes in PICTURES.items():
        svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDTH} {HEIGHT}">{shapes}</svg>'
        subprocess.run(["rsvg-convert", "-w", str(WIDTH * PIXELS_A_UNIT), "-o", FOLDER / f"{name}.png"],
            input=svg.encode(), check=True)


if __name__ == "__main__":
    main()
