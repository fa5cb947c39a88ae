#!/usr/bin/env python3
"""g++ 12 compiles two forms of co_await wrongly, without a word: the program crashes there.

    co_await (a ? x() : y());    destroys twice what it has made
    if (co_await x()) ...        and any other condition: jumps nowhere
"""
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
forms = {
    "choose with an if, and wait in each branch":
        re.compile(r"co_await\s*\([^;{}]*\?[^;{}]*:(?!:)[^;{}]*;"),
    "keep what it answers in a variable, and ask that":
        re.compile(r"\b(?:if|while|switch)\s*\((?:[^;{}()]|\([^;{}()]*\))*co_await\b[^;{}]*"),
}
found = 0
for folder in ("engine", "game", "tests", "bench"):
    for path in sorted((root / folder).rglob("*")):
        if path.suffix not in (".h", ".cpp"):
            continue
        text = re.sub(r"//.*", "", path.read_text())
        for advice, form in forms.items():
            for match in form.finditer(text):
                line = text.count("\n", 0, match.start()) + 1
                print(f"{path.relative_to(root)}:{line}: {' '.join(match[0].split())}: {advice}")
                found += 1
sys.exit(found > 0)
