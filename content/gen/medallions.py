"""Round images of the camera's buttons and of the invitations."""

from gen.drawing import paint
from gen.drawing.style import GOLD, INK
from gen.icons import metal
from gen.ornate import AMBER, BONE, CRIMSON, IMAGES, NAVY, UMBER, small

EYE = "S5 M17,48 C30,27 66,27 79,48 C66,69 30,69 17,48 Z"


def letter():
    piece = small(NAVY, ("M20,30 L76,30 76,68 20,68 Z", 3, BONE))
    piece.fill(INK, piece.shape("S1.8 M21,32 L48,54 75,32") * 0.7)
    piece.sign("O48,53,8", 5, metal(CRIMSON[0]))
    return piece


def coins():
    piece = small(AMBER)
    for x, y in ((36, 56), (61, 57), (48, 36)):
        piece.sign(f"O{x},{y},16", 4, GOLD)
        piece.fill(INK, piece.shape(f"S1.3 O{x},{y},10.5") * 0.45)
    return piece


CAMERA = {
    "open": lambda: small(UMBER, (EYE, 2.5), ("O48,48,10", 6, BONE)),
    "close": lambda: small(UMBER, ("=S9 M33,33 L63,63", 4, GOLD)),
    "up": lambda: small(NAVY, ("M48,18 L74,48 57,48 57,74 39,74 39,48 22,48 Z", 5, BONE)),
    "down": lambda: small(NAVY, ("M48,78 L74,48 57,48 57,22 39,22 39,48 22,48 Z", 5, BONE)),
    "zoom": lambda: small(NAVY, ("S6 O43,43,19 M57,57 L72,72", 3, BONE), ("S5 M43,33 L43,53 M33,43 L53,43", 2.5)),
    "back": lambda: small(NAVY, ("S9 M64,72 L64,42 C64,21 35,21 35,42 L35,55", 4, BONE), ("M19,53 L51,53 35,75 Z", 4, BONE)),
    "reset": lambda: small(
        NAVY,
        ("S6 M24,39 L24,26 37,26 M59,26 L72,26 72,39 M72,57 L72,70 59,70 M37,70 L24,70 24,57", 3, BONE),
        ("O48,48,8", 5),
    ),
}
INVITES = {"party": IMAGES["orn_party"], "trade": coins, "letter": letter}


def make(out):
    for name, draw in CAMERA.items():
        out.asset(f"UI/QelmExport/CameraControls/textures/camera_{name}.png", paint.png(draw().done()))
    for name, draw in INVITES.items():
        out.asset(f"UI/QelmExport/Invites/textures/invite_{name}.png", paint.png(draw().done()))
