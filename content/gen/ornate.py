"""The stick and the combat buttons: medallions of enamel in gold rims."""

import math

import numpy as np

from gen.drawing import glyphs, paint
from gen.drawing.controls import compass
from gen.drawing.style import BRIGHT, BRONZE, GOLD, INK, Piece, between, diamond
from gen.icons import metal

CRIMSON, AMBER = ("#E0582C", "#8E2414", "#2E0906"), ("#A87430", "#553416", "#1A0E06")
UMBER, NAVY, MOSS = ("#6A4C2A", "#33220F", "#120A05"), ("#3F7FC0", "#1B3C66", "#08121F"), ("#5C9446", "#274A20", "#0A1608")
STEEL, BONE = metal("#B4BEC8"), metal("#DDD0B0")


class Medallion(Piece):
    """A round piece; `far` is each pixel's distance from its middle."""

    def __init__(self, size):
        super().__init__(size, size)
        self.middle = size / 2
        self.far = np.hypot(self.x - self.middle, self.y - self.middle)

    def disc(self, radius):
        return between(radius - self.far, 0)

    def centred(self, draw, turns=(0,), scale=1):
        """What `draw` covers around the middle, once for each turn in degrees."""
        def turned(context):
            for turn in turns:
                context.save()
                context.translate(self.middle, self.middle)
                context.rotate(math.radians(turn))
                context.scale(scale, scale)
                draw(context)
                context.restore()
        return self.mask(turned)

    def halo(self, radius):
        """Sets it off against bright ground."""
        fade = np.clip((self.middle - self.far) / (self.middle - radius), 0, 1)
        self.fill("#000000", fade ** 2 * 0.55 * (1 - self.disc(radius - 1)))

    def ring(self, inner, outer, colours=GOLD, bright=1.1):
        self.fill(INK, between(self.far, inner - 0.9, outer + 0.9))
        self.bar(self.far, inner, outer, colours, bright)

    def band(self, inner, outer, beads):
        """A dark band, set with beads."""
        self.fill(paint.ramp(self.v, (0, "#3A2815"), (1, "#170E07")), between(self.far, inner, outer))
        place, size = (inner + outer) / 2, (outer - inner) * 0.24

        def bead(context):
            context.arc(0, -place, size, 0, 7)
            context.fill()
        self.emboss(self.centred(bead, np.arange(beads) * 360 / beads), size, BRONZE, steep=1, bright=1.35)

    def enamel(self, radius, colours, rays=0):
        inside = self.disc(radius)
        glow = np.hypot(self.x - self.middle, self.y - self.middle + radius * 0.12) / radius
        self.fill(paint.ramp(glow, *zip((0, 0.6, 1.1), colours)), inside)
        if rays:
            turn = np.arctan2(self.y - self.middle, self.x - self.middle)
            self.light(colours[0], paint.smooth(-0.2, 0.2, np.cos(turn * rays)) * np.clip(1 - glow, 0, 1) * 0.22 * inside)
        gleam = between(radius * 0.92 - self.far, 0) * paint.smooth(radius * 0.55, radius * 0.92, self.far)
        self.light("#FFE9C4", gleam * np.clip(1 - self.v * 1.9 - self.u * 0.6, 0, 1) * 0.5)

    def relief(self, cover, round_off, colours=GOLD, bright=1.2):
        self.shadow(cover, 3, 0.7)
        self.fill(INK, np.clip(paint.blur(cover, 2) * 2.4, 0, 1) * 0.9)
        self.emboss(cover, round_off, colours, steep=0.85, bright=bright)

    def sign(self, path, round_off, colours=GOLD, turn=0, scale=1):
        """A shape written like the signs of icons, on a field of 96 around the middle."""
        self.relief(self.shape(path, turn, scale), round_off, colours)

    def shape(self, path, turn=0, scale=1):
        def draw(context):
            context.translate(-48, -48)
            glyphs.draw(context, path)
        return self.centred(draw, (turn,), scale)

    def studs(self, radius, width, height, turns):
        self.relief(self.centred(lambda context: diamond(context, 0, -radius, width, height), turns), width / 2.4)


QUARTERS, DIAGONALS = (0, 90, 180, 270), (45, 135, 225, 315)


def _chevrons(piece):
    return piece.centred(lambda context: glyphs.trace(context, "M0,-78 L13,-63 0,-68 -13,-63 Z"), QUARTERS)


def stick_ring():
    piece = Medallion(220)
    piece.halo(102)
    piece.fill("#0E0905", piece.disc(100) * (0.3 + 0.42 * paint.smooth(35, 92, piece.far)))
    piece.fill(BRIGHT, between(piece.far, 54, 54.9) * 0.4)
    piece.fill(BRIGHT, piece.centred(lambda context: diamond(context, 0, -68, 3, 20), DIAGONALS) * 0.5)
    piece.band(89, 98, 48)
    piece.ring(87, 89.4, bright=1)
    piece.ring(97.5, 102)
    piece.studs(95, 9, 15, DIAGONALS)
    piece.studs(95.5, 17, 26, QUARTERS)
    piece.relief(_chevrons(piece), 2.5, bright=1)
    return piece


def stick_arrows():
    """Lights the ring up while it is held."""
    piece = Medallion(220)
    cover = _chevrons(piece)
    piece.fill("#FFB648", paint.smooth(62, 87, piece.far) ** 2 * piece.disc(86) * 0.32)
    piece.fill("#FFB648", np.clip(paint.blur(cover, 12) * 1.7, 0, 1) * 0.8)
    piece.fill("#FFF3C8", cover)
    return piece


def stick_area():
    piece = Medallion(32)
    piece.fill("#000000", paint.smooth(16, 10, piece.far))
    return piece


def stick_knob():
    piece = Medallion(86)
    piece.halo(39)
    piece.enamel(36, AMBER)
    piece.ring(34, 39)
    piece.relief(piece.centred(lambda context: compass(context, 0, 0, 28)), 4)
    return piece


def attack():
    piece = Medallion(232)
    piece.halo(103)
    piece.enamel(88, CRIMSON, rays=16)
    piece.band(88, 98, 48)
    piece.ring(84.5, 88.5)
    piece.ring(97.5, 103.5)
    piece.studs(96, 11, 19, DIAGONALS)
    piece.studs(98, 21, 33, QUARTERS)
    for turn in (-42, 42):
        piece.sign("M48,1 L54.5,13 53,70 43,70 41.5,13 Z", 8, STEEL, turn, 1.62)
        piece.fill("#20262C", piece.shape("S1.1 M48,16 L48,65", turn, 1.62) * 0.55)
        piece.sign("M45.2,72 L50.8,72 50.8,88 45.2,88 Z", 4, metal("#5A3A22"), turn, 1.62)
        piece.sign("M37,67 L40,69.5 48,68 56,69.5 59,67 60,73.5 48,74.5 36,73.5 Z", 3.5, GOLD, turn, 1.62)
        piece.sign("O48,90,4.4", 6, GOLD, turn, 1.62)
    return piece


def _rim(piece):
    piece.ring(45, 47, BRONZE, 1.2)
    piece.ring(48, 53)
    piece.studs(50.5, 8, 12, QUARTERS)


def small(colours, *signs):
    piece = Medallion(116)
    piece.halo(53)
    piece.enamel(50, colours)
    _rim(piece)
    for sign in signs:
        piece.sign(*sign)
    return piece


def slot():
    """Lies over a skill's icon, and hides its edge."""
    piece = Medallion(116)
    piece.fill("#000000", paint.smooth(40, 53, piece.far) * piece.disc(54) * 0.6)
    piece.ring(52.5, 57)
    return piece


def socket():
    """The setting round a slot, and what an empty one shows."""
    piece = Medallion(148)
    piece.halo(64)
    piece.band(56, 62.5, 32)
    piece.ring(62, 64.2, BRONZE, 1.3)
    piece.studs(62, 13, 19, DIAGONALS)
    piece.fill(paint.ramp(piece.far / 56, (0, "#3A2815"), (1, "#0E0905")), piece.disc(56) * 0.82)
    piece.fill(BRIGHT, between(piece.far, 37, 38) * 0.25)
    piece.fill(BRIGHT, piece.centred(lambda context: compass(context, 0, 0, 27)) * 0.22)
    return piece


def move_handle():
    """Lies over a control while it can be dragged."""
    piece = Medallion(116)
    turn = np.arctan2(piece.y - piece.middle, piece.x - piece.middle)
    piece.fill("#0E0905", piece.disc(56) * 0.35)
    piece.fill("#FFF3C8", between(piece.far, 54.5, 57.5) * paint.smooth(-0.3, 0.1, np.cos(turn * 20)))
    piece.relief(piece.centred(lambda context: glyphs.trace(context, "M0,-47 L10,-34 -10,-34 Z"), QUARTERS), 3, BONE)
    return piece


def frame():
    """Round the EDIT button, and round what the coach points at."""
    piece = Medallion(232)
    piece.band(82, 98, 36)
    piece.ring(77, 82.5, BRONZE, 1.2)
    piece.ring(97, 104)
    piece.studs(98, 18, 28, QUARTERS)
    return piece


def page_badge():
    piece = Medallion(64)
    piece.halo(27)
    piece.fill("#120A05", piece.disc(26) * 0.92)
    piece.ring(24.5, 27.5, BRONZE, 1.3)
    return piece


def monster():
    piece = small(UMBER, ("=M58,30 C68,30 74,24 74,12 C84,24 80,40 66,44 Z", 3, GOLD),
                  ("M48,24 C64,24 72,35 71,48 C70,57 66,60 63,62 L61,78 35,78 33,62 C30,60 26,57 25,48 C24,35 32,24 48,24 Z", 9, BONE))
    piece.fill(INK, piece.shape("=M51,51 L66,43 C67,56 56,60 51,51 Z") + piece.shape("M48,56 L52,65 44,65 Z"))
    piece.fill("#FF6A2A", piece.shape("=O59,51,2.3"))
    piece.fill(INK, piece.shape("=S1.6 M48,70 L48,78 M54.5,70 L54.5,78"))
    return piece


def _bust(x, y, size):
    """Head and shoulders."""
    points = ((-18, 24), (-18, 10), (-9, 5), (0, 5), (9, 5), (18, 10), (18, 24))
    start, *curve = (f"{x + across * size:.1f},{y + down * size:.1f}" for across, down in points)
    return f"M{start} C{' '.join(curve)} Z O{x},{y - 8 * size:.1f},{10 * size:.1f}"


CROSSHAIR = "S3.6 O48,48,29 M48,11 L48,23 M48,73 L48,85 M11,48 L23,48 M73,48 L85,48"
RUNNING = "M48,16 L74,42 74,54 48,32 22,54 22,42 Z M48,42 L70,64 70,76 48,58 26,76 26,64 Z"
IMAGES = {
    "orn_joy_ring": stick_ring,
    "orn_joy_knob": stick_knob,
    "stick_arrows": stick_arrows,
    "stick_area": stick_area,
    "orn_attack": attack,
    "orn_slot": slot,
    "orn_monster": monster,
    "hk_frame": frame,
    "hk_attack": attack,
    "hk_diamond": page_badge,
    "slot_socket": socket,
    "move_handle": move_handle,
    "page_badge": page_badge,
    "page_next": lambda: small(UMBER, ("M48,24 L76,54 76,68 48,42 20,68 20,54 Z", 5)),
    "page_previous": lambda: small(UMBER, ("M48,72 L76,42 76,28 48,54 20,28 20,42 Z", 5)),
    "orn_run": lambda: small(AMBER, (RUNNING, 4, BONE)),
    "orn_target": lambda: small(NAVY, (CROSSHAIR, 2), (_bust(48, 45, 0.85), 5, BONE)),
    "orn_party": lambda: small(MOSS, ("=" + _bust(67, 42, 0.75), 4), (_bust(48, 47, 1.05), 6, BONE)),
    "orn_clear": lambda: small(UMBER, (CROSSHAIR, 2), ("=S7.5 M36,36 L60,60", 3.5, metal("#D8482E"))),
    "orn_cancel": lambda: small(CRIMSON, ("=S11 M29,29 L67,67", 5, BONE)),
}


def make(out):
    images = {draw: paint.png(draw().done()) for draw in set(IMAGES.values())}  # some have two names
    for name, draw in IMAGES.items():
        out.asset(f"UI/Hud/{name}.png", images[draw])
