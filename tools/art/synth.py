"""Simple instruments: sounds are lists of numbers, RATE a second, as loud as they come out."""
from math import cos, exp, pi, sin, sqrt
from random import Random

RATE = 32000


def seconds(length):
    return int(length * RATE)


def mix(*sounds):
    """Of (start in seconds, loudness, sound)."""
    total = [0.0] * max(seconds(start) + len(s) for start, _, s in sounds)
    for start, loud, sound in sounds:
        first = seconds(start)
        for i, x in enumerate(sound):
            total[first + i] += x * loud
    return total


def wrapped(length, notes):
    """The same for a loop: what rings beyond its end is heard at its start."""
    size = seconds(length)
    total = [0.0] * size
    for start, loud, sound in notes:
        first = seconds(start)
        for i, x in enumerate(sound):
            total[(first + i) % size] += x * loud
    return total


def joined(sound, overlap):
    """A loop out of a sound: its end fades into what was before its start."""
    n = seconds(overlap)
    loop = sound[n:]
    for i in range(n):
        share = i / n
        loop[len(loop) - n + i] = loop[len(loop) - n + i] * sqrt(1 - share) + sound[i] * sqrt(share)
    return loop


def tone(pitch, length, decay, partials=((1, 1),), attack=0.003, end=None):
    """A struck note that dies away within `decay` seconds to a third; `end` is the pitch it slides to."""
    n, rise = seconds(length), max(1, seconds(attack))
    result = [0.0] * n
    end = end or pitch
    for multiple, loud in partials:
        phase, fade = 0.0, exp(-multiple ** 0.5 / (decay * RATE))
        level = loud
        for i in range(n):
            phase += 2 * pi * multiple * (pitch + (end - pitch) * i / n) / RATE
            result[i] += level * sin(phase) * (i / rise if i < rise else 1)
            level *= fade
    last = min(n, seconds(0.01))
    for i in range(last):
        result[n - 1 - i] *= i / last
    return result


def noise(length, seed=1):
    chance = Random(seed)
    return [chance.uniform(-1, 1) for _ in range(seconds(length))]


def band(sound, pitch, width):
    """Only what is around the pitch; `width` in hertz. The pitch may be a function of the share gone by."""
    moving = callable(pitch)
    r = exp(-pi * width / RATE)
    x1 = x2 = y1 = y2 = 0.0
    a = 2 * r * cos(2 * pi * (pitch(0) if moving else pitch) / RATE)
    gain, result, n = (1 - r * r) / 2, [], len(sound)
    for i, x in enumerate(sound):
        if moving and i % 64 == 0:
            a = 2 * r * cos(2 * pi * pitch(i / n) / RATE)
        y = gain * (x - x2) + a * y1 - r * r * y2
        x2, x1, y2, y1 = x1, x, y1, y
        result.append(y)
    return result


def low(sound, pitch):
    keep, y, result = exp(-2 * pi * pitch / RATE), 0.0, []
    for x in sound:
        y = x + (y - x) * keep
        result.append(y)
    return result


def shaped(sound, *points):
    """Loudness over time: points of (share gone by, loudness)."""
    n, result, k = len(sound), [], 0
    for i, x in enumerate(sound):
        share = i / n
        while k < len(points) - 2 and share > points[k + 1][0]:
            k += 1
        (s0, l0), (s1, l1) = points[k], points[k + 1]
        result.append(x * (l0 + (l1 - l0) * min(1, (share - s0) / (s1 - s0))))
    return result


def voices(length, count, pitch, spread, vowel, seed=1, breath=1.6):
    """Many people at once: buzzing voices near a pitch (a function of the share gone by), each a little off, and
    breath, shaped by a vowel's (hertz, width, loudness)."""
    chance, n = Random(seed), seconds(length)
    total = [0.0] * n
    for _ in range(count):
        off = 2 ** (chance.gauss(0, spread) / 12) * chance.choice((0.5, 1, 1, 1))
        speed, depth, phase = chance.uniform(3, 7), chance.uniform(0.004, 0.02), chance.random()
        level, drift, goal = 0.0, 0.0, chance.random()
        step = 0.0
        for i in range(n):
            if i % 64 == 0:
                if chance.random() < 0.004:
                    goal = chance.random()
                drift += (goal - drift) * 0.02
                level = 0.35 + drift
                step = pitch(i / n) * off * (1 + depth * sin(2 * pi * speed * i / RATE)) / RATE
            phase += step
            if phase >= 1:
                phase -= 1
            total[i] += level * (1 - 2 * phase)
    source = [v / sqrt(count) + b * breath for v, b in zip(total, noise(length, seed))]
    parts = [band(source, hertz, width) for hertz, width, _ in vowel]
    return [sum(p[i] * v[2] for p, v in zip(parts, vowel)) for i in range(n)]


def hertz(note):
    """Of a name such as "A4" or "F#3"."""
    place = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[note[0]] + ("#" in note) - ("b" in note)
    return 440 * 2 ** (place / 12 + int(note[-1]) - 4)
