"""Finds the ayahs in recordings of whole surahs or other passages, so that those can be learned from too.

A trained listener hears the recording; what it heard is laid beside the text of the surah.
"""
import environment  # first

import argparse
import json
from multiprocessing import Pool
from pathlib import Path

import numpy as np
import torch

from features import RATE, SHIFT, read
from judge import Quran
from model import BLANK, load

PIECE, BEFORE = 4000, 720  # frames heard at once, and those before them that the listener still remembers
PAUSE, QUIET = 30, 0.9  # a breath between two ayahs: its frames at least, and how much quieter than speech
EDGE = 150  # frames that an ayah keeps of a long silence around it
TABLE = 50_000_000  # numbers that fit into memory
MISTAKES = 0.4  # of an ayah's sounds; with more it is left out


def hear(listener, frames):
    """The classes heard, and the frame at which each begins."""
    best = []
    for start in range(0, len(frames) - 20, PIECE):
        before = min(start, BEFORE)
        piece = frames[start - before : start + PIECE + 9].astype(np.float32)  # its last steps look 9 frames ahead
        with torch.no_grad(), torch.autocast('cpu', torch.bfloat16):
            best.append(listener(torch.from_numpy(piece)[None])[0, before // 4 :][: PIECE // 4].argmax(-1).numpy())
    best = np.concatenate([[BLANK], *best])
    begins = np.flatnonzero((best[1:] != best[:-1]) & (best[1:] != BLANK))
    return best[begins + 1], begins * 4


def lay_beside(sounds, text):
    """For each sound of the text, the number of the one that was heard for it, or -1.

    The fewest mistakes, begun and ended anywhere in the text. Of a long recording, only places near the diagonal
    are looked at.
    """
    count, size = len(sounds), len(text)
    width = min(size, TABLE // (count + 1))
    starts = np.clip(np.arange(count + 1) * size // max(1, count) - width // 2, 0, size - width)
    places, far = np.arange(width + 1), np.int16(32000)
    rows = np.empty((count + 1, width + 1), np.int16)
    rows[0] = 0
    for at, sound in enumerate(sounds, 1):
        moved = starts[at] - starts[at - 1]
        above = np.append(rows[at - 1, moved:], np.full(moved, far)).astype(int)
        row = np.append(above[0] + 1, np.minimum(above[1:] + 1, above[:-1] + (text[starts[at] :][:width] != sound)))
        rows[at] = np.minimum(np.minimum.accumulate(row - places) + places, far)

    found = np.full(size, -1)
    at, place = count, starts[count] + int(rows[count].argmin())
    while at > 0 and place > 0:
        column, left = place - starts[at], place - 1 - starts[at - 1]
        same = text[place - 1] == sounds[at - 1]
        if column > 0 and rows[at, column] == rows[at, column - 1] + 1:
            place -= 1
        elif 0 <= left <= width and rows[at, column] == rows[at - 1, left] + (not same):
            at, place = at - 1, place - 1
            if same:
                found[place] = at
        else:
            at -= 1
    return found


def pause(times, loudness, sounds):
    """The quietest frame right before one of these sounds; None if the reciter read on."""
    edges = np.clip([times[0] - EDGE, *times, times[-1] + EDGE], 0, len(loudness))
    best = None
    for sound in sounds:
        start, end = edges[sound], edges[sound + 1]
        if end - start < PAUSE and 0 < sound < len(times) or end == start:
            continue
        quietest = start + int(loudness[start:end].argmin())
        if best is None or loudness[quietest] < loudness[best]:
            best = quietest
    return best if best is not None and loudness[best] < -QUIET else None


def split(name, frames):
    """(name, start, length) of each ayah that is heard well enough and has a pause on both sides."""
    sounds, times = hear(LISTENER, frames)
    middle = sounds[max(0, len(sounds) // 2 - 100) :][:200]
    surah = int(name) if name in SURAHS else QURAN.find(QURAN.spell(middle))[1] if len(middle) > 7 else None
    texts = {ayah: np.array(readings[0]) for ayah, readings in AYAHS.items() if int(ayah[:3]) == surah}
    if not texts or not len(sounds):
        return []
    found = lay_beside(sounds, np.concatenate([*texts.values()]))
    loudness = np.convolve(frames.mean(1, dtype=np.float32), np.ones(12) / 12, 'same')
    loudness -= np.median(loudness)

    ayahs, begin = [], 0
    for ayah, text in texts.items():
        heard = found[begin : begin + len(text)]
        heard = heard[heard >= 0]
        begin += len(text)
        if not len(heard):
            continue
        first, last = heard[0], heard[-1]
        if max(len(text), last - first + 1) - len(heard) > MISTAKES * len(text):
            continue
        start = pause(times, loudness, range(max(0, first - 2), first + 1))
        end = pause(times, loudness, range(last + 1, min(len(times), last + 3) + 1))
        if start is not None and end is not None:
            ayahs.append((ayah, start, end - start))
    return ayahs


def prepare(listener, labels):
    """What each process keeps at hand."""
    global LISTENER, AYAHS, QURAN, SURAHS
    torch.set_num_threads(1)
    labels = json.loads(labels.read_text())
    LISTENER, AYAHS, QURAN = load(listener), labels['ayahs'], Quran(labels)
    SURAHS = {ayah[:3] for ayah in AYAHS}


def write(listener, labels, recordings, target, workers):
    """The frames stay where they are; only the places of the ayahs in them are written."""
    named = read(recordings)
    with Pool(workers, prepare, (listener, labels)) as pool:
        found = pool.starmap(split, named, 1)
    index, begin = [], 0
    for (_, frames), ayahs in zip(named, found):
        index += [(ayah, int(begin + start), int(length)) for ayah, start, length in ayahs]
        begin += len(frames)
    Path(f'{target}.json').write_text(json.dumps(index))
    Path(f'{target}.f16').unlink(missing_ok=True)
    Path(f'{target}.f16').symlink_to(Path(f'{recordings}.f16').resolve())
    hours = sum(length for *_, length in index) * SHIFT / RATE / 3600
    print(f'{target}: {len(index)} ayahs, {hours:.1f} hours')


if __name__ == '__main__':
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument('listener', type=Path, help='trained weights')
    parser.add_argument('labels', type=Path, help='made by labels.ts')
    parser.add_argument('recordings', type=Path, help='features; a recording named 036 is taken for surah 36')
    parser.add_argument('target', type=Path, help='where the features of the ayahs go')
    parser.add_argument('--workers', type=int, help='processes at once (one a core, if not given)')
    write(**vars(parser.parse_args()))
