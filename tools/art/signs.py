#!/usr/bin/env python3
"""Makes the sheet of the signs on the club grounds: content/grounds/signs.png, and signs.sheet, which says where they lie."""
import subprocess
from pathlib import Path

from sprite_sheet import Sprite, metadata

SIGNS = {  # on a grid of 64
    "drink": '<path d="M35 22L39 6H49" fill="none" stroke="#20365F" stroke-width="4" stroke-linecap="round"/>'
             '<path d="M16 20H48L43 60H21Z" fill="#FFF" stroke="#20365F" stroke-width="3" stroke-linejoin="round"/>'
             '<path d="M19 32H45L43 47H21Z" fill="#F0524F"/>',
    "ice": '<path d="M20 32H44L32 61Z" fill="#C98850" stroke="#20365F" stroke-width="3" stroke-linejoin="round"/>'
           '<circle cx="32" cy="21" r="15" fill="#F59AC4" stroke="#20365F" stroke-width="3"/>',
}
SIZE = 128

if __name__ == "__main__":
    folder = Path(__file__).resolve().parents[2] / "content" / "grounds"
    folder.mkdir(exist_ok=True)
    width = SIZE * len(SIGNS)
    drawings = "".join(f'<g transform="translate({64 * i})">{sign}</g>' for i, sign in enumerate(SIGNS.values()))
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {64 * len(SIGNS)} 64">{drawings}</svg>'
    subprocess.run(["rsvg-convert", "-w", str(width), "-o", folder / "signs.png"], input=svg.encode(), check=True)
    sprites = [Sprite(name, SIZE * i, 0, SIZE, SIZE) for i, name in enumerate(SIGNS)]
    (folder / "signs.sheet").write_bytes(metadata(width, SIZE, sprites))
