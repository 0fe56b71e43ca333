#!/usr/bin/env bash
# shorten.sh FOLDER: takes the letters out of a package's pixel fonts that no text of the game uses. Players type nothing, so
# nothing else is ever shown. What a font can't be shortened by stays whole.
set -euo pipefail
fonts=$(readlink -f "$1")
cd "$(dirname "$(readlink -f "$0")")/.."

for python in python3 /usr/bin/python3 ""; do
  if [ -n "$python" ] && "$python" -c "import fontTools.subset" 2>/dev/null; then break; fi
done
[ -n "$python" ] || { echo "The fonts stay whole. With python3-fonttools the package would be 26 MB smaller."; exit; }

letters=$(mktemp)
trap 'rm -f "$letters" "$letters.ttf"' EXIT
find assets game engine -type f \( -name '*.json' -o -name '*.txt' -o -name '*.cpp' -o -name '*.h' \) -exec cat {} + >"$letters"
# Capitals may be made of small letters, and U+F000 is the zero with a stroke.
for font in "$fonts"/Galmuri*.ttf; do
  "$python" -m fontTools.subset "$font" --text-file="$letters" --unicodes=20-7e,a0-17f,400-4ff,f000 --layout-features= --output-file="$letters.ttf" 2>/dev/null
  cp "$letters.ttf" "$font"
done
