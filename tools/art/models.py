#!/usr/bin/env python3
"""Makes the models of the game in content/models, and the patterns of kits in content/Textures."""
from pathlib import Path

import footballer
import ground
import stadium
import visitor

if __name__ == "__main__":
    folder = Path(__file__).resolve().parents[2] / "content" / "models"
    folder.mkdir(parents=True, exist_ok=True)
    footballer.save(folder)
    visitor.save(folder)
    patterns = folder.parent / "Textures"
    patterns.mkdir(exist_ok=True)
    footballer.save_patterns(patterns)
    for make in (ground.ball, ground.goal, ground.pitch, stadium.stand, stadium.roof):
        make(folder)
