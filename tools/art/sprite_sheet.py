"""Writes what game/world/SpriteSheet.h reads: where the sprites lie on a picture that holds several.

All numbers are signed, 32 bits long and little-endian. The sheet's width, its height and the count of the
sprites are followed by all their rectangles (left, distance from the bottom, width, height), then by all their
trimmed margins (left, top, right, bottom), and then by all their names in UTF-8, each ended by a zero.
"""
import struct
from typing import NamedTuple


class Sprite(NamedTuple):
    """A rectangle of the picture, in pixels from its top left corner."""
    name: str
    left: int
    top: int
    width: int
    height: int
    trimmed: tuple = (0, 0, 0, 0)  # left, top, right, bottom


def metadata(width, height, sprites):
    """Returns the bytes that describe a picture of this size with these sprites."""
    parts = [struct.pack("<3i", width, height, len(sprites))]
    parts += [struct.pack("<4i", s.left, height - s.top - s.height, s.width, s.height) for s in sprites]
    parts += [struct.pack("<4i", *s.trimmed) for s in sprites]
    parts += [s.name.encode() + b"\0" for s in sprites]
    return b"".join(parts)
