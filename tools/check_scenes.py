#!/usr/bin/env python3
"""Scene and template files hold at most one component a line, so that two people can change one object.

With --mend each further component goes to a line of its own."""
import re
import sys
from pathlib import Path

COMPONENT = re.compile(r'\{ ?"type": "[A-Z]\w*"')


def mended(line):
    starts = [match.start() for match in COMPONENT.finditer(line)]
    if len(starts) < 2:
        return line
    indent = len(line) - len(line.lstrip())
    cuts = []
    if starts[0] > indent:
        cuts.append(starts[0])
        indent += 4
    for before, start in zip(starts, starts[1:]):
        # It may belong to a child, which begins earlier.
        child = line.rfind('{"name"', before, start)
        cuts.append(child if child > 0 else start)
    parts = [line[a:b].rstrip() for a, b in zip([0] + cuts, cuts + [len(line)])]
    return ('\n' + ' ' * indent).join(parts)


def main():
    wrong = 0
    for folder in ('assets/scenes', 'assets/templates'):
        for file in sorted(Path(folder).rglob('*.json')):
            lines = file.read_text().split('\n')
            several = [i for i, line in enumerate(lines) if len(COMPONENT.findall(line)) > 1]
            if '--mend' in sys.argv and several:
                file.write_text('\n'.join(mended(line) for line in lines))
                continue
            for i in several:
                print(f'{file}:{i + 1}: more than one component')
            wrong += len(several)
    if wrong:
        print('One component a line at most; tools/check_scenes.py --mend splits them.')
    return wrong > 0


sys.exit(main())
