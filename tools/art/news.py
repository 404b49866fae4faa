#!/usr/bin/env python3
"""Draws the pictures of the news into data/assets/news. Their lower two fifths lie behind the words."""
import base64
import subprocess
from pathlib import Path

from packs import FOLDER as ICONS, wedges

FOLDER = Path(__file__).resolve().parents[2] / "data" / "assets" / "news"
WIDTH, HEIGHT = 860, 600


def icon(name, x, y, size, turn=0):
    """An icon of the game around a point."""
    data = base64.b64encode((ICONS / f"{name}.svg").read_bytes()).decode()
    return (f'<image href="data:image/svg+xml;base64,{data}" x="{x - size / 2}" y="{y - size / 2}" '
            f'width="{size}" height="{size}" transform="rotate({turn} {x} {y})"/>')


def poster(dark, light, *icons):
    """Icons before rays, with the round corners of a panel."""
    panel = f'width="{WIDTH}" height="{HEIGHT}" rx="12"'
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}">'
            f'<clipPath id="panel"><rect {panel}/></clipPath><rect {panel} fill="{dark}"/>'
            f'<path d="{wedges(WIDTH / 2, 170, WIDTH, 14)}" fill="{light}" clip-path="url(#panel)"/>'
            f'{"".join(icons)}</svg>')


PICTURES = {
    "calendar": poster("#1F5FB8", "#2F7DE1",
                       icon("icon_currency_default", 90, 220, 84), icon("icon_key", 225, 160, 120, -10),
                       icon("icon_booster_silver", 430, 165, 260),
                       icon("icon_calendar", 635, 160, 130, 10), icon("icon_currency_premium", 770, 220, 84)),
}

if __name__ == "__main__":
    for name, drawing in PICTURES.items():
        subprocess.run(["rsvg-convert", "-o", FOLDER / f"{name}.png"], input=drawing.encode(), check=True)
