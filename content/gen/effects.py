"""The effect bundles that things/effects.tsv and the client name, and the table of effects that models carry.

Hits and bursts are made for the middle of a body, what rises or lies on the ground for its feet. Whatever a skill starts
on somebody ends by itself: nobody stops it on other players.
"""

from gen.figures.skeleton import HEAD
from gen.fx import textures
from gen.fx.parts import FOREVER, Art, Bundle

FLASH = (0, 0.05, 0.16)
OUT_OF_BODY = 1.4  # metres towards the camera: a hit shows on the largest monster too


def flash(fx, element, size, start=0, at=0):
    """The moment of a hit: at its brightest in the first frame."""
    place = {"start": start, "at": at, "pull": max(OUT_OF_BODY, size * 0.5)}
    fx.board(f"+glow {element}", (0, 0.03, 0.16), size * 1.2, alpha=0.55, **place)
    fx.board(f"burst {element}", FLASH, size * 0.8, grow=size * 5, slow=0.2, spin=1.5, **place)


def sparks(fx, element, count, speed, shape="spark", size=(0.12, 0.22), **more):
    fx.particles(f"{shape} {element}", burst=count, speed=(speed * 0.4, speed), size=size,
                 **{"lasts": (0.3, 0.6), "gravity": 0.8} | more)


def motes(fx, look, life, rate, radius, size=(0.15, 0.3), speed=(1, 2.2), lasts=(0.6, 1), **more):
    """What rises from a disc on the ground."""
    fx.particles(look, life, rate=rate, radius=radius, cone=0, size=size, speed=speed, lasts=lasts,
                 **{"at": 0.1} | more)


def shockwave(fx, element, diameter, seconds=0.4, start=0, at=0):
    fx.ground(f"ring {element}", (0, seconds * 0.5, seconds * 0.5), diameter * 0.2, grow=diameter * 0.85 / seconds,
              start=start, at=at)


# ---- Hits

def hit(fx, tilt):
    flash(fx, "steel", 1.05)
    fx.board("slash steel", (0, 0.07, 0.16), (2.2, 2), grow=(7, 1), slow=0.25, tilt=tilt, pull=OUT_OF_BODY + 0.1)
    sparks(fx, "steel", 10, 6, lasts=(0.2, 0.4))
    sparks(fx, "blood", 8, 3.5, size=(0.14, 0.26), gravity=1.2)


def burst_fire(fx):
    fx.particles("cloud soot", burst=4, radius=0.3, speed=(0.3, 0.9), size=(0.7, 1), swell=1.9, gravity=-0.25,
                 lasts=(0.6, 0.9), alpha=0.45, start=0.1)
    fx.particles("blaze fire", burst=12, radius=0.3, speed=(0.8, 2), size=(0.8, 1.3), swell=0.6, gravity=-0.5,
                 lasts=(0.35, 0.65))
    flash(fx, "fire", 1.9)
    sparks(fx, "fire", 16, 5, gravity=0.25, lasts=(0.5, 0.9))


def burst_frost(fx):
    fx.particles("cloud frost", burst=5, radius=0.3, speed=(0.6, 1.4), size=(0.7, 1), swell=1.8, lasts=(0.4, 0.7),
                 alpha=0.45)
    flash(fx, "frost", 1.8)
    fx.board("ring frost", (0, 0.08, 0.22), 0.6, grow=11, slow=0.35, pull=OUT_OF_BODY)
    sparks(fx, "frost", 14, 4.5, "shard", (0.25, 0.5))


def burst_bolt(fx):
    flash(fx, "storm", 1.6)
    fx.board("arcs storm", (0, 0.28, 0.14), 2.6, fps=18, pull=OUT_OF_BODY)
    fx.board("lightning storm", (0, 0.16, 0.14), (2, 4.4), at=2.05, fps=16, rotateOnlyY=True)
    sparks(fx, "storm", 14, 6, "star", (0.2, 0.35))


def burst_dark(fx):
    fx.particles("cloud dark", 0.4, burst=5, rate=14, radius=0.45, speed=(0.2, 0.7), size=(0.6, 0.9), swell=1.6,
                 gravity=-0.15, lasts=(0.5, 0.8), alpha=0.6)
    fx.board("swirl dark", (0.05, 0.45, 0.3), 2.8, grow=-2, spin=-8, pull=OUT_OF_BODY - 0.1)
    flash(fx, "dark", 1.3)
    fx.particles("spark poison", 0.5, rate=26, radius=0.6, speed=(0, 0.3), gravity=0.25, lasts=(0.5, 0.8))


# ---- Casting and flights

def cast(fx, element):
    times, hands = (0.15, 1.5, 0.25), (0, 0.3, 0.55)
    fx.ground(f"runes {element}", times, 2.5, spin=1.4)
    fx.board(f"swirl {element}", times, 0.7, grow=0.3, spin=9, at=hands, pull=0.2)
    fx.board(f"+star {element}", times, 0.8, grow=0.35, spin=-2, at=hands, pull=0.25)
    motes(fx, f"star {element}", 1.6, 16, 1, at=-0.8, speed=(0.8, 1.6), follow=True)


def fly_bolt(fx):
    fx.values |= {"velocity": 20, "life0": 4}
    fx.mesh("tail", "glow storm", (0, 0, 0), 2, grow=1.5)
    fx.board("+glow storm", (0, 0, 0), 1.4, pull=0, alpha=0.5)
    fx.board("arcs storm", (0, 0, 0), 1.7, fps=24, spin=6, pull=0.1)
    fx.board("star white", (0, 0, 0), 1, spin=-9, pull=0.2)
    fx.particles("star storm", 0, per_metre=7, most=40, radius=0.16, speed=(0.2, 1), size=(0.2, 0.42),
                 lasts=(0.15, 0.3))


def fly_arrow(fx):
    fx.values |= {"velocity": 30, "life0": 4}
    fx.mesh("arrow", "solid", (0, 0, 0), 1.3)
    fx.mesh("thin_tail", "glow steel", (0, 0, 0), 2.2, grow=3)
    fx.board("+star steel", (0, 0, 0), 0.5, pull=0.1)


# ---- On a body

def heal(fx):
    fx.ground("runes life", (0.12, 0.7, 0.45), 2.2, spin=-1.2)
    fx.mesh("column", "streaks life", (0.12, 0.6, 0.5), (0.7, 1.4), grow=(0, 1.4), spin=2, scroll=0.9, alpha=0.5)
    fx.board("+glow life", (0.1, 0.1, 0.6), 2.4, at=1, alpha=0.35)
    motes(fx, "cross life", 0.8, 12, 0.7, size=(0.35, 0.55), swell=0.7, at=0.4, follow=True)
    fx.comet("star life", 1, 0.75, 2, 1.6)


def aura(fx):
    shockwave(fx, "fire", 3.6)
    fx.mesh("funnel", "streaks fire", (0.06, 0.4, 0.4), (0.55, 1.2), grow=(0.2, 1.5), spin=3, scroll=1.8, alpha=0.6)
    fx.board("+glow holy", (0.05, 0.1, 0.4), 2.2, at=1, alpha=0.35)
    motes(fx, "chevron holy", 0.6, 12, 0.65, size=(0.3, 0.45), speed=(1.8, 2.8), swell=0.7, at=0.3, follow=True)


def aura_shell(fx):
    shockwave(fx, "arcane", 3)
    fx.mesh("dome", "mesh_of_light arcane", (0.15, 0.7, 0.45), (0.95, 1.15), grow=0.06, spin=1.2, at=0.95, alpha=0.7)
    fx.board("ring arcane", (0.15, 0.6, 0.4), (2, 2.3), grow=0.12, at=0.97, pull=0.7, alpha=0.7)
    fx.particles("star arcane", 0.8, rate=14, radius=1.1, speed=(0, 0.2), size=(0.25, 0.45), at=1, follow=True)


def aura_wind(fx):
    fx.ground("swirl wind", (0.1, 0.6, 0.4), 2.6, spin=8, alpha=0.8)
    fx.mesh("ribbons", "glow wind", (0.1, 0.6, 0.4), (0.8, 0.9), grow=(0, 1), spin=-11)
    motes(fx, "feather wind", 0.6, 12, 0.7, size=(0.2, 0.32), swell=0.7, follow=True)


def pillar(fx, element, seconds, height):
    """A column of light from a turning circle."""
    times = (0.12, seconds, 0.6)
    shockwave(fx, element, 6, 0.55)
    fx.ground(f"runes {element}", times, 3.2, spin=1.1)
    fx.mesh("column", f"streaks {element}", times, (0.85, height * 0.6), grow=(-0.08, height * 0.3), spin=2.5,
            scroll=1.1, alpha=0.85)
    fx.mesh("funnel", f"+streaks {element}", times, (1.05, 1), spin=-2, scroll=1.6, alpha=0.5)
    fx.board(f"+glow {element}", (0.05, 0.15, 0.7), 3.4, at=1.1, alpha=0.35, pull=1.2)


def level_up(fx):
    pillar(fx, "holy", 1.5, 6)
    for phase in (0, 180):
        fx.comet("star holy", 1.5, 1.05, 2, 1.3, phase, size=(0.3, 0.45))
    motes(fx, "chevron holy", 1.3, 9, 0.8, size=(0.35, 0.55), speed=(2.2, 3.4), swell=0.6)
    flash(fx, "holy", 2.2, start=1.45, at=3)
    sparks(fx, "holy", 36, 4.5, "star", (0.25, 0.45), start=1.45, at=3, lasts=(0.7, 1.2), gravity=0.45)


def promote(fx):
    pillar(fx, "fire", 1.3, 4.5)
    fx.mesh("ribbons", "glow holy", (0.15, 1.2, 0.5), (1.15, 2.2), grow=(0, 0.5), spin=-6)
    fx.board("star holy", (0.25, 1, 0.5), 1.2, grow=0.9, spin=0.8, at=2.6, start=0.2)
    motes(fx, "spark holy", 1.4, 30, 1.2, size=(0.08, 0.16), speed=(1.5, 3.5))


def warp(fx):
    pillar(fx, "arcane", 0.7, 6)
    fx.mesh("ribbons", "glow white", (0.08, 0.6, 0.4), (1.1, 1.6), grow=(-0.6, 2.6), spin=-12)
    motes(fx, "star arcane", 0.9, 34, 1, speed=(2.5, 5.5), lasts=(0.4, 0.8))


def revive(fx):
    pillar(fx, "white", 1.2, 6)
    fx.board("star holy", (0.3, 0.6, 0.6), (2.2, 3), at=2.6, alpha=0.9)
    motes(fx, "feather white", 1.2, 13, 1.4, size=(0.25, 0.4), speed=(-1.5, -0.8), lasts=(1.1, 1.6), swell=0.8, at=3)
    fx.comet("star holy", 1.3, 0.9, 1.8, 1.2)


# ---- On the ground; the sizes are those of the skills' areas

def ground_ring(fx):
    fx.ground("snowflake frost", (0.12, 1.1, 0.7), 10, alpha=0.85)
    shockwave(fx, "frost", 11, 0.35)
    fx.mesh("ice", "solid", (0.03, 0.16, 0), (3.2, 0.5), grow=(7.4, 8.5), start=0.05)
    fx.mesh("ice", "solid", (0, 0.85, 0.45), (4.6, 2.1), grow=(0, -0.25), start=0.22)
    flash(fx, "frost", 3.2, at=0.7)
    motes(fx, "cloud frost", 0.8, 12, 4.4, size=(1.2, 2), speed=(0.2, 0.6), swell=1.6, alpha=0.3, at=0.5)
    fx.particles("shard frost", burst=40, radius=4.2, cone=30, speed=(2.5, 6), size=(0.4, 0.8), gravity=0.9,
                 lasts=(0.6, 1), start=0.18)
    motes(fx, "star white", 1.3, 22, 4.8, size=(0.45, 0.8), speed=(0.3, 1))


def fire_rain(fx):
    fx.ground("cloud soot", (0.3, 1.5, 0.8), 14, alpha=0.5)
    fx.ground("runes fire", (0.1, 1.3, 0.5), 12.6, spin=0.25, alpha=0.8)
    for index in range(7):
        x, z = textures.polar(0.8 + 3.9 * (index / 6) ** 0.6, index * 2.4)
        start = index * 0.16
        falling(fx, (x, 0.3, z), 0.26, 1.2, start)
        fx.board("blaze fire", (0, 0.16, 0.3), 2.2, grow=11, slow=0.45, spin=1, at=(x, 0.8, z), start=start + 0.26,
                 pull=1.6)
    fx.particles("flame fire", 1.2, rate=34, radius=5.2, cone=0, speed=(0.3, 1.2), size=(1.2, 2), swell=0.5,
                 lasts=(0.5, 0.8), at=0.8, start=0.25)
    motes(fx, "spark fire", 1.5, 36, 5.5, size=(0.1, 0.2), speed=(1.5, 4), start=0.25)


def falling(fx, place, seconds, size, start=0, height=8):
    """A ball of fire that comes down at the place."""
    x, y, z = place
    motion = {"at": (x, y + height, z), "velocity": [0, -height / seconds, 0], "start": start}
    fx.mesh("tail", "glow fire", (0.04, seconds - 0.04, 0), size * 4.2, turn=(90, 0, 0), **motion)
    fx.board("blaze fire", (0.04, seconds - 0.04, 0), size * 1.7, spin=7, pull=size, **motion)


def quake(fx):
    fx.ground("cloud soot", (0.05, 1.2, 0.7), 11, alpha=0.55)
    fx.ground("cracks fire", (0.05, 1.1, 0.7), 12.5)
    shockwave(fx, "dust", 13, 0.45)
    fx.mesh("rocks", "solid", (0, 0.14, 0), (2.4, 0.3), grow=(6, 11))
    fx.mesh("rocks", "solid", (0, 0.8, 0.4), (3.25, 1.85), grow=(0, -0.4), start=0.13)
    flash(fx, "steel", 3, at=0.6)
    fx.particles("cloud dust", burst=14, radius=4, cone=70, speed=(1, 2.6), size=(1.3, 2.1), swell=1.9,
                 lasts=(0.8, 1.3), at=0.7, alpha=0.55)
    fx.particles("pebble dust", burst=32, radius=3.2, cone=35, speed=(4, 8), size=(0.18, 0.45), swell=0.9, gravity=1.5,
                 lasts=(0.6, 1))


def falling_star(fx):
    lands = 0.3
    falling(fx, (0, 0.5, 0), lands, 2.8, height=13)
    fx.ground("cloud soot", (0.05, 1.4, 0.8), 15, alpha=0.7, start=lands)
    fx.ground("cracks fire", (0.03, 1.2, 0.8), 15, start=lands)
    shockwave(fx, "fire", 17, 0.5, start=lands)
    fx.mesh("funnel", "streaks fire", (0, 0.15, 0.35), (1.5, 3.6), grow=(11, -3), scroll=2, start=lands, alpha=0.8)
    fx.particles("cloud soot", 0.5, rate=16, radius=1.6, cone=25, speed=(1.5, 3), size=(1.8, 2.6), swell=1.8,
                 lasts=(0.9, 1.4), at=1.2, alpha=0.5, start=lands + 0.15)
    fx.particles("blaze fire", 0.4, burst=16, rate=16, radius=1.8, cone=55, speed=(2, 5.5), size=(2.4, 3.8), swell=0.7,
                 lasts=(0.5, 0.9), at=1.6, start=lands)
    flash(fx, "fire", 7, start=lands, at=1.3)
    fx.particles("spark fire", burst=50, radius=1, cone=60, speed=(5, 12), size=(0.15, 0.3), gravity=1,
                 lasts=(0.8, 1.4), start=lands)


def sanctuary(fx):
    times = (0.25, 1.5, 0.7)
    fx.ground("runes holy", times, 16.5, spin=0.2, alpha=0.85)
    shockwave(fx, "life", 16, 0.7)
    fx.mesh("column", "streaks holy", times, (7.6, 3.2), spin=0.3, scroll=0.6, alpha=0.75)
    fx.mesh("column", "+streaks holy", times, (1, 7), spin=2, scroll=1, alpha=0.5)
    motes(fx, "cross life", 1.7, 22, 7, size=(0.6, 1), swell=0.7, lasts=(0.9, 1.3))
    motes(fx, "star holy", 1.7, 26, 7.4, size=(0.5, 0.9))


def aim(fx):
    fx.ground("runes arcane", (0.12, 0, 0.12), 3.6, spin=0.9)
    fx.mesh("column", "streaks arcane", (0.12, 0, 0.12), (0.22, 2.6), spin=3, scroll=1, alpha=0.7)


def pointer(fx):
    fx.ground("ring arcane", (0.12, 0, 0.12), 1)
    fx.board("flame arcane", (0.12, 0, 0.12), (0.7, 1), fps=10, pull=0, at=0.45, rotateOnlyY=True, onGround=True)


# ---- At the anvil

def anvil_ok(fx):
    shockwave(fx, "holy", 5)
    fx.mesh("funnel", "streaks holy", (0.05, 0.8, 0.5), (0.6, 3), spin=2, scroll=1.4, at=0.6, alpha=0.6)
    for start in (0, 0.3, 0.6):
        flash(fx, "holy", 1.6 + start * 1.5, start=start, at=1.3)
        fx.particles("star holy", burst=18, cone=55, speed=(2.5, 5.5), size=(0.18, 0.38), gravity=0.8, lasts=(0.6, 1),
                     at=1.2, start=start)


def anvil_fail(fx):
    flash(fx, "blood", 2, at=1.2)
    fx.particles("cloud soot", 0.9, burst=4, rate=10, radius=0.3, cone=18, speed=(0.7, 1.5), size=(0.7, 1.1), swell=2.2,
                 lasts=(0.9, 1.4), at=1.2, alpha=0.7)
    sparks(fx, "white", 12, 4, "shard", (0.2, 0.35), at=1.2, gravity=1.3)
    sparks(fx, "fire", 16, 3, at=1.2, lasts=(0.6, 1))


# ---- Worn, and above heads. These last until they are stopped.

def blade(fx, element):
    """On a weapon's plane, whose size is 1 by 1 here."""
    fx.board(f"blade_glow {element}", FOREVER, (2.4, 1), fps=11, alpha=0.5)
    fx.board(f"+blade_glow {element}", FOREVER, (0.26, 1), fps=13, alpha=0.45)
    fx.nodes[-1]["rot"] = [0, 90, 0]  # so that it shows from the edge too


def blade_tail(fx, element):
    fx.particles(f"spark {element}", 0, rate=12, per_metre=5, most=24, radius=0.4, speed=(0, 0.25), size=(0.06, 0.12),
                 gravity=-0.1, lasts=(0.4, 0.8))


def wrist(fx, element):
    fx.board(f"+glow {element}", FOREVER, 0.5, pull=0.12, alpha=0.7)
    fx.particles(f"flame {element}", 0, rate=16, radius=0.05, speed=(0, 0.15), size=(0.18, 0.28), gravity=-0.2,
                 lasts=(0.25, 0.45), alpha=0.85)


def twinkle(fx, element, rate, radius, shape="star", gravity=0, at=0):
    fx.particles(f"{shape} {element}", 0, rate=rate, radius=radius, speed=(0, 0.2), size=(0.1, 0.2), gravity=gravity,
                 lasts=(0.5, 1), at=at)


def clan_rank(fx, element):
    fx.board(f"+glow {element}", FOREVER, 1.4, alpha=0.5)
    fx.board(f"ring {element}", FOREVER, 1.2, alpha=0.7)


def emblem_star(fx):
    image = fx.art.file(f"Fx/Tex/{fx.name}", ".png", lambda: textures.mark(textures.compass_star, "holy", "#24406E"))
    fx.board("+glow holy", FOREVER, 1.1, at=0.32, pull=0, alpha=0.35)  # above the clan's name too
    fx.board(image, FOREVER, 0.6, at=0.32, pull=0.1)
    twinkle(fx, "holy", 3, 0.3, at=0.32)


def embers(fx):
    fx.particles("flame fire", 0, rate=9, radius=0.3, speed=(0, 0.2), size=(0.3, 0.55), gravity=-0.15, lasts=(0.4, 0.7))
    fx.particles("spark fire", 0, rate=9, radius=0.5, speed=(0.1, 0.5), size=(0.05, 0.1), gravity=-0.12,
                 lasts=(0.9, 1.5))


MARK_HEIGHT = 1.45  # over the name


def quest_mark(fx, sign, element):
    image = fx.art.file(f"Fx/Tex/{fx.name}", ".png", lambda: textures.mark(sign, element))
    if element == "holy":
        fx.board("glow holy", FOREVER, 2, at=MARK_HEIGHT, pull=0, alpha=0.4)
        fx.particles("star holy", 0, rate=4, radius=0.6, speed=(0, 0.2), size=(0.25, 0.45), lasts=(0.6, 1),
                     at=MARK_HEIGHT, follow=True)
    fx.board(image, FOREVER, 1.5, at=MARK_HEIGHT, pull=0.1)


def shop_mark(fx, sign, field):
    image = fx.art.file(f"Fx/Tex/{fx.name}", ".png", lambda: textures.mark(sign, "holy", field))
    fx.board(image, FOREVER, 1, at=MARK_HEIGHT - 0.25, pull=0.1)


def genie(fx):
    fx.mesh("gem", "solid", FOREVER, 0.27, spin=2, at=1.4)
    fx.mesh("ribbons", "glow life", FOREVER, (0.45, 0.7), spin=-4, at=1.02)
    fx.particles("star life", 0, rate=5, radius=0.3, speed=(0, 0.2), size=(0.12, 0.22), lasts=(0.5, 0.9), at=1.4,
                 follow=True)


PLAIN = (burst_fire, burst_frost, burst_bolt, burst_dark, fly_bolt, fly_arrow, heal, aura, aura_shell, aura_wind,
         level_up, promote, warp, revive, ground_ring, fire_rain, quake, falling_star, sanctuary, aim, pointer,
         anvil_ok, anvil_fail, embers, emblem_star)
BUNDLES = {write.__name__: (write,) for write in PLAIN} | {
    "hit": (hit, 0.6),
    "hit_back": (hit, -0.75),
    "cast": (cast, "arcane"),
    "cast_holy": (cast, "holy"),
    "glow": (blade, "fire"),
    "glow_tail": (blade_tail, "fire"),
    **{f"glow_{element}": (blade, element) for element in ("frost", "storm", "poison")},
    **{f"glow_{element}_tail": (blade_tail, element) for element in ("frost", "storm", "poison")},
    "70302_new_myne_all": (wrist, "fire"),
    "70302_new_myne_allg": (wrist, "life"),
    "70302_new_myne_allx": (wrist, "frost"),
    "70302_new_myne_allv": (wrist, "dark"),
    "70302_new_myne_allplus": (twinkle, "holy", 6, 0.15),
    "70302_new_myne_allpluss": (twinkle, "arcane", 10, 0.22),
    "70302_new_myne_allplusss": (twinkle, "white", 10, 0.22),
    "lantern_dust": (twinkle, "holy", 6, 0.07),
    "tide_spray": (twinkle, "arcane", 7, 0.16),
    "z_spread_my_wings_j": (twinkle, "white", 8, 0.7, "feather", 0.06),
    **{f"clan_rank_{rank}": (clan_rank, element)
       for rank, element in enumerate(("holy", "fire", "dark", "frost", "life"), 1)},
    "quest_first": (quest_mark, textures.exclamation, "holy"),
    "quest_second": (quest_mark, textures.question, "white"),
    "quest_third": (quest_mark, textures.question, "holy"),
    "shop_mark": (shop_mark, textures.scales, "#5E4424"),
    "shop_mark_inn": (shop_mark, textures.house, "#2F5A34"),
    "shop_mark_weapon": (shop_mark, textures.sword, "#3A4656"),
    "shop_mark_armor": (shop_mark, textures.shield, "#28508A"),
    "shop_mark_potion": (shop_mark, textures.flask, "#8E2420"),
    "shop_mark_jewel": (shop_mark, textures.jewel, "#5A2C78"),
    "genie_alllll": (genie,),
}
PLUG_TABLE = {
    "type": "QelFxPlugTable",
    "entries": [
        {"plug": "cinder_golem",
         "parts": [{"bundle": "fx\\embers.fxb", "refIndex": 2, "offsetPos": [0, 0.3, 0], "scale": 1.4}]},
        {"plug": "wing_gull", "parts": [{"bundle": "fx\\z_spread_my_wings_j.fxb"}]},
        {"plug": "fairy_lantern", "parts": [{"bundle": "fx\\lantern_dust.fxb", "refIndex": 3}]},
        {"plug": "talisman_tide", "parts": [{"bundle": "fx\\tide_spray.fxb"}]},
        {"plug": "emblem_star", "parts": [{"bundle": "fx\\emblem_star.fxb", "refIndex": HEAD}]},
    ],
    "looks": [{"lookId": 4104, "plug": "cinder_golem"}],
}


def make(out):
    art = Art()
    for name, (write, *arguments) in BUNDLES.items():
        bundle = Bundle(art, name)
        write(bundle, *arguments)
        out.asset(f"Fx/Bundles/root/{name}.prefab", bundle.template())
    for path, data in art.files.items():
        out.asset(path, data)
    out.asset("Fx/Tex/fx_particle_0809aprint_p_0809sprint_p_0000.png",
              textures.coloured("spark", "white"))  # the sprint trail's
    out.asset("Fx/QelFxPlugTable.asset", PLUG_TABLE)
