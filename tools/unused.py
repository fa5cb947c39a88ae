#!/usr/bin/env python3
"""Prints what the game registers and nobody meets: components that stand in no scene, in no template
that a scene reaches, and that no code adds. Also templates that nothing names.

    tools/unused.py           what is nowhere
    tools/unused.py --levels  also what only stands in examples"""
import re
import sys
from pathlib import Path

COMPONENT = re.compile(r'^COMPONENT\((\w+),\s*(\w+)', re.M)
ADDED = re.compile(r'\b(?:add|getOrAdd|make)<(\w+)>')
TYPE = re.compile(r'"type":\s*"(\w+)"')
TEMPLATE = re.compile(r'"template":\s*"([\w/]+)"|"@([\w/]+)|@([\w/]+)"')

base, adds = {}, {}
for file in Path('game').rglob('*.cpp'):
    text = file.read_text()
    own = dict(COMPONENT.findall(text))
    base |= own
    for name in own:  # what a component's file adds comes when the component does
        adds.setdefault(name, set()).update(ADDED.findall(text))
    if not own:
        adds.setdefault('', set()).update(ADDED.findall(text))  # of the program itself

templates = {str(f.relative_to('assets/templates').with_suffix('')): f.read_text()
             for f in Path('assets/templates').rglob('*.json')}
in_code = ' '.join(f.read_text() for f in Path('game').rglob('*.cpp'))


def reached_from(scenes):
    used = set(adds.get('', ())) | {name for name in adds if name in adds[name]}  # makes itself
    seen = set()
    todo = [f.read_text() for f in scenes]
    todo += [text for name, text in templates.items() if f'"{name}"' in in_code]
    while todo:
        text = todo.pop()
        used |= set(TYPE.findall(text))
        for name in (next(filter(None, groups)) for groups in TEMPLATE.findall(text)):
            if name in templates and name not in seen:
                seen.add(name)
                todo.append(templates[name])
    grown = True
    while grown:  # what the used ones add and derive from is used, too
        more = set().union(*(adds.get(name, set()) for name in used)) | {base[n] for n in used if n in base}
        grown = not more <= used
        used |= more
    return used, seen


scenes = [f for f in Path('assets/scenes').rglob('*.json')]
used, seen = reached_from(scenes)
for name in sorted(set(base) - used):
    print('component', name)
for name in sorted(set(templates) - seen):
    if f'"{name}"' not in in_code:
        print('template', name)
if '--levels' in sys.argv:
    on_the_way, _ = reached_from(f for f in scenes if f.parent.name != 'examples')
    for name in sorted((set(base) & used) - on_the_way):
        print('only in examples', name)
