#!/usr/bin/env bash
# A scene may lack what the game looks up in it. Following nothing ends the game, following an empty
# Ref only the hook that does it. The compiler doesn't mind, so this test does.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

component='(get|getInChildren|getInParents|first)<[A-Za-z0-9_:]+>\([^()]*\)'
object='(child|findWithTag|world\(\)\.find)\([^()]*\)'
if grep -rnE "\b($component|$object)->" game; then
    echo "These look-ups are followed unasked: keep what they find in a Ref, or ask whether it is there"
    exit 1
fi
