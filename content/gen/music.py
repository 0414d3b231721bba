"""Music loops from the scores in music/*.txt: chords, patterns over them, and melodies.

  tempo 76                           beats a minute, four to a bar
  chords D A/C# Bm G                 one chord a bar
  harp vol=.5 low=3 : 0 1 2 3 2 1    a pattern for every bar: notes of its chord, 0 is the root, 3 the root above
  flute vol=.4 = A4 - . F#4 | ...    a melody: bars of equal steps, - holds the note, . is silence

Notes that sound at once are joined by +. Both the last notes and the echo run on into the first bar.
"""

import re
import zlib
from concurrent.futures import ThreadPoolExecutor

import numpy as np

from gen.kit.source import ROOT, ContentError
from gen.kit.synth import RATE, hertz, knock, noise, ogg, pluck, strike

INPUTS = ["music/*.txt"]
_NAMES = "C C# D D# E F F# G G# A A# B".split()
_CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "maj7": (0, 4, 7, 11)}


def make(out):
    paths = sorted(ROOT.glob("music/*.txt"))
    with ThreadPoolExecutor() as pool:
        for path, data in zip(paths, pool.map(lambda path: ogg(play(path), quality=2), paths)):
            out.asset(f"Sound/music/{path.stem}.ogg", data)


def play(path):
    """The loop as stereo samples."""
    tempo, chords, voices = 80, [], []
    for number, line in enumerate(path.read_text("utf-8").splitlines(), 1):
        words = line.split()
        if not words or line.startswith("#"):
            continue
        try:
            if words[0] == "tempo":
                tempo = float(words[1])
            elif words[0] == "chords":
                chords += [_chord(word) for word in words[1:] if word != "|"]
            else:
                voices.append(_voice(line, chords))
        except (KeyError, ValueError, IndexError, TypeError) as error:
            raise ContentError(f"music/{path.name}:{number}", f"can't be played: {error!r}") from None
    bar = 240 / tempo
    count = int(len(chords) * bar * RATE)
    mix = np.zeros((2, count))
    for instrument, loud, pan, notes in voices:
        random = np.random.default_rng(zlib.crc32(instrument.__name__.encode()))
        made, line = {}, np.zeros(2 * count)
        for start, length, pitch in notes:
            key = pitch, round(length, 4)
            if key not in made:
                made[key] = instrument(pitch, length * bar, random)
            at = int(start * bar * RATE)
            line[at : at + len(made[key])] += made[key]
        line = loud * (line[:count] + line[count:])  # what rings on sounds in the first bar
        mix += [[1 - max(0, pan)], [1 + min(0, pan)]] * line
    mix += 0.35 * _echo(mix)
    return 0.55 * mix.T / np.abs(mix).max()


def _chord(text):
    """"Bm" or "A/C#": the notes above the root, and the bass note."""
    root, kind, _, bass = re.fullmatch(r"([A-G]#?)(\w*)(/([A-G]#?))?", text).groups()
    notes = [_NAMES.index(root) + step for step in _CHORDS[kind]]
    if bass:  # the bass comes first, the others above it
        low = _NAMES.index(bass)
        notes = sorted({low + (note - low) % 12 for note in notes} | {low})
    return notes


def _voice(line, chords):
    """An instrument, its loudness and side, and its notes as (start, length, Hz), in bars."""
    head, sign, body = re.fullmatch(r"(.*?) ([:=]) (.*)", line).groups()
    name, *options = head.split()
    options = {key: float(value) for key, value in (option.split("=") for option in options)}
    low = int(options.get("low", 3))
    bars = [[part.split() for part in body.split("|")], [body.split()] * len(chords)][sign == ":"]
    notes, sounding = [], []
    for index, steps in enumerate(bars):
        for step, word in enumerate(steps):
            if word == "-":
                notes[len(notes) - len(sounding) :] = sounding = [(s, n + 1 / len(steps), hz) for s, n, hz in sounding]
                continue
            parts = [] if word == "." else word.split("+")
            pitches = [_of_chord(chords[index], int(part), low) if sign == ":" else hertz(part) for part in parts]
            sounding = [(index + step / len(steps), 1 / len(steps), pitch) for pitch in pitches]
            notes += sounding
    return INSTRUMENTS[name], options.get("vol", 0.5), options.get("pan", 0), notes


def _of_chord(chord, index, low):
    step = chord[index % len(chord)] + 12 * (index // len(chord))
    return 440 * 2 ** ((step - 9) / 12 + low - 4)


def _echo(mix):
    """A hall of 2.2 seconds; its end, too, rings on into the first bar."""
    t = np.arange(int(2.2 * RATE)) / RATE
    hall = np.random.default_rng(1).standard_normal((2, len(t))) * np.exp(-t * 3.2)
    hall = sum(np.roll(hall, shift) for shift in range(4)) / 4  # walls take the highs
    count, size = mix.shape[1], 1 << (mix.shape[1] + len(t)).bit_length()
    wet = np.fft.irfft(np.fft.rfft(mix, size) * np.fft.rfft(hall, size))
    wet[:, : len(t)] += wet[:, count : count + len(t)]
    return wet[:, :count] / np.sqrt((hall**2).sum(1, keepdims=True))


def _shape(count, rise, fall):
    t = np.arange(count) / RATE
    return np.minimum(1, t / rise) * np.minimum(1, (count / RATE - t) / fall)


def harp(pitch, length, random):
    return pluck(pitch, pitch, max(length, 0.4) + 1.6, 0, random)


def flute(pitch, length, random):
    count = int((length + 0.25) * RATE)
    t = np.arange(count) / RATE
    sway = 0.004 * np.minimum(1, t / 0.6) * np.sin(2 * np.pi * 5.2 * t)
    phase = 2 * np.pi * np.cumsum(pitch * (1 + sway)) / RATE
    wave = np.sin(phase) + 0.3 * np.sin(2 * phase) + 0.12 * np.sin(3 * phase)
    breath = 0.06 * random.standard_normal(count) * np.exp(-t * 6)
    return (wave + breath) * _shape(count, 0.07, 0.25)


def strings(pitch, length, random):
    count = int((length + 0.8) * RATE)
    t = np.arange(count) / RATE
    wave = np.zeros(count)
    for detune in (0.997, 1, 1.0035):
        phase = 2 * np.pi * pitch * detune * t + random.uniform(0, 6)
        wave += sum(np.sin(k * phase) / k**1.7 for k in range(1, 7))
    return wave / 3 * _shape(count, 0.5, 0.8)


def bass(pitch, length, random):
    count = int((length + 0.1) * RATE)
    t = np.arange(count) / RATE
    phase = 2 * np.pi * pitch * t
    return (np.sin(phase) + 0.4 * np.sin(2 * phase) * np.exp(-3 * t)) * np.exp(-0.8 * t) * _shape(count, 0.015, 0.1)


def bell(pitch, length, random):
    return strike(pitch, pitch, 2.5, 0, random)


def drum(pitch, length, random):
    return knock(pitch, pitch, 0.45, 0, random)


def shaker(pitch, length, random):
    return noise(6000, 5000, 0.09, 0.01, random)


INSTRUMENTS = {play.__name__: play for play in (harp, flute, strings, bass, bell, drum, shaker)}
