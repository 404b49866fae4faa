"""How the footballer moves. A clip is a few poses at frames, 25 a second, with smooth ways between them.

In a pose, places are in units from where a thing is at rest, turns are in degrees:
    move, turn      of the hips: x to his left, y up, z forward; turned about x he leans forward
    spine, chest, head
    arm             forward (180 is overhead), outward, twisted; forearm: bent
    foot            x outward, y, z of the ankle and how far the toes point down: the leg follows
    free            1: the legs do not reach for the feet's places but take leg (forward, outward), shin (bent), toes
A name without _L or _R means both sides.
"""
from math import acos, asin, atan2, cos, pi, sin, sqrt

from glb import add, between, inverse, product, rotate, sub, turn

RATE = 25

REST = {name: (0, 0, 0) for name in ("move", "turn", "spine", "chest", "head")} | {"free": (0,)}
for side in "_L", "_R":
    REST |= {"arm" + side: (0, -9, 0), "forearm" + side: (14,), "foot" + side: (0.01, 0, 0, 0),
             "leg" + side: (0, 0), "shin" + side: (0,), "toes" + side: (0,)}


def pose(base=REST, **changes):
    result = dict(base)
    for name, value in changes.items():
        value = value if isinstance(value, tuple) else (value,)
        for key in (name,) if name in REST else (name + "_L", name + "_R"):
            result[key] = (*value, *REST[key][len(value):])
    return result


def mirrored(poses):
    def mirror(p):
        result = {}
        for name, value in p.items():
            if name[-2:] in ("_L", "_R"):
                name = name[:-1] + ("R" if name.endswith("L") else "L")
            elif name == "move":
                value = (-value[0], *value[1:])
            elif name != "free":
                value = (value[0], -value[1], -value[2])
            result[name] = value
        return result
    return {frame: mirror(p) for frame, p in poses.items()}


def blend(poses, frame, loops):
    """The pose at a frame, on a smooth curve through the poses around it."""
    frames = sorted(poses)
    last = frames[-1]
    i = max(k for k, f in enumerate(frames) if f <= frame and (k < len(frames) - 1))
    f1, f2 = frames[i], frames[i + 1]

    def neighbour(k):
        if 0 <= k < len(frames):
            return frames[k], poses[frames[k]]
        if loops:
            return (frames[k - 1] - last, poses[frames[k - 1]]) if k < 0 else (frames[1] + last, poses[frames[1]])
        k = min(max(k, 0), len(frames) - 1)
        return frames[k], poses[frames[k]]
    (f0, p0), (f3, p3) = neighbour(i - 1), neighbour(i + 2)
    t, span = (frame - f1) / (f2 - f1), f2 - f1
    result = {}
    for name in REST:
        values = []
        for a, b, c, d in zip(p0[name], poses[f1][name], poses[f2][name], p3[name]):
            before = (c - a) / (f2 - f0) * span if (c - b) * (b - a) > 0 else 0  # no swinging past a turning point
            after = (d - b) / (f3 - f1) * span if (d - c) * (c - b) > 0 else 0
            values.append(b * (2 * t ** 3 - 3 * t ** 2 + 1) + c * (3 * t ** 2 - 2 * t ** 3)
                          + before * (t ** 3 - 2 * t ** 2 + t) + after * (t ** 3 - t ** 2))
        result[name] = values
    return result


class Clip:
    """Turns of all bones and the hips' place, one a frame."""

    def __init__(self, bones, poses, loops=False):
        self.bones = bones
        self.rotations = {name: [] for name in bones}
        self.hips = []
        frames = max(poses)
        for frame in range(frames + 1):
            self.take(blend(poses, frame, loops))
        for name, track in self.rotations.items():
            self.rotations[name] = [tuple(round(x, 4) for x in q) for q in track]
        self.hips = [tuple(round(x, 4) for x in p) for p in self.hips]

    def take(self, p):
        place = {name: at for name, (_, at) in self.bones.items()}
        hips, hips_turn = add(place["hips"], p["move"]), turn(*p["turn"])
        self.hips.append(hips)
        now = {"hips": hips_turn, "spine": turn(*p["spine"]), "chest": turn(*p["chest"]), "head": turn(*p["head"])}
        for side, sign in (("_L", 1), ("_R", -1)):
            forward, out, twist = p["arm" + side]
            now["arm" + side] = product(turn(x=-forward, z=sign * out), turn(y=sign * twist))
            now["forearm" + side] = turn(x=-p["forearm" + side][0])
            now["hand" + side] = (0, 0, 0, 1)

            forward, out = p["leg" + side]
            free = turn(x=-forward, z=sign * out), turn(x=p["shin" + side][0]), turn(x=p["toes" + side][0])
            x, y, z, toes = p["foot" + side]
            ankle = add(place["foot" + side], (sign * x, y, z))
            start = add(hips, rotate(hips_turn, sub(place["leg" + side], place["hips"])))
            leg, shin = self.reach(rotate(inverse(hips_turn), sub(ankle, start)), sign)
            flat = product(inverse(product(product(hips_turn, leg), shin)), turn(x=toes))
            share = min(max(p["free"][0], 0), 1)
            for bone, a, b in zip(("leg", "shin", "foot"), (leg, shin, flat), free):
                now[bone + side] = between(a, b, share)
        for name, q in now.items():
            track = self.rotations[name]
            if track and sum(a * b for a, b in zip(track[-1], q)) < 0:
                q = tuple(-x for x in q)
            track.append(q)

    def reach(self, way, sign):
        """Turns of leg and shin that bring the ankle `way` from the hip, the knee forward."""
        upper, lower = 0.38, 0.37
        length = min(max(sqrt(sum(x * x for x in way)), 0.2), upper + lower - 0.002)
        bend = pi - acos((upper ** 2 + lower ** 2 - length ** 2) / (2 * upper * lower))
        lag = atan2(lower * sin(bend), upper + lower * cos(bend))
        size = sqrt(sum(x * x for x in way)) or 1
        swing = asin(max(-1, min(1, -way[2] / size))) - lag
        aside = atan2(way[0], -way[1]) if way[1] < 0 else 0
        leg = product(turn(z=aside * 180 / pi), turn(x=swing * 180 / pi))
        return leg, turn(x=bend * 180 / pi)


def gait(frames, stride, lift, bounce, lean, arms, elbow, cycles=1, wings=None):
    """Running and walking: each foot goes round its path, half a cycle behind the other."""
    # Share of the cycle, height, place, toes
    path = [(0.00, 0.00, 0.50, -12), (0.18, 0.00, 0.0, 0), (0.36, 0.04, -0.52, 38), (0.50, 0.62, -0.62, 70),
            (0.68, 0.85, 0.05, 45), (0.84, 0.42, 0.62, 5), (1.0, 0.00, 0.50, -12)]

    def foot(share):
        share %= 1
        for (t0, *a), (t1, *b) in zip(path, path[1:]):
            if t0 <= share <= t1:
                s = (share - t0) / (t1 - t0)
                y, z, toes = (u + (v - u) * s for u, v in zip(a, b))
                return (-0.035, y * lift, z * stride, toes * min(lift * 3, 1))
    poses = {}
    for frame in range(frames * cycles + 1):
        share = frame / frames
        swing = sin(2 * pi * share + 0.6)
        p = pose(move=(0, -bounce * (1.4 + cos(4 * pi * share - 1.1)), 0), turn=(lean, 9 * swing, 0),
                 spine=(lean * 0.4, -6 * swing, 0), chest=(0, -12 * swing, 0), head=(-lean * 0.9, 8 * swing, 0),
                 foot_L=foot(share), foot_R=foot(share + 0.5), arm_L=(-arms * swing, 0, 0),
                 arm_R=(arms * swing, 0, 0), forearm_L=elbow - 18 * swing, forearm_R=elbow + 18 * swing)
        if wings:
            tilt = wings * sin(pi * frame / frames)
            p = pose(p, arm=(8, 72, 0), forearm=6, chest=(0, -6 * swing, tilt), spine=(6, 0, tilt))
        poses[frame] = p
    return poses


READY = pose(move=(0, -0.085, 0), turn=(10, 0, 0), spine=(9, 0, 0), head=(-14, 0, 0), foot=(0.07, 0, 0, 0),
    arm=(18, 8, 0), forearm=52)
KEEPER = pose(READY, move=(0, -0.14, 0), spine=(14, 0, 0), head=(-20, 0, 0), foot=(0.13, 0, 0, 0), arm=(38, 26, 0),
    forearm=48)

IDLE = {0: pose(), 24: pose(move=(0, -0.012, 0), spine=(2, 0, 0), chest=(-3, 3, 0), head=(1, 5, 0), arm=(3, -5, 0),
        forearm=20), 50: pose()}

STANCE = {0: pose(READY, move=(0.025, -0.085, 0)), 9: pose(READY, move=(0, -0.105, 0), arm=(24, 10, 0)),
    18: pose(READY, move=(-0.025, -0.085, 0)),
    27: pose(READY, move=(0, -0.105, 0), arm=(24, 10, 0)), 36: pose(READY, move=(0.025, -0.085, 0))}

PASS = {0: READY,  # the ball leaves at frame 9
    5: pose(READY, move=(0.03, -0.06, 0), turn=(4, -22, 0), spine=(4, 14, 0), foot_R=(0.08, 0.20, -0.36, 45),
        arm_L=(35, 30, 0), arm_R=(-30, 25, 0)),
    9: pose(READY, move=(0.03, -0.05, 0.05), turn=(0, 8, 0), foot_R=(-0.03, 0.05, 0.30, -8), arm_L=(-5, 30, 0),
        arm_R=(20, 30, 0)),
    13: pose(READY, move=(0.03, -0.03, 0.06), turn=(-5, 18, 0), spine=(6, -8, 0),
        foot_R=(-0.08, 0.24, 0.48, -15), arm_L=(-28, 25, 0), arm_R=(38, 20, 0)),
    20: READY}

SHOT = {0: READY,  # the ball leaves at frame 11
    4: pose(READY, move=(0.02, -0.10, 0.02), turn=(10, -10, 0)),
    8: pose(READY, move=(0.05, -0.05, 0.04), turn=(-2, -34, 8), spine=(-8, 20, 0),
        foot_R=(0.12, 0.46, -0.50, 75), arm_L=(50, 62, 0), arm_R=(-45, 40, 0), forearm=20),
    11: pose(READY, move=(0.05, -0.05, 0.10), turn=(0, 10, 6), spine=(12, 0, 0), foot_R=(-0.04, 0.05, 0.34, 25),
        arm_L=(0, 60, 0), arm_R=(5, 45, 0), forearm=20),
    15: pose(READY, move=(0.04, 0.03, 0.14), turn=(-12, 30, 4), spine=(14, -18, 0),
        foot_R=(-0.16, 0.62, 0.62, 10), foot_L=(0.05, 0.05, 0.08, 30), arm_L=(-40, 45, 0), arm_R=(62, 30, 0),
        forearm=25),
    20: pose(READY, move=(0.02, -0.10, 0.08), foot_R=(0.04, 0.02, 0.16, 0)), 26: READY}

HEADER = {0: pose(),  # met at frame 12
    5: pose(move=(0, -0.20, -0.02), turn=(20, 0, 0), spine=(14, 0, 0), head=(-25, 0, 0), arm=(-45, 12, 0),
        forearm=30),
    9: pose(move=(0, 0.26, 0), turn=(-8, 0, 0), spine=(-20, 0, 0), head=(-22, 0, 0),
        foot=(0.03, 0.22, -0.16, 50), arm=(65, 40, 0), forearm=60),
    12: pose(move=(0, 0.34, 0.02), turn=(8, 0, 0), spine=(26, 0, 0), chest=(12, 0, 0), head=(22, 0, 0),
        foot=(0.03, 0.30, 0.02, 45), arm=(-20, 45, 0), forearm=70),
    16: pose(move=(0, 0.04, 0.03), spine=(8, 0, 0), foot=(0.05, 0.03, 0.03, 25), arm=(15, 35, 0), forearm=40),
    19: pose(move=(0, -0.15, 0.02), turn=(14, 0, 0), spine=(8, 0, 0), foot=(0.05, 0, 0.02, 0), arm=(5, 20, 0),
        forearm=35), 25: pose()}

LEAP = pose(move=(0, 0.26, 0), spine=(-8, 0, 0), head=(-16, 0, 0), foot=(0.05, 0.28, -0.18, 55), arm=(168, 12, 0),
    forearm=10)
CHEER = {0: pose(move=(0, -0.13, 0), turn=(8, 0, 0), foot=(0.06, 0, 0, 0), arm=(115, 22, 0), forearm=75), 7: LEAP,
    14: pose(move=(0, -0.13, 0), turn=(8, 0, 0), foot=(0.06, 0, 0, 0), arm=(100, 30, 0), forearm=95),
    21: pose(LEAP, arm_R=(172, 5, 0), forearm_R=0, arm_L=(40, 30, 0), forearm_L=110, chest=(0, 18, 0),
        foot_L=(0.04, 0.40, -0.05, 40))}
CHEER[28] = CHEER[0]

CLUTCH = pose(spine=(10, 0, 0), head=(22, 0, 0), foot=(0.04, 0, 0, 0), arm=(118, 42, 0),
    forearm=128)  # both hands on the head
ANGRY = {0: pose(), 8: CLUTCH, 14: pose(CLUTCH, head=(22, 16, 0)), 20: pose(CLUTCH, head=(22, -16, 0)),
    25: pose(move=(0.03, -0.02, 0), spine=(-6, 0, 0), head=(-12, 0, 0), foot_R=(0.04, 0.26, 0.10, 0),
        arm=(75, 40, 0), forearm=90),
    29: pose(move=(0, -0.08, 0), spine=(20, 0, 0), head=(5, 0, 0), foot=(0.04, 0, 0, 0), arm=(-18, 28, 0),
        forearm=8),
    37: pose(spine=(6, 0, 0), head=(16, 14, 0), arm=(-12, 34, 40), forearm=82),
    44: pose(spine=(6, 0, 0), head=(16, -14, 0), arm=(-12, 34, 40), forearm=82), 52: pose()}

# To his left. Hands and ball meet between frames 10 and 14.
FLIGHT = pose(free=1, move=(0.10, -0.18, 0), turn=(0, 12, -66), chest=(0, 0, -8), head=(-10, 0, 14),
    arm=(165, -4, 0), forearm=4, leg_L=(28, 0), shin_L=55, leg_R=(-8, 14), shin_R=12, toes=35)
STRETCH = pose(FLIGHT, move=(0.22, -0.42, 0), turn=(0, 8, -86), leg_L=(12, 4), shin_L=25, leg_R=(-4, 16))
LYING = pose(FLIGHT, move=(0.26, -0.69, 0), turn=(0, 10, -92), leg_L=(35, 0), shin_L=50, leg_R=(15, 6), shin_R=25,
    toes=30)
KNEEL = pose(free=1, move=(0.10, -0.36, 0), turn=(18, 0, -8), spine=(16, 0, 0), arm=(42, 0, 0), forearm=85,
    leg_L=(12, 6), shin_L=108, leg_R=(98, 8), shin_R=96, toes_L=50, toes_R=-10)
DIVE = {0: KEEPER, 4: pose(KEEPER, move=(0.06, -0.25, 0), turn=(12, 0, -24), foot_R=(0.16, 0.02, 0, 25),
        arm_L=(70, 50, 0), arm_R=(60, -6, 0), forearm=35), 9: FLIGHT, 14: STRETCH, 18: LYING}
SAVED = DIVE | {23: pose(LYING, arm=(62, -14, 0), forearm=100, spine=(14, 0, 0), leg_L=(70, 0), shin_L=90,
        leg_R=(55, 0), shin_R=80),
    31: KNEEL, 40: pose(arm=(38, -12, 0), forearm=98, spine=(8, 0, 0))}
BEATEN = DIVE | {23: pose(LYING, head=(30, 0, 20)), 27: pose(LYING, head=(30, 0, 10), arm_R=(120, 50, 0)),
    30: pose(LYING, head=(32, 0, 20), arm_R=(80, 0, 0)),
    38: pose(KNEEL, head=(25, 0, 0), arm=(10, 0, 0), forearm=20), 47: pose(head=(18, 0, 0))}

CAUGHT = {0: KEEPER, 5: pose(KEEPER, move=(0, -0.10, 0.03), arm=(78, 4, 0), forearm=14),
    10: pose(KEEPER, move=(0, -0.09, 0.05), arm=(85, -8, 0), forearm=10),
    14: pose(KEEPER, move=(0, -0.17, 0), spine=(26, 0, 0), arm=(42, -14, 0), forearm=108),
    26: pose(arm=(38, -12, 0), forearm=98, spine=(8, 0, 0))}
SPILLED = {0: KEEPER, 6: pose(KEEPER, move=(0, -0.10, 0.03), arm=(80, 20, 0), forearm=14),
    11: pose(KEEPER, move=(0, -0.13, -0.02), spine=(-6, 0, 0), arm=(105, 48, 0), forearm=20),
    17: pose(KEEPER, turn=(4, 35, 0), head=(0, 45, 0), arm=(30, 40, 0)), 28: pose(head=(18, 0, 0))}

THROW = {0: pose(),  # the ball leaves at frame 13
    8: pose(move=(0, -0.05, -0.04), turn=(-6, 0, 0), spine=(-18, 0, 0), head=(-6, 0, 0),
        foot_L=(0, 0, 0.20, 0), foot_R=(0.02, 0, -0.18, 15), arm=(172, -4, 0), forearm=98),
    13: pose(move=(0, -0.03, 0.07), turn=(4, 0, 0), spine=(16, 0, 0), foot_L=(0, 0, 0.20, 0),
        foot_R=(0.02, 0.04, -0.18, 45), arm=(146, -6, 0), forearm=12),
    17: pose(move=(0, -0.05, 0.09), turn=(8, 0, 0), spine=(22, 0, 0), foot_L=(0, 0, 0.20, 0),
        foot_R=(0.02, 0.05, -0.14, 50), arm=(80, -2, 0), forearm=8), 27: pose()}

SLIDE = pose(free=1, move=(0, -0.64, 0.10), turn=(-48, 0, 6), spine=(24, 0, 0), chest=(14, 0, 0), head=(16, 0, 0),
    arm_L=(-42, 35, 0), arm_R=(30, 60, 0), forearm=15,
    leg_R=(42, 4), shin_R=6, toes_R=10, leg_L=(66, 22), shin_L=118, toes_L=30)
TACKLE = {0: pose(READY, turn=(14, 0, 0)), 5: pose(SLIDE, free=0.8, move=(0, -0.34, 0.03), turn=(-22, 0, 3)),
    10: SLIDE, 17: pose(SLIDE, move=(0, -0.64, 0.16), leg_R=(48, 0))}
TACKLE_WON = (TACKLE | {25: pose(KNEEL, move=(0, -0.36, 0.05)),
    32: pose(spine=(-6, 0, 0), head=(-10, 0, 0), arm_R=(150, 10, 0), forearm_R=60), 40: READY})
TACKLE_LOST = TACKLE | {23: pose(SLIDE, turn=(-24, 0, 0), leg=(62, 8), shin=30, head=(25, 0, 0), arm=(-30, 20, 0)),
    28: pose(SLIDE, turn=(-20, 0, 0), leg=(62, 8), shin=30, arm=(95, 15, 0), head=(10, 0, 0)),
    31: pose(SLIDE, turn=(-12, 0, 0), leg=(65, 8), shin=35, arm=(35, 22, 0), head=(28, 0, 0)),
    39: pose(KNEEL, move=(0, -0.36, 0.02)), 47: READY}
DODGE = {0: READY, 5: pose(READY, move=(0, -0.19, 0)),
    10: pose(move=(0.02, 0.24, 0.04), turn=(10, -14, 0), foot_L=(0.02, 0.46, 0.10, 20),
        foot_R=(0.05, 0.36, -0.22, 55), arm=(35, 72, 0), forearm=30),
    16: pose(READY, move=(0, -0.15, 0.04), arm=(10, 48, 0), forearm=25),
    24: pose(READY, turn=(8, 16, 0), arm_R=(20, 52, 0)), 32: READY}
FLAT = pose(free=1, move=(0, -0.70, 0.12), turn=(88, 0, 0), spine=(-10, 0, 0), head=(-30, 0, 0), arm=(120, 22, 0),
    forearm=45, leg=(-4, 8), shin=12, toes=55)
TRIPPED = {0: READY, 5: pose(free=0.9, move=(0, -0.10, 0.06), turn=(38, 0, 6), arm=(88, 24, 0), forearm=18,
        leg_L=(-15, 4), shin_L=62, leg_R=(20, 4), shin_R=40, toes=40),
    10: pose(FLAT, move=(0, -0.45, 0.10), turn=(70, 0, 4), shin=40), 14: FLAT,
    24: pose(FLAT, head=(-12, 10, 0)), 32: pose(KNEEL, turn=(38, 0, 0), arm=(60, 8, 0), forearm=30),
    38: pose(KNEEL, head=(10, 0, 0)), 47: READY}

PUMP = pose(move=(0, -0.10, 0), turn=(6, -14, 0), foot=(0.07, 0, 0, 0), arm_R=(20, 14, 0), forearm_R=125,
    arm_L=(-15, 20, 0), forearm_L=50)
PUNCH = pose(LEAP, move=(0, 0.32, 0), turn=(0, 20, 0), arm_R=(174, 5, 0), forearm_R=0, arm_L=(-25, 30, 0), forearm_L=70)
ARMS_UP = pose(spine=(-8, 0, 0), head=(-14, 0, 0), foot=(0.06, 0, 0, 0), arm=(150, 32, 0), forearm=12)
TRIUMPH = {0: pose(), 7: PUMP, 15: PUNCH, 23: PUMP, 31: PUNCH, 39: PUMP, 48: ARMS_UP,
    62: pose(ARMS_UP, head=(-16, 10, 0)), 74: pose()}

HANDS_APART = pose(head=(-4, 0, 0), arm=(52, 6, 0), forearm=62)
APPLAUSE = ({0: pose(), 60: pose()} | {frame: HANDS_APART for frame in range(8, 52, 8)}
    | {frame: pose(HANDS_APART, move=(0, -0.015, 0), arm=(56, -30, -25)) for frame in range(12, 52, 8)})

# To his left, facing ahead all the time.
SIDE_STEP = {0: pose(KEEPER, foot_L=(0.30, 0, 0, 0), foot_R=(0.26, 0, 0, 15)),
    4: pose(KEEPER, move=(0, -0.07, 0), foot_L=(0.06, 0, 0, 0), foot_R=(0.10, 0.12, 0, 25)),
    7: pose(KEEPER, move=(0, -0.06, 0), foot_L=(0.02, 0.10, 0, 20), foot_R=(-0.02, 0, 0, 0))}
SIDE_STEP[11] = SIDE_STEP[0]


def backwards(poses):
    return {max(poses) - frame: p for frame, p in poses.items()}


def clips(bones):
    """By name; L and R are his own left and right."""
    loops = {
        "idle": IDLE, "walk": gait(26, 0.34, 0.14, 0.012, 3, 24, 22), "run": gait(16, 0.66, 0.46, 0.032, 13, 52, 82),
        "ready": STANCE, "cheer": CHEER, "angry": ANGRY, "step_L": SIDE_STEP, "step_R": mirrored(SIDE_STEP),
        "run_back": backwards(gait(14, 0.42, 0.24, 0.025, -3, 30, 70))}
    once = {
        "ready_pass": PASS, "ready_shoot": SHOT, "header": HEADER, "throw_in": THROW,
        "jump_L_success": SAVED, "jump_L_fail": BEATEN,
        "jump_R_success": mirrored(SAVED), "jump_R_fail": mirrored(BEATEN),
        "catch_F_success": CAUGHT, "catch_F_fail": SPILLED,
        "attack_win_var01": TACKLE_WON, "attack_lose_var01": TACKLE_LOST,
        "defend_win_var01": DODGE, "defend_lose_var01": TRIPPED,
        "cheer_var03": TRIUMPH, "cheer_var04": APPLAUSE, "angry_var01": ANGRY,
        "cheer_special": gait(16, 0.62, 0.42, 0.03, 8, 0, 0, 4, 16)}
    return ({name: Clip(bones, poses, True) for name, poses in loops.items()}
            | {name: Clip(bones, poses) for name, poses in once.items()})
