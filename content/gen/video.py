"""The intro: six seconds of dawn over the harbour, its layers drifting past each other, until the game's name appears."""

import math
import subprocess
import tempfile
import wave
from pathlib import Path

import cairo
import numpy as np

from gen import music
from gen.drawing import paint, scenery, title
from gen.kit.source import ROOT
from gen.kit.synth import RATE as SAMPLES
from gen.paintings import morning

INPUTS = ["music/login.txt"]
HEIGHT, WIDTH, SECONDS, RATE = 720, 1280, 6, 30
PAN = 0.16      # how far the view moves, in image heights
SEAS = 12       # the water is painted this often, and fades from one image to the next
FOLDER = "PatcherUI/Vorneth/VORNETH_Launcher/"


def ease(time, start, end):
    return float(paint.smooth(start, end, time))


class Film:
    def __init__(self):
        self.scene = scenery.Scene(HEIGHT, spare=2 * PAN + 0.02)
        self.layers = [(name, drift, paint.to_cairo(layer)) for name, drift, layer in morning(self.scene)]
        self.seas = [paint.to_cairo(scenery.sea(self.scene, 0.22 * number)) for number in range(SEAS + 1)]
        early = scenery.Scene(HEIGHT, sun=(1.3, 0.68), spare=self.scene.spare)
        self.night = paint.to_cairo(scenery.sky(early))
        logo = title.logo(600, 155, 1)
        self.logo = paint.to_cairo(logo)
        bright = paint.smooth(0.25, 0.6, logo[..., 0])
        self.letters = paint.to_cairo(np.repeat(bright[..., None], 4, 2))  # only their gold, without the shadow

    def frame(self, time):
        surface = cairo.ImageSurface(cairo.FORMAT_RGB24, WIDTH, HEIGHT)
        context = cairo.Context(surface)
        move = PAN * (1 - ease(time, -1, SECONDS)) ** 1.2
        lights = []
        for name, drift, layer in self.layers:
            across = -self.scene.spare / 2 + move * drift - (time - SECONDS) * {"clouds": 0.004, "ship": -0.006}.get(name, 0)
            if name == "lights":
                lights.append((layer, across))
            elif name == "sea":
                place = time / SECONDS * SEAS
                self.paint(context, self.seas[min(int(place), SEAS)], across)
                self.paint(context, self.seas[min(int(place) + 1, SEAS)], across, place % 1)
            else:
                self.paint(context, layer, across)
                if name == "sky":
                    self.paint(context, self.night, across, 1 - ease(time, 0, 4))
        self.dusk(context, ease(time, 0, 3.6))
        for layer, across in lights:
            self.paint(context, layer, across)
        self.gulls(context, time)
        self.name(context, time)
        return surface

    def paint(self, context, layer, across, alpha=1.0):
        context.set_source_surface(layer, across * HEIGHT, 0)
        context.paint_with_alpha(alpha)

    def dusk(self, context, day):
        """Before the sun is up everything is blue and dim."""
        context.set_operator(cairo.OPERATOR_MULTIPLY)
        context.set_source_rgb(*(early + (1 - early) * day for early in (0.36, 0.46, 0.74)))
        context.paint()
        context.set_operator(cairo.OPERATOR_OVER)

    def gulls(self, context, time):
        context.set_source_rgba(0.08, 0.1, 0.16, 0.85)
        context.set_line_width(1.6)
        context.set_line_cap(cairo.LINE_CAP_ROUND)
        for bird in range(6):
            x = 980 - time * (52 + bird * 5) + bird * 47 % 160
            y = 250 + bird * 31 % 90 - time * 7 + 6 * math.sin(time * 1.3 + bird)
            span, beat = 9 + bird % 3 * 2, math.sin(time * (8 + bird % 3) + bird * 2)
            for side in (-1, 1):
                context.move_to(x, y)
                context.curve_to(x + side * span * 0.4, y - 4 - 3 * beat, x + side * span * 0.7, y - 4 - 4 * beat,
                                 x + side * span, y + 1 - 6 * beat)
                context.stroke()

    def name(self, context, time):
        """The letters fade in, then a gleam runs over them."""
        shown = ease(time, 2.4, 3.9)
        if not shown:
            return
        context.save()
        context.translate(WIDTH / 2, 64 + 10 * (1 - shown))
        context.set_source_surface(self.logo, -300, 0)
        context.paint_with_alpha(shown)
        gleam = -420 + 840 * ease(time, 3.7, 5.2)
        light = cairo.LinearGradient(gleam - 60, 0, gleam + 60, 30)
        for place, alpha in ((0, 0), (0.5, 0.75), (1, 0)):
            light.add_color_stop_rgba(place, 1, 0.97, 0.85, alpha)
        context.push_group()
        context.set_source(light)
        context.paint()
        glow = context.pop_group()
        context.set_source(glow)
        context.set_operator(cairo.OPERATOR_ATOP)
        context.mask_surface(self.letters, -300, 0)
        context.restore()


def theme(path):
    """The first bars of the login music, fading out, as loud as the game plays them next."""
    samples = 0.45 * music.play(ROOT / "music/login.txt")[:SECONDS * SAMPLES]
    samples = samples * np.clip((SECONDS - np.arange(len(samples)) / SAMPLES) / 1.2, 0, 1)[:, None]
    with wave.open(str(path), "wb") as file:
        file.setparams((2, 2, SAMPLES, 0, "NONE", ""))
        file.writeframes((np.clip(samples, -1, 1) * 32000).astype("<i2").tobytes())


def make(out):
    film = Film()
    with tempfile.TemporaryDirectory() as folder:
        sound, video = Path(folder) / "theme.wav", Path(folder) / "splash.mp4"
        theme(sound)
        command = (f"ffmpeg -v error -f rawvideo -pix_fmt bgr0 -s {WIDTH}x{HEIGHT} -r {RATE} -i - -i {sound} "
                   "-c:v libx264 -preset medium -crf 20 -threads 4 -pix_fmt yuv420p -c:a aac -b:a 128k -shortest "
                   f"-movflags +faststart -fflags +bitexact -flags:v +bitexact -flags:a +bitexact {video}")
        with subprocess.Popen(command.split(), stdin=subprocess.PIPE) as ffmpeg:
            for number in range(SECONDS * RATE):
                ffmpeg.stdin.write(film.frame(number / RATE).get_data())
        if ffmpeg.returncode:
            raise RuntimeError("ffmpeg could not make the intro")
        out.app(FOLDER + "splash.mp4", video.read_bytes())
    first = paint.from_cairo(film.frame(0))
    first[..., 3] = 1
    out.app(FOLDER + "splash_poster.jpg", paint.jpeg(first))
