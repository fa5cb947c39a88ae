#!/usr/bin/env python3
"""After the end the doors of the hall glow while something behind them is missing. All seeds, plants,
altars, trinkets, weapons and charms of a level stand in the lists of the same glow; souls don't count.
And whatever they tell of counts for a save's per cent, so that none glows at 100 %."""
import re
import sys
from pathlib import Path

GLOW = re.compile(r'"type": "DoorSecretGlow"[^{}]*')
SOULS = re.compile(r'"template": "soul_bundle"[^{}]*\{[^{}]*\}')
THING = re.compile(r'"type": "(?:DropItem|Charm)"[^{}]*"uniqueId": "(\w+)"'
                   r'|"type": "HealPlant", "id": "(\w+)"'
                   r'|"type": "BaseKey", "uniqueId": "(shrine_\w+)"')
COUNTERS = {'shrine_count': r'shrine_\w+', 'trinket_collect_count': r'trinket_\w+',
            'truth_tablet_count': r'drop_truth\w+|owl_\w+',  # an owl leaves a shard of one
            'weapon_count': 'daggers|hammer|umbrella|sword_heavy',
            'plant_count': r'\w+_plant', 'seed_total_collected': r'\w+_seed'}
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

slot = Path('assets/templates/save_slot.json').read_text()
stats = set(re.findall(r'"id": "(\w+)", (?:"count": \d+, )?"weight"', slot))
counted = re.compile('|'.join(things for counter, things in COUNTERS.items() if counter in stats))
told = {id for glow in glows for id in glow if not re.fullmatch(r'type|DoorSecretGlow|\w+ToCheck', id)}
for thing in sorted(told):
    if not counted.fullmatch(thing) and not stats & {thing, f'drop_{thing}'}:
        wrong += 1
        print(f"{thing}: a glow tells that it is missing, but it doesn't count for a save's per cent")
sys.exit(wrong > 0)
