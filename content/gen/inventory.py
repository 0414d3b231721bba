"""The inventory's skin: slots, the signs engraved into empty ones, buttons, and the covers that tell an item's class."""

import math

import numpy as np

from gen import icons
from gen.drawing import controls, paint, style
from gen.drawing.style import BRONZE, GOLD, INK, Piece, between, diamond, mirrored, plaque, stroked

CELL = 48
GLOW = 6  # how far a cover's light reaches in from the rim

HINTS = {  # a slot's name: the sign of what belongs there
    "earleft": "earring", "earright": "earring", "neackle": "necklace", "ringleft": "ring", "ringRight": "ring",
    "helmet": "cap", "upper": "chest", "shoulder": "paw", "belt": "belt", "lower": "legs", "hand": "gloves",
    "feet": "boots", "sword": "blade", "shield": "shield",
    "Cosp_Helmet": "cap", "Cosp_Breast": "coat", "Cosp_Gloves": "gloves", "Cosp_Gloves2": "gloves",
    "Cosp_Wings": "wings", "Cosp_Fairy": "sprite", "Cosp_Tattoo": "flame", "Cosp_Talisman": "charm",
    "Cosp_Extra": "rune", "Cosp_Bag1": "bag", "Cosp_Bag2": "bag",
}
COVERS = {  # file: colour, and whether it has studs in its corners
    "magic": (style.RARITY["magic"], False),
    "unique": (style.RARITY["unique"], True),
    "upgrade": (style.RARITY["upgraded"], False),
    "upgradeset": (style.RARITY["upgraded"], True),
    "upgraderebirth": (style.RARITY["reverse"], False),
    "uniquerebirth": (style.RARITY["reverse"], True),
    "lair": ("#E8E070", False),
    "craft": ("#58C8B0", False),
    "event": ("#E8783C", False),
    "familar": ("#C89868", False),
    "cosplay": ("#E878B8", False),
    "soul": ("#78D8F0", True),
    "store": ("#E85858", False),
}


def _edge(piece):
    return piece.edge(lambda context: plaque(context, 0, 0, CELL, CELL, 4), 20)


def socket(top, bottom, metal, bright):
    """A slot: a rim of metal round a well that deepens towards the icon."""
    piece = Piece(CELL, CELL)
    edge = _edge(piece)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, top), (1, bottom)), between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 2.4) / 8, 0, 1) ** 1.5 * np.clip(1.15 - piece.v, 0, 1) * 0.75 * between(edge, 2.4))
    piece.light("#FFE2A8", between(edge, 2.8, 3.6) * paint.smooth(0.6, 1, piece.v) * 0.07)
    piece.bar(edge, 0.8, 2.5, metal, bright)
    return piece


def trash():
    piece = socket("#1C0907", "#38130E", BRONZE, 1.0)
    body = [(16.5, 19), (18, 36), (30, 36), (31.5, 19)]
    lid = [(13.5, 16), (34.5, 16)]
    handle = [(20.5, 15), (21.5, 12), (26.5, 12), (27.5, 15)]
    grooves = [(21.8, 22), (22.2, 31.5)], [(26.2, 22), (25.8, 31.5)]
    piece.raised(stroked(2.2, body, lid, handle, *grooves), icons.metal("#C8503C"))
    return piece.done(4)


def hint(glyph):
    """A sign without its colours, faint enough to leave the slot looking empty."""
    piece = Piece(CELL, CELL)
    icons.sign(piece, glyph, "white", 35)
    image = piece.done(2)
    image[..., :3] = image[..., :3].mean(-1, keepdims=True) * paint.rgb("#E8D0A8")
    return image * 0.3


def button(width, height, sign):
    return controls.button(width, height, "button", "normal", sign=sign)


def costume_sign(piece):
    """Points to the side on which the costumes open."""
    coat = Piece(*piece.size)
    icons.sign(coat, "coat", "red", 32)
    paint.place(piece.image, coat.image, 0, -5 * style.DETAIL)
    piece.raised(stroked(2, [(25, 37.5), (12.5, 37.5)], [(16, 34), (12, 37.5), (16, 41)]))


def chest_sign(piece):
    def body(context):
        context.move_to(10, 23)
        context.curve_to(10, 9, 38, 9, 38, 23)
        context.fill()
        context.rectangle(10, 24, 28, 13)
        context.fill()
    piece.raised(body, icons.metal("#7A4A22"))
    piece.raised(stroked(2, [(10.5, 23.5), (37.5, 23.5)], [(15.5, 15.5), (15.5, 36)], [(32.5, 15.5), (32.5, 36)]))
    piece.raised(lambda context: diamond(context, 24, 25, 9, 12))


def chest(size, halo=None):
    """A strongbox with bands of gold. With a halo it stands out over the world."""
    piece = Piece(size, size)

    def scaled(draw):
        def inside(context):
            context.scale(size / 80, size / 80)
            draw(context)
        return inside

    def wood(context):
        context.move_to(11, 39)
        context.curve_to(9, 21, 16, 16, 24, 16)
        context.line_to(56, 16)
        context.curve_to(64, 16, 71, 21, 69, 39)
        context.fill()
        context.rectangle(12, 40, 56, 25)
        context.fill()
    if halo:
        piece.fill(halo, np.clip(paint.blur(piece.mask(scaled(wood)), 3.5 * style.DETAIL) * 2.6, 0, 1) * 0.9)
    piece.raised(scaled(wood), icons.metal("#7A4A22"))
    piece.fill(INK, piece.mask(scaled(stroked(0.9, *([(13, y), (67, y)] for y in (24, 32, 48, 56))))) * 0.55)
    bands = [(11, 39.5), (69, 39.5)], [(12, 64), (68, 64)], [(22, 17), (21, 64)], [(58, 17), (59, 64)]
    piece.raised(scaled(stroked(4, *bands)))
    piece.raised(scaled(lambda context: plaque(context, 32, 32, 16, 20, 4)))
    piece.fill(INK, piece.mask(scaled(stroked(3, [(40, 40), (40, 46)]))))
    return piece.done()


def arrange_sign(piece):
    """An arrow down beside lines that grow shorter."""
    arrow = [(14, 13), (14, 35)], [(10, 30.5), (14, 35.5), (18, 30.5)]
    lines = [[(23, y), (end, y)] for y, end in ((14, 38), (21, 35), (28, 32), (35, 28))]
    piece.raised(stroked(2.8, *arrow, *lines))


def bag_sign(number):
    def sign(piece):
        bag = Piece(*piece.size)
        icons.sign(bag, "bag", "violet", 28)
        paint.place(piece.image, bag.image, -13 * style.DETAIL, 0)
        xs = [57 + 6 * (stroke - (number - 1) / 2) for stroke in range(number)]
        serifs = [[(xs[0] - 3, y), (xs[-1] + 3, y)] for y in (9.5, 22.5)]
        piece.raised(stroked(2.2, *serifs, *([(x, 10), (x, 22)] for x in xs)))
    return sign


def weight():
    piece = Piece(20, 20)

    def draw(context):
        for point in ((5.5, 7.5), (14.5, 7.5), (17.5, 18), (2.5, 18)):
            context.line_to(*point)
        context.fill()
        context.set_line_width(1.8)
        context.arc(10, 5, 2.6, 0, 2 * math.pi)
        context.stroke()
    piece.raised(draw, icons.metal(icons.TINTS["steel"]))
    return piece.done(4)


def padlock():
    """Lies over a magic bag that the character doesn't have."""
    piece = Piece(CELL, CELL)

    def draw(context):
        context.set_line_width(2.6)
        context.arc(24, 19, 5.5, math.pi, 0)
        context.line_to(29.5, 23)
        context.move_to(18.5, 19)
        context.line_to(18.5, 23)
        context.stroke()
        plaque(context, 15, 22, 18, 14, 1.5)
    piece.raised(draw, BRONZE)
    piece.fill(INK, piece.mask(stroked(2.4, [(24, 27), (24, 31)])))
    return piece.done(4)


def portrait_light(width=76, height=100):
    """Laid over the portrait: warm light from above, and shade in the corners."""
    piece = Piece(width, height)
    piece.fill("#FFC880", np.exp(-((piece.u - 0.5) / (0.16 + 0.3 * piece.v)) ** 2) * (1 - piece.v) ** 0.6 * 0.15)
    piece.fill("#000000", paint.smooth(0.8, 1.4, np.hypot(piece.u - 0.5, piece.v - 0.5) * 2) * 0.6)
    return piece.done(2)


def cover(colour, studded):
    """A coloured rim, and its light on the icon's edge."""
    piece = Piece(CELL, CELL)
    edge = _edge(piece)
    piece.fill(colour, np.clip(1 - (edge - 2.5) / GLOW, 0, 1) ** 1.5 * 0.5 * between(edge, 2.5))
    piece.bar(edge, 0.8, 2.5, icons.metal(colour))
    if studded:
        piece.raised(lambda context: mirrored(context, CELL, CELL, lambda c: diamond(c, 5, 5, 7, 7)), icons.metal(colour))
    return piece.done()


def make(out):
    skin = {
        "slot_bag": socket("#0E0A06", "#231910", BRONZE, 1.15).done(),
        "slot_equip": socket("#150B1A", "#2C1A34", GOLD, 0.9).done(),
        "slot_trash": trash(),
        "btn_arrow": button(38, CELL, costume_sign),
        "btn_chest": button(CELL, CELL, chest_sign),
        "btn_arrange": button(CELL, CELL, arrange_sign),
        "btn_close": controls.knob(32, "close", "normal"),
        "btn_bag1": button(88, 32, bag_sign(1)),
        "btn_bag2": button(88, 32, bag_sign(2)),
        "hint_locked": padlock(),
        "weight": weight(),
        "portrait_light": portrait_light(),
        **{f"hint_{slot}": hint(glyph) for slot, glyph in HINTS.items()},
    }
    for name, image in skin.items():
        out.app(f"UI/InventorySkin/{name}.png", paint.png(image))
    out.asset("UI/QelmExport/ChatNew/art/CHEST-UI.png", paint.png(chest(80, halo=INK)))
    out.asset("UI/CoInn/textures/strongbox.png", paint.png(chest(130)))
    for name, (colour, studded) in COVERS.items():
        out.asset(f"Assets/Nodes/Misc/Cover/{name}.png", paint.png(cover(colour, studded)))
