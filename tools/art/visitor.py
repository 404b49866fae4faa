"""The visitor of the club grounds, and the cup that he drinks from.

He has the footballer's bones and size, so that he can borrow his clips. Each slot of "visitor_geometry" holds variants, of
which the game shows one. His cap is there twice, on the head and in the hand.
"""
import footballer
from footballer import BONES, ORDER, PLACE, Part, along, both, follow, grown, on
from footballer_clips import RATE, Clip, pose
from glb import File, sub, unit

COLOURS = {"Skin": "#E9AE84", "Hair": "#4A2F20", "Eyes": "#1B2440", "Teeth": "#FFFFFF", "ClothUpper": "#F0524F",
           "ClothLower": "#20365F", "Shoe": "#1B2440", "Misc": "#FFC93C"}
BORROWED = {"Shirt": "ClothUpper", "Shirt2": "Misc", "Trousers": "ClothLower", "Shoes": "Shoe", "Shoes2": "Teeth",
            "Misc": "Teeth"}


def borrowed(mesh):
    """Gives a footballer's part the visitor's colours, and returns it to be built on."""
    part = Part()
    part.mesh.parts = {BORROWED.get(name, name): shape for name, shape in mesh.parts.items()}
    return part


def body():
    part = borrowed(footballer.skin())
    both(lambda letter, place: part.tube([
        (place(0.11, 0.06, -0.01), 0.048, 0.052, "Skin", on("foot_" + letter)),
        (place(0.11, 0.14, -0.004), 0.052, 0.056, "Skin", on("shin_" + letter)),
        (place(0.11, 0.36, 0), 0.073, 0.077, "Skin", on("shin_" + letter))], 7))
    return part


def jumper():
    part = borrowed(footballer.shirt())

    def sleeve(letter, place):
        top, elbow, wrist = (place(*PLACE[bone]) for bone in ("arm_L", "forearm_L", "hand_L"))
        arm, forearm = "arm_" + letter, "forearm_" + letter
        part.tube([(wrist, 0.07, 0.073, "Misc", on(forearm)),
                   (along(elbow, wrist, 0.75), 0.08, 0.083, "ClothUpper", on(forearm)),
                   (elbow, 0.092, 0.094, "ClothUpper", follow(**{arm: 0.5, forearm: 0.5})),
                   (along(top, elbow, 0.6), 0.1, 0.102, "ClothUpper", on(arm))], 8, unit(sub(elbow, wrist)))
    both(sleeve)
    return part


def jeans():
    part = borrowed(footballer.trousers())

    def leg(letter, place):
        upper, shin = "leg_" + letter, "shin_" + letter
        part.tube([(place(0.11, 0.12, -0.004), 0.082, 0.088, "ClothLower", on(shin)),
                   (place(0.11, 0.34, 0), 0.096, 0.102, "ClothLower", on(shin)),
                   (place(0.113, 0.46, 0.004), 0.106, 0.114, "ClothLower", follow(**{upper: 0.5, shin: 0.5})),
                   (place(0.12, 0.56, 0.004), 0.12, 0.128, "ClothLower", on(upper))], 8)
    both(leg)
    return part


def skirt():
    part = Part()
    legs = follow(hips=0.2, leg_L=0.4, leg_R=0.4)
    part.tube([((0, 0.52, 0), 0, 0, "ClothLower", legs), ((0, 0.52, 0), 0.31, 0.28, "ClothLower", legs),
               ((0, 0.77, 0), 0.215, 0.168, "ClothLower", on("hips")),
               ((0, 0.88, 0), 0.2, 0.15, "ClothLower", on("hips"))], 12)
    return part


def cap():
    """Its place is the middle of its rim."""
    part = Part()
    part.tube([((0, y, 0), r, r, "Misc", None) for y, r in ((0, 0), (0, 0.43), (0.14, 0.39), (0.27, 0.24), (0.31, 0))], 12)
    part.blob("Misc", (0, 0.02, 0.42), (0.29, 0.03, 0.24), None, 10, 4)
    return part.mesh


SEATED = pose(move=(0, -0.28, -0.55), foot=(0.02, 0, -0.2, 0), spine=(-3, 0, 0), arm=(22, -6, 0), forearm=48)
BENT = pose(move=(0, -0.17, -0.34), turn=(24, 0, 0), spine=(12, 0, 0), head=(-20, 0, 0), foot=(0.02, 0, -0.2, 0),
            arm=(30, 4, 0), forearm=30)
STEP_BACK = pose(move=(0, -0.04, -0.12), foot_L=(0.02, 0, -0.2, 0), foot_R=(0.02, 0.07, -0.08, 15))
HOLD = pose(arm_R=(16, -8, 0), forearm_R=76)
REACH = pose(move=(0, -0.01, 0.05), spine=(7, 0, 0), chest=(0, 10, 0), arm_R=(62, -10, 0), forearm_R=30)
SIP = pose(spine=(-4, 0, 0), head=(-12, 0, 0), arm_R=(62, -14, -38), forearm_R=82)
AT_CAP = pose(head=(6, 0, -6), arm_R=(150, 16, 0), forearm_R=50)
WAVE = pose(head=(-8, 0, 0), arm_R=(160, 52, 0), forearm_R=10)
APART = pose(head=(-4, 0, 0), arm=(52, 6, 0), forearm=62)

CLIPS = {
    "sit_down": {0: pose(), 8: STEP_BACK, 16: BENT, 26: SEATED},
    "sit": {0: SEATED, 20: pose(SEATED, head=(0, 28, 0)), 36: pose(SEATED, head=(0, 28, 0)),
            58: pose(SEATED, head=(-4, -22, 0), chest=(-3, 0, 0)), 80: SEATED},
    "stand_up": {0: SEATED, 9: BENT, 16: STEP_BACK, 24: pose()},
    "take": {0: pose(), 8: pose(head=(6, 0, 0)), 18: REACH, 22: REACH, 32: HOLD, 40: HOLD},  # the cup comes at 20
    "drink": {0: HOLD, 14: SIP, 28: pose(SIP, head=(-22, 0, 0), arm_R=(72, -14, -38)), 40: SIP, 50: HOLD,
              60: pose(chest=(0, -14, 0), arm_R=(-32, 4, 0), forearm_R=50), 70: pose()},  # it goes at 60
    "applaud": {0: pose(), 10: AT_CAP, 17: WAVE, 23: pose(WAVE, arm_R=(160, 28, 0)), 29: WAVE, 38: AT_CAP, 96: pose()}
               | {frame: APART for frame in range(48, 90, 8)}  # the cap is in his hand from 10 to 38
               | {frame: pose(APART, arm=(56, -30, -25)) for frame in range(52, 88, 8)},
}


def slots():
    return {
        "body": {"skin": body()},
        "face": {f"face_{n}": borrowed(footballer.head(n)) for n in (1, 2, 3)}
                | {"beard": borrowed(footballer.head(1, has_beard=True))},
        "hair": {style: borrowed(footballer.hair(style)) for style in ("short", "crop", "quiff", "curls", "long", "bun")},
        "top": {"t_shirt": borrowed(footballer.shirt()), "jumper": jumper()},
        "legs": {"shorts": borrowed(footballer.trousers()), "jeans": jeans(), "skirt": skirt()},
        "feet": {"shoes": borrowed(footballer.shoes())},
    }


def save(folder):
    Part.is_far = True  # He is never seen from nearby.
    file = File()
    for name, tint in COLOURS.items():
        file.material(name, tint)
    figure, nodes = file.node("visitor"), {}
    for name, (parent, place) in BONES.items():
        nodes[name] = file.node(name, nodes.get(parent, figure), grown(sub(place, PLACE[parent]) if parent else place))
    bones = file.skin([nodes[name] for name in ORDER], [grown(PLACE[name]) for name in ORDER])
    geometry = file.node("visitor_geometry", figure)
    for name, variants in slots().items():
        slot = file.node(name, geometry)
        for variant, part in variants.items():
            for corners, _ in part.mesh.parts.values():
                corners[:] = [(grown(place), *rest) for place, *rest in corners]
            file.mesh(variant, part.mesh, slot, skin=bones)
    file.mesh("cap", cap(), file.node("cap_on_head", nodes["head"], (0, 0.53, 0)))
    file.mesh("held_cap", cap(), file.node("cap_in_hand", nodes["hand_R"], (0, -0.5, 0)))
    for name, poses in CLIPS.items():
        clip = Clip(BONES, poses)
        file.animation(name, RATE, {nodes[bone]: turns for bone, turns in clip.rotations.items()},
                       {nodes["hips"]: [grown(place) for place in clip.hips]})
    file.save(folder / "visitor.glb")

    file, cup = File(), Part()
    file.material("Cup", "#FFFFFF")
    file.material("Band", "#F0524F")
    file.material("Drink", "#8C5A3C")
    cup.tube([((0, y, 0), r, r, material, None) for y, r, material in (
        (-0.14, 0, "Cup"), (-0.14, 0.09, "Cup"), (-0.02, 0.105, "Band"), (0.12, 0.122, "Cup"), (0.22, 0.135, "Cup"),
        (0.2, 0.12, "Drink"), (0.2, 0, "Drink"))], 10)
    file.mesh("cup", cup.mesh)
    file.save(folder / "cup.glb")
    Part.is_far = False
