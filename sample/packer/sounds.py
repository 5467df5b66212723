"""Sounds: content/sounds.txt, one a line.

    music NAME LENGTH NOTES...        LENGTH of a note in milliseconds
    effect NAME LENGTH NOTES...       one that the game downloads

A note is its letter and octave, such as c4 or f#3; notes with + between them sound
together, "-" is a rest, and "e4*2" lasts twice as long. Behind a | begins another
voice that plays at the same time. A voice may start with how it sounds:

    pluck       quick, then fading; all that say nothing else
    pad         swells slowly and stays
    hit         a dull blow
    noise       a hiss: the higher the note, the brighter
    cry         a throat: a groan on a low note, a shout on a high one

The files are called NAME.mp3, as the game does; what they hold is plain WAV.
"""

import array
import io
import math
import random
import re
import wave
from functools import cache

from source import Words, read_lines

RATE = 16000
STEPS = {name: step for step, name in enumerate("c c# d d# e f f# g g# a a# b".split())}
LOUD = 7000  # of one voice
LOUDEST = 32000


def read_sounds(path):
    """Yields for each its name, whether it is music, the length of a note and the voices."""
    for line, text in read_lines(path):
        words = Words(path, line, text)
        kind = words.accept("music", "effect")
        if not kind:
            raise words.error(f"'{words.peek()}' should be music or effect")
        name, length = words.next("the name"), words.number("the length", 10)
        voices = [parse_voice(words)]
        while words.accept("|"):
            voices.append(parse_voice(words))
        yield name, kind == "music", length, voices


def parse_voice(words):
    instrument = words.accept(*INSTRUMENTS) or "pluck"
    notes = []
    while words and words.peek() != "|":
        notes.append(parse_note(words))
    return instrument, notes


def parse_note(words):
    word = words.next("a note")
    note, _, times = word.partition("*")
    pitches = [] if note == "-" else note.split("+")
    if not (times or "1").isdecimal() or not all(re.fullmatch(r"[a-g]#?[0-8]", pitch) for pitch in pitches):
        raise words.error(f"'{word}' is no note, such as a3, c4+e4 or f#4*2")
    return [frequency(pitch) for pitch in pitches], int(times or 1)


def frequency(pitch):
    return 440 * 2 ** ((STEPS[pitch[:-1]] - STEPS["a"]) / 12 + int(pitch[-1]) - 4)


def pack_sound(length, voices):
    played = [play(INSTRUMENTS[instrument], RATE * length // 1000, notes) for instrument, notes in voices]
    samples = array.array("h", bytes(2 * max(map(len, played))))
    for voice in played:
        for i, sample in enumerate(voice):
            samples[i] = max(-LOUDEST, min(LOUDEST, samples[i] + sample))
    return wav(samples)


def play(instrument, length, notes):
    samples = array.array("h")
    for pitches, times in notes:
        samples.extend(play_note(instrument, tuple(pitches), length * times))
    return samples


@cache
def play_note(instrument, pitches, count):
    samples = array.array("h", bytes(2 * count))
    for pitch in pitches:
        for i, level in enumerate(instrument(pitch, count)):
            samples[i] += int(level * LOUD / len(pitches))
    return samples


def pluck(pitch, count):
    """Two overtones, a quick start and a slow end."""
    turn = 2 * math.pi * pitch / RATE
    for i in range(count):
        swell = min(i / 80, 1) * (1 - i / count) ** 2
        yield swell * (math.sin(turn * i) + 0.4 * math.sin(2 * turn * i) + 0.2 * math.sin(3 * turn * i))


def pad(pitch, count):
    """Two tones a little apart, so that they beat against each other."""
    turn = 2 * math.pi * pitch / RATE
    rise, fall = count * 0.3, count * 0.35
    for i in range(count):
        swell = min(i / rise, 1, (count - i) / fall)
        yield 0.5 * swell * (math.sin(turn * i) + math.sin(1.006 * turn * i) + 0.3 * math.sin(2.01 * turn * i))


def hit(pitch, count):
    """A tone that falls, as a drum's does."""
    phase = 0
    for i in range(count):
        fade = math.exp(-9 * i / count)
        phase += 2 * math.pi * pitch * (1 + 3 * fade**4) / RATE
        yield 2 * fade * math.sin(phase)


def noise(pitch, count):
    """Random levels, smoothed the more the lower the pitch."""
    chance = random.Random(count)
    share = min(1, 2 * math.pi * pitch / RATE)
    level = 0
    for i in range(count):
        level += share * (chance.uniform(-2, 2) - level)
        yield min(i / 60, 1) * (1 - i / count) ** 3 * level


def cry(pitch, count):
    """Uneven pulses that rise and sink in pitch; each rings as a mouth does that closes from "ah" to "oh"."""
    chance = random.Random(count)
    age = period = 0
    for i in range(count):
        share = i / count
        if age >= period:
            age, period = 0, RATE / (pitch * (1 + 0.5 * share - 0.8 * share**2) * chance.uniform(0.95, 1.05))
        turn = 2 * math.pi * (780 - 300 * share) * age / RATE
        ring = (1 - age / period) ** 3 * (math.sin(turn) + 0.6 * math.sin(1.6 * turn))
        yield 1.6 * min(share * 12, 1, (1 - share) * 2.5) * ring
        age += 1


INSTRUMENTS = {"pluck": pluck, "pad": pad, "hit": hit, "noise": noise, "cry": cry}


def wav(samples):
    out = io.BytesIO()
    with wave.open(out, "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(samples.tobytes())
    return out.getvalue()
