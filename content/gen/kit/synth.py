"""A small synthesizer: sounds are sums of layers, and each layer is one of a few waves."""

import re
import subprocess
import zlib

import numpy as np

RATE = 44100
_NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def hertz(text):
    """"A4" is 440; a number is itself."""
    note = re.fullmatch(r"([A-G])(#|b)?(\d)", text)
    if not note:
        return float(text)
    step = _NOTES[note[1]] + {"#": 1, "b": -1, None: 0}[note[2]]
    return 440 * 2 ** ((step - 9) / 12 + int(note[3]) - 4)


def _time(length):
    return np.arange(int(length * RATE)) / RATE


def _glide(low, high, count):
    return low * (high / low) ** np.linspace(0, 1, count)


def _fade(length, attack, decay):
    """In over `attack` seconds, out by `decay` e-folds; silent at the end."""
    t = _time(length)
    return np.minimum(1, t / max(attack, 0.002)) * np.exp(-decay * t / length) * np.minimum(1, (length - t) / 0.01)


def tone(start, end, length, attack=0.01, random=None):
    phase = 2 * np.pi * np.cumsum(_glide(start, end, int(length * RATE))) / RATE
    return (np.sin(phase) + 0.25 * np.sin(2 * phase) + 0.08 * np.sin(3 * phase)) * _fade(length, attack, 3)


def pluck(start, end, length, attack=0, random=None):
    """A string: a burst of noise that runs round and grows duller on each turn."""
    period, count = int(RATE / start), int(length * RATE)
    turn = random.uniform(-1, 1, period)
    turn = (turn + np.roll(turn, 1) + np.roll(turn, 2)) / 3
    turns = []
    for _ in range(count // period + 2):
        turns.append(turn)
        turn = 0.998 * (0.5 * turn + 0.5 * np.roll(turn, 1))
    in_tune = (period + 0.5) * start / RATE  # a turn is a whole number of samples, and the smoothing adds half of one
    wave = np.interp(np.arange(count) * in_tune, np.arange(len(turns) * period), np.concatenate(turns))
    return wave * 1.6 * _fade(length, 0.002, 1.5)


def strike(start, end, length, attack=0, random=None):
    t = _time(length)
    partials = [(1, 1, 4), (2.76, 0.6, 6), (5.4, 0.35, 9), (8.93, 0.2, 14)]
    wave = sum(loud * np.sin(2 * np.pi * start * ratio * t) * np.exp(-decay * t / length)
               for ratio, loud, decay in partials if start * ratio < RATE / 2)
    return wave * _fade(length, 0.001, 0)


def knock(start, end, length, attack=0, random=None):
    phase = 2 * np.pi * np.cumsum(_glide(start * 2.2, start * 0.8, int(length * RATE))) / RATE
    return np.sin(phase) * _fade(length, 0.001, 5) + 0.4 * noise(start * 9, start * 4, length, 0.001, random)


def noise(start, end, length, attack=0.005, random=None):
    """Noise of one colour: each short piece gets its own band, and the pieces fade into each other."""
    piece, count = 1024, int(length * RATE)
    out, window = np.zeros(count + 2 * piece), np.hanning(piece)
    frequencies = np.fft.rfftfreq(piece, 1 / RATE) + 1
    places = range(0, count + piece, piece // 2)
    for place, centre in zip(places, _glide(start, end, len(places))):
        band = np.exp(-0.5 * (np.log2(frequencies / centre) / 0.7) ** 2)
        spectrum = band * np.exp(2j * np.pi * random.random(len(frequencies)))
        wave = np.fft.irfft(spectrum)
        out[place : place + piece] += window * wave / (np.std(wave) * 2)
    return out[piece // 2 : piece // 2 + count] * _fade(length, attack, 4)


def growl(start, end, length, attack=0.03, random=None):
    """A throat: a rough low note, whose harmonics are loud where a mouth lets them through."""
    count = int(length * RATE)
    turns = np.arange(0, count + 400, 400)
    rough = np.interp(np.arange(count), turns, random.normal(1, 0.06, len(turns)))
    phase = 2 * np.pi * np.cumsum(_glide(start, end, count) * rough) / RATE
    wave = np.zeros(count)
    for harmonic in range(1, int(3600 / max(start, end))):
        octaves = np.log2(harmonic * (start + end) / 2 / np.array([620, 1150, 2500]))
        wave += np.array([1, 0.9, 0.4]) @ np.exp(-(octaves / 0.35) ** 2) * np.sin(harmonic * phase)
    return wave / (np.std(wave) * 2.5) * _fade(length, attack, 2)


WAVES = {wave.__name__: wave for wave in (tone, pluck, strike, knock, noise, growl)}


def loudness(wave):
    """In LUFS, of the loudest 0.4 seconds: the ear hardly hears the lows, and short sounds are softer."""
    window = int(0.4 * RATE)
    padded = np.pad(wave, window)
    z = np.exp(-2j * np.pi * np.fft.rfftfreq(len(padded), 1 / RATE) / 48000)  # the two filters of ITU-R BS.1770
    ear = (1.5351 - 2.6917 * z + 1.1984 * z**2) / (1 - 1.6907 * z + 0.7325 * z**2)
    ear *= (1 - z) ** 2 / (1 - 1.99005 * z + 0.99007 * z**2)
    energy = np.cumsum(np.fft.irfft(np.fft.rfft(padded) * ear, len(padded)) ** 2)
    return -0.69 + 10 * np.log10((energy[window:] - energy[:-window]).max() / window)


def render(recipe, loud):
    """A recipe as things/sounds.tsv explains it; raises ValueError when it makes no sense."""
    layers = []
    random = np.random.default_rng(zlib.crc32(recipe.encode()))
    for layer in recipe.split("|"):
        name, pitch, length, *options = layer.split()
        options = {key: float(value) for key, value in (option.split("=") for option in options)}
        at, share, attack = options.pop("at", 0), options.pop("vol", 1), options.pop("attack", 0.005)
        if name not in WAVES or options:
            raise ValueError(f"nobody knows {name} {' '.join(options)}")
        start, _, end = pitch.partition(">")
        wave = WAVES[name](hertz(start), hertz(end or start), float(length), attack, random)
        layers.append((int(at * RATE), share * wave))
    mix = np.zeros(max(place + len(wave) for place, wave in layers))
    for place, wave in layers:
        mix[place : place + len(wave)] += wave
    mix = np.tanh(1.5 * mix)
    mix *= 10 ** ((loud - loudness(mix)) / 20)
    if np.abs(mix).max() > 0.95:
        raise ValueError("it can't be that loud without being clipped")
    return mix


def ogg(wave, quality=3):
    """Mono or (n, 2) stereo samples as Ogg Vorbis; the same samples give the same bytes."""
    channels = 1 if wave.ndim == 1 else wave.shape[1]
    command = ["ffmpeg", "-v", "error", "-f", "f32le", "-ar", str(RATE), "-ac", str(channels), "-i", "pipe:0"]
    command += ["-c:a", "libvorbis", "-q:a", str(quality), "-fflags", "+bitexact", "-flags:a", "+bitexact"]
    command += ["-f", "ogg", "pipe:1"]
    return subprocess.run(command, input=wave.astype("<f4").tobytes(), stdout=subprocess.PIPE, check=True).stdout
