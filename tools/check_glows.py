#!/usr/bin/env python3
"""After the end the doors of the hall glow while something behind them is missing. All seeds, plants,
altars, trinkets, weapons and charms of a level stand in the lists of the same glow; souls don't count."""
import re
import sys
from pathlib import Path

GLOW = re.compile(r'"type": "DoorSecretGlow"[^{}]*')
SOULS = re.compile(r'"template": "soul_bundle"[^{}]*\{[^{}]*\}')
THING = re.compile(r'"type": "(?:DropItem|Charm)"[^{}]*"uniqueId": "(\w+)"'
                   r'|"type": "HealPlant", "id": "(\w+)"'
                   r'|"type": "BaseKey", "uniqueId": "(shrine_\w+)"')
hall = Path('assets/scenes/lvl_HallOfDoors.json')
glows = [set(re.findall(r'"(\w+)"', glow[0])) for glow in GLOW.finditer(hall.read_text())]
wrong = 0
for file in set(Path('assets/scenes').glob('lvl*.json')) - {hall}:
    level = SOULS.sub('', file.read_text())
    things = {id for found in THING.findall(level) for id in found if id}
    glow = max(glows, key=lambda one: len(one & things))
    for missing in sorted(things - glow):
        wrong += 1
        print(f'{file.stem}: nothing in the hall tells that {missing} is missing')
sys.exit(wrong > 0)
