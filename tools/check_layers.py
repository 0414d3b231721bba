#!/usr/bin/env python3
"""Refuses includes that point upwards, or round in a circle. The rules stand in src/layers.txt."""
import pathlib
import re
import sys

SRC = pathlib.Path(__file__).resolve().parent.parent / "src"


def read_rules():
    levels, values = [], []
    for line in (SRC / "layers.txt").read_text().splitlines():
        if line[:1].isdigit():
            levels.append((line.split()[1], int(line.split()[0])))
        elif line.startswith("values"):
            values += line.split()[1:]
    return levels, values


LEVELS, VALUES = read_rules()


def inside(path, pattern):
    """Whether a file is the one named, or lies in the folder named."""
    return path == pattern or path.startswith(pattern + "/")


def level(path):
    found = [(len(name), number) for name, number in LEVELS if inside(path, name)]
    return max(found)[1] if found else None


def includes(text):
    """The files below src/ that a text includes."""
    return [name for name in re.findall(r'^#include "([^"]+)"', text, re.M) if (SRC / name).exists()]


def complaint(path, text, included):
    """Why this include isn't allowed, or nothing."""
    mine, other = level(path), level(included)
    if mine is None:
        return "its folder has no row in src/layers.txt"
    if other > mine:
        return f"it points up, from level {mine} to level {other}: use an event, a list or a port"
    if inside(path, "engine") and inside(included, "kit"):
        return "the engine knows nothing of the client's kit"
    if path.endswith(".h") and mine > 0 and other == mine and not any(inside(included, v) for v in VALUES):
        header = (SRC / included).read_text()
        own = re.findall(r"(?:class|struct) (\w+)", header)
        heads = " ".join(re.findall(r"(?:class|struct) \w+[^;{]*:([^;{]*)\{", text))
        bases = re.findall(r"(?:public|,)\s+(\w+)", heads)
        if mine in map(level, includes(header)) and not set(own) & set(bases):
            return "it includes others of this level itself: name its classes by forward declarations"
    return None


def circles(graph):
    """Each circle of headers once, as a list of files."""
    state, found = {}, []

    def walk(path, trail):
        state[path] = "open"
        for included in graph.get(path, ()):
            if state.get(included) == "open":
                found.append(trail[trail.index(included):] + [included])
            elif included not in state:
                walk(included, trail + [included])
        state[path] = "done"

    for path in graph:
        if path not in state:
            walk(path, [path])
    return found


def main():
    faults, graph = [], {}
    for file in sorted([*SRC.rglob("*.h"), *SRC.rglob("*.cpp")]):
        path, text = str(file.relative_to(SRC)), file.read_text()
        for match in re.finditer(r'^#include "([^"]+)"', text, re.M):
            if not (SRC / match[1]).exists():
                continue
            # The last line of a header brings the file with its templates: no circle.
            if text[match.end():].strip("\n"):
                graph.setdefault(path, []).append(match[1])
            why = complaint(path, text, match[1])
            if why:
                line = text[: match.start()].count("\n") + 1
                faults.append(f'src/{path}:{line}: #include "{match[1]}": {why}')
    faults += ["a circle of includes: " + " -> ".join(c) for c in circles(graph)]
    print("\n".join(faults) if faults else f"layers: {len(graph)} files, every include points the right way")
    return bool(faults)


if __name__ == "__main__":
    sys.exit(main())
