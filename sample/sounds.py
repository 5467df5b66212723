"""Sounds: content/sounds.txt, one a line.

    NAME LENGTH NOTES...        LENGTH of a note in milliseconds

A note is its letter and octave, such as c4 or f#3; notes with + between them sound
together, "-" is a rest, and "e4*2" lasts twice as long. The package calls them
NAME.mp3, as the game does; what they hold is plain WAV.
"""

import array
import io
import math
import re
import wave

from source import Words, read_lines

RATE = 16000
STEPS = {name: step for step, name in enumerate("c c# d d# e f f# g g# a a# b".split())}


def read_sounds(path):
    """Yields the name of each, the length of a note and the notes."""
    for line, text in read_lines(path):
        words = Words(path, line, text)
        name, length = words.next("the name"), words.number("the length", 10)
        notes = []
        while words:
            notes.append(parse_note(words))
        yield name, length, notes


def pack_sound(length, notes):
    samples = array.array("h")
    for pitches, times in notes:
        samples.extend(tone(pitches, RATE * length * times // 1000))
    return wav(samples)


def parse_note(words):
    word = words.next("a note")
    note, _, times = word.partition("*")
    pitches = [] if note == "-" else note.split("+")
    if not (times or "1").isdecimal() or not all(re.fullmatch(r"[a-g]#?[0-8]", pitch) for pitch in pitches):
        raise words.error(f"'{word}' is no note, such as a3, c4+e4 or f#4*2")
    return [frequency(pitch) for pitch in pitches], int(times or 1)


def frequency(pitch):
    return 440 * 2 ** ((STEPS[pitch[:-1]] - STEPS["a"]) / 12 + int(pitch[-1]) - 4)


def tone(pitches, count):
    """A plucked sound: two overtones, a quick start and a slow end."""
    turns = [2 * math.pi * pitch / RATE for pitch in pitches]
    loud = 7000 / max(len(pitches), 1)
    for i in range(count):
        swell = min(i / 80, 1) * (1 - i / count) ** 2 * loud
        yield int(swell * sum(math.sin(t * i) + 0.4 * math.sin(2 * t * i) + 0.2 * math.sin(3 * t * i) for t in turns))


def wav(samples):
    out = io.BytesIO()
    with wave.open(out, "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(samples.tobytes())
    return out.getvalue()
