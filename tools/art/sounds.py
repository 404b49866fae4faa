#!/usr/bin/env python3
"""Makes the sounds of the game in content/sounds.

    tools/art/sounds.py [NAME...]    all, or those named
"""
import subprocess
import sys
from array import array
from math import sin
from multiprocessing import Pool
from pathlib import Path
from random import Random

from synth import *

FOLDER = Path(__file__).resolve().parents[2] / "content" / "sounds"

WOOD = ((1, 1), (3.9, 0.25), (9.2, 0.06))
BELL = ((1, 1), (2, 0.35), (3.01, 0.2), (5.4, 0.08))
PIANO = ((1, 1), (2, 0.3), (3, 0.12), (4, 0.05))
BRASS = ((1, 1), (2, 0.7), (3, 0.5), (4, 0.32), (5, 0.2), (6, 0.12))
BASS = ((1, 1), (2, 0.35), (3, 0.1))
OH, AH = ((430, 110, 1), (800, 130, 0.6), (2500, 300, 0.12)), ((740, 150, 1), (1150, 170, 0.8), (2600, 350, 0.25))


def notes(text, step, decay=0.15, partials=WOOD, length=None):
    """Notes one after another; those joined by "+" sound together, "-" is a rest."""
    length = length or decay * 4
    return mix(*((i * step, 1, tone(hertz(n), length, decay, partials)) for i, group in enumerate(text.split())
                 if group != "-" for n in group.split("+")))


def rustle(length, pitch, width, *shape, seed=1):
    return shaped(band(noise(length, seed), pitch, width), *shape)


def whistle(length):
    """Two close tones and a pea that beats them."""
    n, chance = seconds(length), Random(3)
    sound, phase, shake = [], 0.0, 0.0
    for i in range(n):
        if i % 32 == 0:
            shake = 1 + 0.028 * sin(2 * pi * 38 * i / RATE) + chance.uniform(-0.004, 0.004)
        phase += 2 * pi * 2650 * shake * min(1, 0.9 + i / RATE * 4) / RATE
        sound.append((sin(phase) + 0.55 * sin(phase * 1.1236) + 0.12 * sin(phase * 2)) *
                     (0.72 + 0.28 * sin(2 * pi * 38 * i / RATE + 1)))
    air = band(noise(length, 4), 2700, 900)
    return shaped([a + b * 0.5 for a, b in zip(sound, air)], (0, 0), (0.02 / length, 1), (1 - 0.05 / length, 0.9),
                  (1, 0))


def kick(hard, seed):
    pitch = 150 + 14 * (seed % 3) + 40 * hard
    return mix(
        (0, 1, tone(pitch, 0.16, 0.04 + 0.02 * hard, end=52)),
        (0, 0.7, tone(pitch * 2.6, 0.07, 0.014, end=pitch)),  # heard from small loudspeakers too
        (0, 0.8 + hard * 0.6, rustle(0.035, 1500 + 250 * (seed % 4), 1600, (0, 1), (1, 0), seed=seed)),
        (0.002, 0.35, rustle(0.09, 420, 300, (0, 1), (1, 0), seed=seed + 9)))


def stop(seed):
    return mix((0, 1, tone(118 + 9 * seed, 0.11, 0.03, end=60)), (0, 0.8, tone(330 + 20 * seed, 0.06, 0.014, end=150)),
               (0, 1.1, rustle(0.05, 700 + 60 * seed, 700, (0, 1), (1, 0), seed=seed)))


def clap(seed):
    return rustle(0.05, 1300 + 90 * (seed % 5), 1200, (0, 1), (0.3, 0.35), (1, 0), seed=seed)


def tackle(won):
    slide = rustle(0.34, lambda s: 900 - 500 * s, 900, (0, 0.1), (0.3, 1), (1, 0), seed=5)
    fall = () if won else ((0.26, 0.8, tone(80, 0.14, 0.05, end=45)),)
    return mix((0, 1.2, slide), (0.14, 0.9, kick(1 if won else 0, 2)), *fall)


def post():
    clang = ((1, 1), (2.76, 0.7), (5.4, 0.45), (8.9, 0.25))
    return mix((0, 1, tone(392, 0.9, 0.16, clang, 0.001)), (0, 0.6, kick(1, 1)))


def crowd():
    """Murmur that swells and ebbs; the loop's ends meet."""
    talk = voices(13, 26, lambda s: 175, 5, ((480, 190, 1), (950, 260, 0.55), (2300, 500, 0.12)), 11)
    swell = [
        1 + 0.16 * sin(2 * pi * i / seconds(12) * 2) + 0.1 * sin(2 * pi * i / seconds(12) * 5 + 1)
        for i in range(len(talk))
    ]
    return joined([a * b for a, b in zip(talk, swell)], 1)


def cheer(length, seed):
    people = voices(length, 24, lambda s: 235 + 130 * min(1, s * 5) - 60 * s, 4, AH, seed)
    hands, chance = [], Random(seed)
    for _ in range(int(length * 45)):
        hands.append((chance.uniform(0.3, length - 0.1), chance.uniform(0.05, 0.2), clap(chance.randrange(99))))
    return shaped(mix((0, 1, people), *hands), (0, 0), (0.07, 1), (0.4, 0.85), (1, 0))


def sigh():
    return shaped(voices(1.9, 24, lambda s: 260 - 120 * s, 3, OH, 21), (0, 0), (0.12, 1), (0.45, 0.7), (1, 0))


def song():
    """The stand sings four notes and claps to them."""
    tune = (("G3", 0, 0.5), ("C4", 0.5, 0.5), ("E4", 1.0, 0.9), ("D4", 2.0, 0.45), ("C4", 2.5, 0.45), ("D4", 3.0, 0.5),
            ("C4", 3.5, 1.1))
    sung = []
    for i, (note, at, length) in enumerate(tune):
        people = voices(length + 0.12, 16, lambda s: hertz(note) * (0.97 + 0.03 * min(1, s * 8)), 0.25, OH, i + 1, 0.5)
        sung.append((at, 1, shaped(people, (0, 0), (0.1, 1), (0.75, 0.9), (1, 0))))
    claps = [(beat + k * 0.011, 0.16, clap(k + int(beat * 7))) for beat in (1.5, 1.75, 4.25, 4.5) for k in range(7)]
    return shaped(mix((0, 0.25, voices(5.1, 14, lambda s: 175, 5, AH, 8)), *sung, *claps), (0, 0), (0.03, 1),
                  (0.85, 1), (1, 0))


def drums(beat, bars, pattern):
    """A pattern of eighths, one letter each: k a low drum, s a soft snare, h a shaker."""
    kinds = {
        "k": (0.5, tone(120, 0.22, 0.07, end=46)),
        "s": (0.3, rustle(0.13, 1700, 1900, (0, 1), (0.3, 0.3), (1, 0), seed=2)),
        "h": (0.09, rustle(0.05, 6500, 3000, (0, 1), (1, 0), seed=3))
    }
    for bar in range(bars):
        for i, letters in enumerate(pattern.split()):
            for letter in letters.replace("-", ""):
                yield (bar * 4 * beat + i * beat / 2, *kinds[letter])


def music(beat, chords, bass, arpeggio, pattern, partials, decay, pad=0.0):
    """A loop: one chord a bar, its notes as an arpeggio of eighths, a bass, drums."""
    made, parts = {}, []

    def note(name, length, fade, kind):
        key = (name, length, fade, kind)
        if key not in made:
            made[key] = tone(hertz(name), length, fade, kind)
        return made[key]

    for bar, chord in enumerate(chords.split()):
        tones, start = chord.split("+"), bar * 4 * beat
        for i, step in enumerate(arpeggio.split()):
            if step != "-":
                parts.append((start + i * beat / 2, 0.26 if i % 4 else 0.34,
                              note(tones[int(step) % len(tones)], decay * 4, decay, partials)))
        for name in tones if pad else ():
            parts.append(
                (start, pad, shaped(note(name, beat * 4.6, beat * 3, PIANO), (0, 0), (0.15, 1), (0.8, 0.8), (1, 0))))
        for i, step in enumerate(bass.split()):
            if step != "-":
                parts.append((start + i * beat / 2, 0.27,
                              note(tones[0][:-1] + str(int(tones[0][-1]) - int(step)), beat * 0.9, beat * 0.35, BASS)))
    bars = len(chords.split())
    return wrapped(bars * 4 * beat, parts + list(drums(beat, bars, pattern)))


def menu():
    return music(0.64,
                 "C4+E4+G4+B4 A3+C4+E4+G4 F3+A3+C4+E4 G3+B3+D4+F4 E3+G3+B3+D4 A3+C4+E4+G4 D4+F4+A4+C5 G3+B3+D4+E4",
                 "1 - - 1 - - 1 -", "0 2 1 3 - 2 1 -", "k h - h s h - h", PIANO, 0.3, 0.07)


def opening():
    return music(0.5, "D4+F#4+A4+C#5 B3+D4+F#4+A4 G3+B3+D4+F#4 A3+C#4+E4+G4", "1 - 1 - - 1 - -", "0 1 2 3 2 1 3 2",
                  "k h h h s h h h", BELL, 0.22, 0.05)


def searching():
    return music(0.46, "A3+C4+E4 A3+C4+E4 F3+A3+C4 G3+B3+D4 A3+C4+E4 D4+F4+A4 F3+A3+C4 E3+G#3+B3", "1 1 - 1 1 - 1 1",
                  "0 - 2 - 1 2 - 1", "kh h s h kh kh s h", WOOD, 0.13, 0.08)


SOUNDS = {  # loudest point, and how it is made
    # Interface: short, dry, quiet
    "button": (0.22, lambda: notes("C6", 1, 0.025, length=0.09)),
    "text_click": (0.12, lambda: notes("G6", 1, 0.012, length=0.05)),
    "shop_category_click": (0.2, lambda: notes("E6", 1, 0.025, length=0.09)),
    "back": (0.2, lambda: notes("C6 G5", 0.05, 0.03, length=0.1)),
    "open": (0.2, lambda: mix((0, 1, notes("G5 C6", 0.06, 0.05)),
        (0, 0.5, rustle(0.16, lambda s: 700 + 1600 * s, 700, (0, 0), (0.5, 1), (1, 0))))),
    "close": (0.2, lambda: mix((0, 1, notes("C6 G5", 0.06, 0.05)),
        (0, 0.5, rustle(0.16, lambda s: 2300 - 1600 * s, 700, (0, 0), (0.4, 1), (1, 0))))),
    "count": (0.12, lambda: notes("A6", 1, 0.014, length=0.05)),
    "coin": (0.26, lambda: notes("B6 E7", 0.06, 0.09, BELL)),
    "resource_plop": (0.25, lambda: tone(420, 0.09, 0.04, end=900)),
    "click_fail": (0.28, lambda: notes("E4+F4 - E4+F4", 0.055, 0.05, BRASS, 0.09)),
    "Stereo Out_gui_drag": (0.18, lambda: tone(320, 0.08, 0.04, WOOD, end=480)),
    "Stereo Out_gui_drop": (0.24, lambda: tone(360, 0.12, 0.04, WOOD, end=180)),
    "trashcan": (0.26, lambda: mix((0, 1, rustle(0.28, lambda s: 2600 - 1900 * s, 1500, (0, 0.3), (0.3, 1),
        (1, 0))), (0.2, 0.7, tone(140, 0.14, 0.04, end=70)))),
    "clock_times_up": (0.32, lambda: notes("E6 C6 E6 C6 E6 C6", 0.09, 0.06, BELL)),
    "quest_writing": (0.2, lambda: mix(*((i * 0.085, 1,
        rustle(0.075, 3200 + 300 * (i % 3), 1800, (0, 0), (0.4, 1), (1, 0), seed=i)) for i in range(5)))),
    "Advisor_hi": (0.3, lambda: mix((0, 1, shaped(voices(0.16, 1, lambda s: 190 + 60 * s, 0, AH, 3, 0.1), (0, 0),
        (0.2, 1), (1, 0))), (0.17, 1, shaped(voices(0.24, 1, lambda s: 250 - 70 * s, 0, OH, 3, 0.1), (0, 0),
        (0.15, 1), (1, 0))))),
    # Rewards
    "neues_quest": (0.3, lambda: notes("E5 A5 C#6", 0.09, 0.16, BELL)),
    "quest_complete": (0.34, lambda: notes("C5 E5 G5 C6+E6", 0.09, 0.22, BELL)),
    "reward": (0.34, lambda: notes("G5 B5 D6 G6", 0.07, 0.2, BELL)),
    "upgrade": (0.32, lambda: mix((0, 1, notes("C5 G5 C6", 0.08, 0.18, BELL)),
        (0, 0.5, tone(200, 0.3, 0.3, end=800)))),
    "unlock": (0.32, lambda: mix((0, 0.9, rustle(0.03, 2600, 1400, (0, 1), (1, 0))),
        (0.07, 0.9, rustle(0.04, 1500, 1400, (0, 1), (1, 0))), (0.1, 1, notes("E5+B5", 1, 0.25, BELL)))),
    "glow": (0.24, lambda: mix(*((i * 0.045, 0.6, tone(hertz(n), 0.5, 0.12, BELL)) for i,
        n in enumerate("E6 G#6 B6 E7 G#7".split())))),
    "level_up": (0.42, lambda: notes("C4+C5 C4+E5 C4+G5 - E4+G4+C5+C6", 0.12, 0.3, BRASS)),
    "player_lvl_up": (0.38, lambda: notes("G4+G5 B4+B5 D5+D6 G5+B5+G6", 0.09, 0.24, BELL)),
    "achievment_erreicht": (0.42, lambda: notes("C5 C5 C5 F4+A4+C5+F5", 0.1, 0.32, BRASS)),
    "winner": (0.5, lambda: mix((0, 1, notes("G4 G4 G4 C4+E4+G4+C5 - - A4 C4+E4+G4+E5", 0.125, 0.36, BRASS)),
        (0.3, 0.9, cheer(1.9, 31)))),
    # Packs of cards
    "booster_open": (0.4, lambda: mix((0, 1.5, rustle(0.4, lambda s: 1500 + 3500 * s, 2500, (0, 0.2), (0.6, 1),
        (1, 0), seed=6)), (0.32, 0.4, notes("C5+G5+C6 E6 G6", 0.07, 0.25, BELL)))),
    "booster_flip": (0.3, lambda: rustle(0.13, lambda s: 900 + 3200 * s, 1500, (0, 0), (0.6, 1), (1, 0), seed=7)),
    "booster_flip_common": (0.3, lambda: mix((0, 2, rustle(0.13, lambda s: 900 + 3200 * s, 1500, (0, 0), (0.6, 1),
        (1, 0), seed=7)), (0.1, 0.5, notes("C6", 1, 0.08, BELL)))),
    "booster_flip_silver": (0.34, lambda: mix((0, 2, rustle(0.13, lambda s: 900 + 3200 * s, 1500, (0, 0), (0.6, 1),
        (1, 0), seed=7)), (0.1, 0.5, notes("C6 G6", 0.06, 0.16, BELL)))),
    "booster_flip_gold": (0.4, lambda: mix((0, 2, rustle(0.13, lambda s: 900 + 3200 * s, 1500, (0, 0), (0.6, 1),
        (1, 0), seed=7)), (0.1, 0.5, notes("C6 E6 G6 C7+E7", 0.06, 0.26, BELL)))),
    # The match
    "whistle_short": (0.4, lambda: whistle(0.22)),
    "whistle_medium": (0.42, lambda: whistle(0.75)),
    "ball_kick": (0.6, lambda: kick(1, 4)),
    "ball_drop": (0.5, lambda: mix(*((t, loud, tone(170, 0.1, 0.03, end=80)) for t,
        loud in ((0, 1), (0.24, 0.5), (0.4, 0.25), (0.5, 0.12))))),
    **{f"soccerball_kick_{i}": (0.5 + 0.04 * i, lambda i=i: kick(i / 6, i)) for i in range(1, 7)},
    **{f"soccerball_stop_{i}": (0.4, lambda i=i: stop(i)) for i in range(1, 7)},
    "soccerball_catched": (0.5, lambda: mix((0, 1, rustle(0.06, 1200, 900, (0, 1), (1, 0))),
        (0, 0.7, tone(130, 0.13, 0.04, end=65)))),
    "soccerball_net": (0.45, lambda: mix((0, 1, rustle(0.5, lambda s: 2700 - 1300 * s, 1800, (0, 0.4), (0.12, 1),
        (0.4, 0.35), (1, 0), seed=8)), (0, 0.25, tone(110, 0.16, 0.05, end=60)))),
    "soccerball_post": (0.5, post),
    "tackling01_win": (0.5, lambda: tackle(True)),
    "tackling02_loose": (0.5, lambda: tackle(False)),
    # The crowd and the music
    "crowd_ambience_base_loop": (0.3, crowd),
    "crowd_cheer_positive": (0.6, lambda: cheer(3.2, 41)),
    "crowd_cheer_sing": (0.45, song),
    "crowd_disappointed": (0.5, sigh),
    "lr_menu_loop": (0.35, menu),
    "lr_booster_loop": (0.35, opening),
    "lr_matchmarking_loop": (0.38, searching),
}


def make(name):
    peak, build = SOUNDS[name]
    sound = build()
    loudest = max(map(abs, sound))
    samples = array("h", (round(x / loudest * peak * 32767) for x in sound))
    quality = "1" if len(sound) > 3 * RATE else "3"
    raw = ["-r", "-B", "16", "-C", "1", "-R", str(RATE)]
    subprocess.run(["oggenc", "-Q", *raw, "-q", quality, "--discard-comments", "-s", "1", "-o",
                    FOLDER / f"{name}.ogg", "-"], input=samples.tobytes(), check=True)


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    with Pool() as pool:
        pool.map(make, sys.argv[1:] or SOUNDS, 1)


if __name__ == "__main__":
    main()
