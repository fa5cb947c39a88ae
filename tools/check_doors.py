#!/usr/bin/env python3
"""Every door of a level leads to a level that exists, and to one of its doors."""
import re
import sys
from pathlib import Path

TRIGGER = re.compile(r'\{[^{}]*"sceneToLoad": "([^"]*)"[^{}]*\}')
levels = {file.stem: file.read_text() for file in Path('assets/scenes').rglob('*.json')}
wrong = 0
for name, text in levels.items():
    for trigger in TRIGGER.finditer(text):
        scene, door = trigger[1], re.search('"targetDoor": "([^"]*)"', trigger[0])
        if scene not in levels:
            wrong += 1
            print(f'{name}: a door leads to {scene}, which does not exist')
        elif door and f'"doorId": "{door[1]}"' not in levels[scene]:
            wrong += 1
            print(f'{name}: a door leads to "{door[1]}" in {scene}, which has no such door')
sys.exit(wrong > 0)
