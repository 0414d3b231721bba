"""The names under which the client asks for movements, and which clip answers to each."""

FPS = 30
ACTS = ("BREATH_A", "ATTACK_A0", "ATTACK_A1", "BREATH_B", "ATTACK_B0", "ATTACK_B1")
ONE_HAND, TWO_HANDS = (32, 33, 34, 32, 36, 33), (50, 51, 52)
WEAPONS = {  # standing ready, first and second blow; then the same for the heavier kind, where that differs
    "SWORD": ONE_HAND, "DAGGER": (38, 39, 40), "DUAL": (44, 45, 46), "SWORD2H": TWO_HANDS, "BLUNT": ONE_HAND,
    "BLUNT2H": TWO_HANDS, "AXE": ONE_HAND, "SPEAR": (74, 75, 76), "POLEARM": (74, 76, 75), "NAKED": (86, 87, 88),
    "SHIELD": (32, 99, 88)}
SKILLS = {"AXE": (36, 33, 34, 131), "DAGGER": (39, 40), "DUAL": (45, 46), "BLUNT": (36, 33, 34, 131),
          "POLEARM": (76, 75), "SPEAR": (75, 76), "SWORD": (36, 34, 39, 131), "AXE2H": (51, 52), "SWORD2H": (51, 52)}
NUMBERED = {"STRUCK{}": (4, 5, 6), "SPELLMAGIC{}_A": (16, 18, 20, 22, 22), "SPELLMAGIC{}_B": (17, 19, 21, 23, 23),
            "GREETING{}": (104, 105, 106), "WAR_CRY{}": (107, 108, 106, 107, 108)}
OTHERS = {
    0: ("BREATH",), 1: ("WALK",), 2: ("RUN",), 3: ("WALK_BACKWARD",), 7: ("GUARD",), 8: ("DEAD_NEATLY", "DEAD_ROLL"),
    9: ("DEAD_KNOCKDOWN",), 11: ("SITDOWN",), 12: ("SITDOWN_BREATH",), 13: ("STANDUP",),
    36: ("ATTACK_WITH_WEAPON_WHEN_MOVE",), 87: ("ATTACK_WITH_NAKED_WHEN_MOVE",),
    26: ("SHOOT_ARROW_A", "SHOOT_QUARREL_A", "SHOOT_JAVELIN_A", "BOW_ATTACK_B0"),
    27: ("SHOOT_ARROW_B", "SHOOT_QUARREL_B", "SHOOT_JAVELIN_B", "BOW_ATTACK_B1"),
    92: ("BOW_BREATH", "CROSS_BOW_BREATH", "LAUNCHER_BREATH", "BOW_BREATH_B")}


def _all():
    """(state, number of its clip)"""
    for number, states in OTHERS.items():
        yield from ((state, number) for state in states)
    for name, numbers in NUMBERED.items():
        yield from ((name.format(place), number) for place, number in enumerate(numbers))
    for weapon, numbers in WEAPONS.items():
        yield from ((f"{weapon}_{act}", numbers[place % len(numbers)]) for place, act in enumerate(ACTS))
    for weapon, numbers in SKILLS.items():
        yield from ((f"SKILL_{weapon}{place}", number) for place, number in enumerate(numbers))


def manifest(race, clips):
    """What the client knows of each state: its clip, how long it lasts and when it strikes, in frames."""
    known = {int(clip.name.split("_")[0]): (clip.seconds * FPS, clip.loops, clip.strike) for clip in clips}
    rows = []
    for state, number in _all():
        frames, loops, strike = known[number]
        rows.append({"name": "ANI_" + state, "index": number, "start": 0, "end": round(frames), "fps": FPS,
                     "blend": 0.15 if strike else 0.25, "strike0": round(frames * strike), "strike1": 0, "loop": loops})
    return {"id": race, "clipCount": len(rows), "clips": rows}
