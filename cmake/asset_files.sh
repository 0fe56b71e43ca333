#!/bin/sh
# asset_files.sh FILE: writes the names of all assets into the file, as a list for C++. It is touched only when they changed.
set -eu
{ git ls-files assets 2>/dev/null | grep . && ls assets/Fonts/*.tt? assets/Fonts/*.pcf || find assets ! -type d; } |  # no history knows the fonts
  grep -vE '/README\.md$|/BuildStamp\.txt$' | sort -u |
  sed 's|^assets/|"|; s|$|",|' >"$1.new"
if cmp -s "$1.new" "$1"; then rm "$1.new"; else mv "$1.new" "$1"; fi
