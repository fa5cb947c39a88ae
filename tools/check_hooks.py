#!/usr/bin/env python3
"""An override that forgets its base's hook breaks the base silently: an enemy that never started
refuses every hit. Whoever leaves it out on purpose says so beside it: // instead of Base's"""
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
files = {path.relative_to(root): path.read_text()
         for folder in ("engine", "game")
         for path in sorted((root / folder).rglob("*")) if path.suffix in (".h", ".cpp")}
base_of = {match[1]: match[2] for text in files.values()
           for match in re.finditer(r"^COMPONENT\((\w+),\s*(\w+)", text, re.M)}


def block(text, start):
    """From behind an opening brace to its closing one."""
    depth, end = 1, start
    while depth:
        depth += (text[end] == "{") - (text[end] == "}")
        end += 1
    return text[start:end]


bodies = {}  # (class, hook): file, line, text with what stands behind it in its line
for path, text in files.items():
    for match in re.finditer(r"^void (\w+)::(on[A-Z]\w*)\([^)]*\)\s*\{", text, re.M):
        body = block(text, match.end())
        line = text.count("\n", 0, match.start()) + 1
        bodies[match[1], match[2]] = path, line, body
    for found in re.finditer(r"^class (\w+)[^;{]*\{", text, re.M):
        inside = block(text, found.end())
        for match in re.finditer(r"void (on[A-Z]\w*)\([^)]*\) override \{([^}]*\}.*)", inside):
            line = text.count("\n", 0, found.end() + match.start()) + 1
            bodies.setdefault((found[1], match[1]), (path, line, match[2]))

forgotten = 0
for (name, hook), (path, line, body) in sorted(bodies.items()):
    base = base_of.get(name)
    while base and (base, hook) not in bodies:
        base = base_of.get(base)
    if base and f"::{hook}(" not in body and "instead of" not in body:
        print(f"{path}:{line}: {name}::{hook} leaves out {base}'s")
        forgotten += 1
sys.exit(forgotten > 0)
