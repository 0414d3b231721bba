"""Movements from poses. A pose says only what differs from standing straight, or from the pose that it is added to:

  hips (side, up, ahead) in centimetres; turn, waist, chest, neck, head (pitch, yaw, roll) in degrees;
  arm (ahead, out, twist), elbow (bend, twist), wrist (bend, tilt), collar (up, ahead);
  foot (out, up, ahead) in centimetres and step (pitch, yaw, bend of the toes) in degrees.

Instead of bending an arm, a movement can place its hand from beginning to end:

  grip (out, up, ahead) in centimetres from between the shoulders; blade (up, out) in degrees, where a weapon points;
  pole (out, up, ahead) turns the elbow; second_hand (centimetres) lays the left hand on the right one's weapon.

Those of limbs end in _r or _l; "arms", "feet"... mean both. Limbs turn outwards on both sides, and a twisted arm inwards.
The legs follow from hips and feet.
"""

import numpy as np

from gen.figures.rotations import about, apply, euler, unit
from gen.figures.skeleton import (ANKLE_L, CHEST, COLLAR_L, ELBOW_L, HAND_L, HEAD, HIP_L, HIPS, KNEE_L, NECK,
                                  SHOULDER_L, SHOULDER_R, TOES_L, WAIST, WRIST_L, on_side)

RATE = 30  # keys a second
SPINE = {"turn": HIPS, "waist": WAIST, "chest": CHEST, "neck": NECK, "head": HEAD}
STAND = {name: (0, 0, 0) for name in (*SPINE, "hips", "second_hand", *(f"{part}_{side}" for side in "rl" for part in (
    "arm", "elbow", "wrist", "foot", "step", "collar", "grip", "blade", "pole")))}
BOTH = {"arms": "arm", "elbows": "elbow", "wrists": "wrist", "feet": "foot", "steps": "step", "collars": "collar"}


def pose(text):
    """"chest 6 0 2, arms 30": missing numbers are 0."""
    made = {}
    for part in text.split(","):
        name, *numbers = part.split()
        for channel in (BOTH[name] + "_r", BOTH[name] + "_l") if name in BOTH else (name,):
            made[channel] = [float(number) for number in numbers]
    return made


def full(*poses):
    """Poses added up."""
    made = {name: np.zeros(3) for name in STAND}
    for pose in poses:
        for name, value in pose.items():
            made[name] = made[name] + np.array((*value, 0, 0)[:3], float)
    return made


def through(keys, seconds, loop=False):
    """The way from pose to pose. `keys`: (share of the time, pose); a loop comes back to the first."""
    times = np.array([time for time, _ in keys], float)
    count = max(round(seconds * RATE), 4) + 1
    at = np.linspace(0, 1, count)
    moves = {}
    for name in keys[0][1]:
        values = np.array([pose[name] for _, pose in keys])
        if loop:
            times_round = np.concatenate([[times[-1] - 1], times, [1 + times[0], 1 + times[1 % len(times)]]])
            values = np.vstack([values[-1:], values, values[:1], values[1 % len(values):][:1]])
        else:
            times_round = times
        slopes = np.gradient(values, times_round, axis=0)
        if not loop:
            slopes[0] = slopes[-1] = 0
        i = np.clip(np.searchsorted(times_round, at, side="right") - 1, 0, len(times_round) - 2)
        span = (times_round[i + 1] - times_round[i])[:, None]
        t = ((at - times_round[i])[:, None] / span)
        moves[name] = ((2 * t ** 3 - 3 * t ** 2 + 1) * values[i] + (t ** 3 - 2 * t ** 2 + t) * span * slopes[i]
                       + (3 * t ** 2 - 2 * t ** 3) * values[i + 1] + (t ** 3 - t ** 2) * span * slopes[i + 1])
    return moves


def _limb(upper, lower, reach, ahead):
    """Turns of a leg's two bones, so that its end lies at `reach` and the knee looks `ahead`."""
    far = np.linalg.norm(reach, axis=-1, keepdims=True)
    far = np.clip(far, abs(upper - lower) + 1e-3, (upper + lower) * 0.9995)
    down = unit(reach)
    ahead = unit(ahead - (ahead * down).sum(-1, keepdims=True) * down)
    bend = (upper ** 2 + far ** 2 - lower ** 2) / (2 * upper * far)
    first = down * bend + ahead * np.sqrt(np.maximum(1 - bend ** 2, 0))
    second = unit(down * far - first * upper)
    side = np.cross(-down, ahead)
    frame = lambda bone: np.stack([side, -bone, np.cross(side, -bone)], -1)
    return frame(first), frame(second)


def _reach(skeleton, side, shoulder, grip, blade, pole):
    """Turns of upper arm, forearm and hand in the figure's space. The wrist bends as little as the weapon allows."""
    upper, lower, palm = skeleton.offsets[[*on_side(side, ELBOW_L, WRIST_L, HAND_L)]]
    wrist, along = grip, blade[..., 2]
    for _ in range(3):
        arm, forearm = (bone * (-1, 1, -1) for bone in _limb(-upper[1], -lower[1], wrist - shoulder, pole))
        across = unit(np.cross(forearm[..., 1] + 0.6 * blade[..., 1], along))
        hand = np.stack([across, np.cross(along, across), along], -1)
        wrist = grip - apply(hand, palm)
    return arm, forearm, hand


def _place_hands(skeleton, moves, turns, hips):
    rotations, places = skeleton.place(turns, hips)
    middle, cm = (places[SHOULDER_L] + places[SHOULDER_R]) / 2, skeleton.size / 100
    for side, letter in ((1, "r"), (-1, "l")):
        if moves[f"grip_{letter}"].any():
            grip = middle + moves[f"grip_{letter}"] * cm * (side * skeleton.build.shoulders, 1, skeleton.build.trunk)
            up, out, _ = moves[f"blade_{letter}"].T
            blade = about(1, side * out) @ about(0, -up)
        elif side < 0 and moves["second_hand"].any():
            grip = grip + blade[..., 2] * moves["second_hand"][:, :1] * cm
        else:
            continue
        collar, *arm = on_side(side, COLLAR_L, SHOULDER_L, ELBOW_L, WRIST_L)
        pole = (moves[f"pole_{letter}"] + (0.7, -0.8, -0.3)) * (side, 1, 1)
        bones = _reach(skeleton, side, places[arm[0]], grip, blade, pole)
        for joint, above, own in zip(arm, (rotations[collar], *bones), bones):
            turns[joint] = np.swapaxes(above, -1, -2) @ own


def joints(skeleton, moves):
    """Turns of every joint against its parent, and the hips' places, for each moment."""
    count, turns = len(moves["hips"]), {}
    cm = skeleton.size / 100
    for name, joint in SPINE.items():
        turns[joint] = euler(*moves[name].T)
    for side, letter in ((1, "r"), (-1, "l")):
        collar, shoulder, elbow, wrist = on_side(side, COLLAR_L, SHOULDER_L, ELBOW_L, WRIST_L)
        more = lambda part: moves[f"{part}_{letter}"].T
        up, ahead, _ = more("collar")
        turns[collar] = about(2, side * up) @ about(1, -side * ahead)
        ahead, out, twist = more("arm")
        turns[shoulder] = about(0, -ahead) @ about(2, side * out) @ about(1, -side * twist)
        bend, twist, _ = more("elbow")
        turns[elbow] = about(0, -bend) @ about(1, side * twist)
        bend, tilt, _ = more("wrist")
        turns[wrist] = about(2, -side * bend) @ about(0, -tilt)
    hips = skeleton.offsets[HIPS] + moves["hips"] * cm * (1, skeleton.build.legs, 1)
    for side, letter in ((1, "r"), (-1, "l")):
        hip, knee, ankle, toes = on_side(side, HIP_L, KNEE_L, ANKLE_L, TOES_L)
        out, up, ahead = moves[f"foot_{letter}"].T * cm
        pitch, yaw, bend = moves[f"step_{letter}"].T
        foot = about(1, side * yaw) @ about(0, pitch)
        rest = np.array([skeleton.offsets[hip][0], -skeleton.offsets[toes][1] + 0.018 * skeleton.size, -0.01])
        lowest = np.maximum(0.012 * skeleton.size - apply(foot, skeleton.offsets[toes])[:, 1] - rest[1],
                            0)  # toes stay above ground
        target = rest + np.stack([side * out, np.maximum(up, lowest), ahead], -1)
        start = hips + apply(turns[HIPS], skeleton.offsets[hip])
        facing = apply(about(1, side * yaw * 0.8 + moves["turn"][:, 1] * 0.3), np.array([0, 0.2, 1.0]))
        thigh, shin = _limb(-skeleton.offsets[knee][1], -skeleton.offsets[ankle][1], target - start, facing)
        for joint, above, own in ((hip, turns[HIPS], thigh), (knee, thigh, shin), (ankle, shin, foot)):
            turns[joint] = np.swapaxes(above, -1, -2) @ own
        turns[toes] = about(0, -bend)
    _place_hands(skeleton, moves, turns, hips)
    return {joint: np.broadcast_to(turn, (count, 3, 3)) for joint, turn in turns.items()}, hips
