"""The pictures of the bars round the screen: shortcuts, the command bar's buttons, notice bars and the map's markers."""

import numpy as np

from gen import icons
from gen.drawing import controls, paint, style
from gen.drawing.style import GOLD, INK, Piece, between, plaque
from gen.ornate import AMBER, BONE, CRIMSON, MOSS, NAVY, STEEL, UMBER, Medallion

SHEET = "UI/ElCmd/textures/hud_icons"
PLUM = ("#8B52B8", "#45245F", "#150A1E")
PAPER, LEATHER, WOOD = icons.metal("#E2CFA0"), icons.metal("#9A6234"), icons.metal("#7A5630")
RED, GREEN, BLUE = icons.metal("#C8402E"), icons.metal("#5FA046"), icons.metal("#4C92E0")
WHITE = icons.metal("#EEEADC")

# A sign is its shapes from back to front: metal, roundness, path as in things/signs.txt. Without a metal it is ink.
SIGNS = {
    "quest": [
        (PAPER, 5, "M24,16 L72,16 72,80 24,80 Z"),
        (LEATHER, 4, "S11 M20,16 L76,16 M20,80 L76,80"),
        (RED, 3, "M42,28 L54,28 51.5,55 44.5,55 Z O48,64,5.5"),
    ],
    "shop": [
        (BLUE, 4, "M28,20 L68,20 86,42 48,84 10,42 Z"),
        (WHITE, 2, "M40,23 L56,23 63,40 33,40 Z"),
        (None, 0, "=S1.5 M48,42 L85,42 M64,42 L48,82 M57,21 L64,42"),
    ],
    "daily": [
        (RED, 4, "M19,46 L77,46 77,84 19,84 Z"),
        (RED, 4, "M13,32 L83,32 83,47 13,47 Z"),
        (GOLD, 3, "M42,32 L54,32 54,84 42,84 Z"),
        (GOLD, 3, "=S6 M48,30 C54,8 76,10 68,24 C64,29 56,30 48,30"),
    ],
    "event": [
        (PAPER, 4, "M15,22 L81,22 81,84 15,84 Z"),
        (RED, 4, "M15,20 L81,20 81,38 15,38 Z"),
        (STEEL, 3, "=S7 M64,12 L64,26"),
        (RED, 3, "M48,43 L53,55 66,56 56,64 59,77 48,70 37,77 40,64 30,56 43,55 Z"),
    ],
    "mail": [
        (WHITE, 4, "M10,24 L86,24 86,74 10,74 Z"),
        (None, 0, "=S2 M85,26 L48,55 M85,72 L60,46"),
        (RED, 5, "O48,54,9"),
    ],
    "commands": [
        (BONE, 4, "S10 M38,24 L78,24 M38,48 L78,48 M38,72 L78,72"),
        (GOLD, 5, "O19,24,7 O19,48,7 O19,72,7"),
    ],
    "hide": [
        (GOLD, 4, "S11 M46,24 L24,48 46,72 M72,24 L50,48 72,72"),
    ],
    "show": [
        (GOLD, 4, "S11 M50,24 L72,48 50,72 M24,24 L46,48 24,72"),
    ],
    "rank": [
        (GOLD, 2, "=S5 M68,22 C90,18 86,46 62,50"),
        (GOLD, 3, "M43,54 L53,54 55,74 68,78 68,86 28,86 28,78 41,74 Z"),
        (GOLD, 9, "M26,12 L70,12 C72,44 62,60 48,60 C34,60 24,44 26,12 Z"),
    ],
    "bag": [
        (LEATHER, 3, "S6 M36,24 C36,6 60,6 60,24"),
        (LEATHER, 10, "M22,26 L74,26 C86,56 86,86 72,86 L24,86 C10,86 10,56 22,26 Z"),
        (WOOD, 5, "M20,22 L76,22 C80,46 68,56 48,58 C28,56 16,46 20,22 Z"),
        (GOLD, 3, "M41,48 L55,48 55,66 41,66 Z"),
    ],
    "hero": [
        (STEEL, 10, "M48,10 C70,10 76,28 76,46 L76,76 56,88 40,88 20,76 20,46 C20,28 26,10 48,10 Z"),
        (None, 0, "M27,42 L69,42 67,53 54,55 54,87 42,87 42,55 29,53 Z"),
        (GOLD, 3, "M44,4 L52,4 53,38 48,48 43,38 Z"),
    ],
    "skill": [
        (BLUE, 3, "M6,26 L90,26 90,82 6,82 Z"),
        (PAPER, 5, "=M48,26 C58,16 72,16 84,20 L84,74 C72,70 58,70 48,78 Z"),
        (None, 0, "S2 M48,26 L48,77"),
        (None, 0, "=S2.5 M57,35 L76,32 M57,47 L76,44 M57,59 L76,56"),
    ],
    "map": [
        (PAPER, 4, "M8,22 L34,14 62,24 88,16 88,74 62,84 34,74 8,82 Z"),
        (None, 0, "S1.2 M34,15 L34,73 M62,25 L62,83"),
        (GREEN, 2, "S5 M18,66 C30,40 44,70 58,48"),
        (RED, 2, "S6 M64,32 L78,46 M78,32 L64,46"),
    ],
    "trade": [
        (GOLD, 4, "M14,24 L58,24 58,10 86,31 58,52 58,38 14,38 Z"),
        (STEEL, 4, "M82,60 L38,60 38,46 10,67 38,88 38,74 82,74 Z"),
    ],
    "stall": [
        (WOOD, 2, "=S6 M76,36 L76,84"),
        (LEATHER, 4, "M14,64 L82,64 82,86 14,86 Z"),
        (WHITE, 4, "M20,12 L76,12 90,44 6,44 Z"),
        (RED, 3, "=M65,12 L76,12 90,44 73,44 Z"),
        (RED, 3, "M42,12 L54,12 56,44 40,44 Z"),
        (GOLD, 4, "O40,58,6 O55,58,6"),
    ],
    "town": [
        (BONE, 4, "M22,44 L74,44 74,86 22,86 Z"),
        (RED, 5, "M48,8 L90,50 6,50 Z"),
        (None, 0, "M39,86 L39,68 C39,56 57,56 57,68 L57,86 Z"),
    ],
    "sit": [
        (LEATHER, 3, "S9 M28,12 L28,84 M70,58 L70,84"),
        (RED, 5, "M26,46 L72,46 C80,46 80,62 72,62 L26,62 Z"),
        (RED, 4, "M30,16 L38,16 C43,16 43,42 38,42 L30,42 Z"),
        (GOLD, 4, "O28,11,7"),
    ],
    "run": [
        (LEATHER, 7, "M36,14 L62,14 62,52 C72,60 88,62 88,78 L34,78 C32,62 38,50 36,14 Z"),
        (WOOD, 2, "S6 M35,81 L87,81"),
        (GOLD, 3, "S8 M36,16 L62,16"),
        (WHITE, 2, "S5 M10,36 L26,36 M6,50 L26,50 M12,64 L24,64"),
    ],
    "view": [
        (WHITE, 6, "M4,48 C26,14 70,14 92,48 C70,82 26,82 4,48 Z"),
        (BLUE, 8, "O48,48,19"),
        (None, 0, "O48,48,8"),
    ],
    "option": [
        (STEEL, 3, "S15 M48,14 L48,82 M14,48 L82,48 M24,24 L72,72 M72,24 L24,72"),
        (STEEL, 6, "O48,48,29"),
        (None, 0, "O48,48,12"),
    ],
    "exit": [
        (BONE, 3, "M14,86 L14,36 C14,4 66,4 66,36 L66,86 Z"),
        (None, 0, "M23,86 L23,38 C23,16 57,16 57,38 L57,86 Z"),
        (RED, 4, "M38,48 L66,48 66,34 92,56 66,78 66,64 38,64 Z"),
    ],
}
SHORTCUTS = {
    "btn_quest": ("quest", MOSS),
    "btn_power": ("shop", PLUM),
    "btn_daily": ("daily", AMBER),
    "btn_event": ("event", NAVY),
    "btn_mail": ("mail", UMBER),
    "btn_cmdlist": ("commands", UMBER),
    "btn_shortcuts_hide": ("hide", UMBER),
    "btn_shortcuts_show": ("show", UMBER),
}
IN_LAYOUT = {"quest": MOSS, "shop": PLUM, "rank": CRIMSON}
COMMANDS = ("bag", "hero", "skill", "map", "trade", "stall", "town", "sit", "run", "view", "option", "exit")
STRIPS = {10: "#3E7A34", 180: "#94691F", 350: "#1F7C8C", 520: "#7C2226", 692: "#2A528C"}  # by their upper edge


def sign(name, size):
    piece, scale = Medallion(size), size / 96
    for metal, roundness, path in SIGNS[name]:
        if metal:
            piece.sign(path, roundness * scale, metal, scale=scale)
        else:
            piece.fill("#1A0F08", piece.shape(path, scale=scale))
    return piece.done()


def shortcut(name, colours):
    """Twice as large as it is shown."""
    piece = Piece(76, 76)
    edge = piece.edge(lambda context: plaque(context, 0, 0, 76, 76, 8), 16)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(np.hypot(piece.u - 0.5, piece.v - 0.42) * 1.7, *zip((0, 0.6, 1.1), colours)), between(edge, 1.5))
    piece.bar(edge, 1.5, 5.5)
    image = piece.done()
    paint.place(image, sign(name, 60), 16, 16)
    return image


def command(name, state):
    """Its caption stands below the sign."""
    image = controls.button(49, 50, "row" if state == "normal" else "button", "normal" if state == "normal" else "on", 4)
    paint.place(image, paint.shrink(sign(name, 64), 2), 17, 4)
    return image


def marker():
    """Points to the left: the client turns it by a quarter for north."""
    piece = Medallion(64)
    piece.fill("#FFE9A0", paint.smooth(31, 10, piece.far) * 0.55)
    piece.sign("M10,48 L78,20 62,48 78,76 Z", 4, RED, scale=0.62)
    return piece.done()


def dot():
    piece = Medallion(20)
    piece.relief(piece.disc(6), 5)
    return piece.done()


def sheet():
    """One row of images, and their names. A button that is on or off looks as usual."""
    images = {"map_marker": marker(), "map_dot": dot()}
    for name, colours in IN_LAYOUT.items():
        images[f"hud_{name}_normal"] = image = paint.shrink(shortcut(name, colours), 2)
        images[f"hud_{name}_down"] = image * (0.7, 0.7, 0.7, 1)
    images |= {f"hud_{name}_{state}": command(name, state) for name in COMMANDS for state in ("normal", "down")}
    pitch, columns = 132, 8
    atlas, sprites = paint.blank(pitch * columns, pitch * -(-len(images) // columns)), []
    for number, (name, image) in enumerate(images.items()):
        x, y = number % columns * pitch + 2, number // columns * pitch + 2
        paint.place(atlas, image, x, y)
        rect = [x, len(atlas) - y - image.shape[0], image.shape[1], image.shape[0]]
        names = [name, name[:-6] + "on", name[:-6] + "off"] if name.endswith("_normal") else [name]
        sprites += [{"name": each, "rect": rect} for each in names]
    return atlas, sprites


def notice_bars():
    """The client knows where its five strips and the end cap lie."""
    atlas = paint.blank(298, 898)
    for top, colour in STRIPS.items():
        piece = Piece(52, 26)
        piece.fill(paint.rgb(colour) * np.interp(piece.v, [0, 0.45, 1], [1.15, 0.8, 0.45])[..., None], 1)
        edge = np.minimum(piece.y, 26 - piece.y) + 0 * piece.x
        piece.fill(INK, between(edge, 0, 2.8))
        piece.bar(edge, 0.4, 2.2)
        paint.place(atlas, piece.done(), 0, top)
    cap = Piece(14, 28)
    cover = cap.mask(lambda context: style.diamond(context, 7, 14, 13, 27))
    cap.fill(INK, np.clip(paint.blur(cover, 2) * 2, 0, 1))
    cap.emboss(cover, 4, steep=0.8)
    narrow = cap.done(4)[2:-2, 1:-1].reshape(54, 2, 9, 6, 4).mean((1, 3))
    paint.place(atlas, narrow, 123, 434)
    return atlas


def buff_handle():
    return controls.gem(22, 36)


def make(out):
    for file, (name, colours) in SHORTCUTS.items():
        out.asset(f"UI/HudShortcuts/{file}.png", paint.png(shortcut(name, colours)))
    atlas, sprites = sheet()
    out.asset(SHEET + ".png", paint.png(atlas))
    out.asset(SHEET + ".sprites.json", {"pixelsPerUnit": style.PIXELS, "sprites": sprites})
    out.asset("UI/ElMaintopNotice/textures/by_zefo3.png", paint.png(notice_bars()))
    out.asset("UI/QelmExport/SagUstYeni/art/BuffLast.png", paint.png(buff_handle()))
