#!/usr/bin/env bash
# Puts the fonts of the installed packages into assets/Fonts, where the game looks for them, and the texts of all licences
# into one file, which the game's credits show on phones. Says what is missing, if anything is.
#
# Where there are no Debian packages, the fonts are taken from the folder FONTS, and the licences from the folder LICENCES, by
# the names in the lists below: FONTS/…/wqy-zenhei.ttc, LICENCES/SDL.txt or LICENCES/SDL/copyright.
set -euo pipefail
shopt -s inherit_errexit
cd "$(dirname "$(readlink -f "$0")")/.."

# name in the game | package of Debian or npm | its file
fonts="Galmuri14 galmuri Galmuri14.ttf
Galmuri11 galmuri Galmuri11.ttf
Galmuri11-Bold galmuri Galmuri11-Bold.ttf
Galmuri11-Condensed galmuri Galmuri11-Condensed.ttf
Galmuri9 galmuri Galmuri9.ttf
Galmuri7 galmuri Galmuri7.ttf
GalmuriMono11 galmuri GalmuriMono11.ttf
WenQuanYi12 xfonts-wqy wenquanyi_9pt.pcf
WenQuanYi15 xfonts-wqy wenquanyi_11pt.pcf
WenQuanYiZenHei fonts-wqy-zenhei wqy-zenhei.ttc
VLGothic fonts-vlgothic VL-PGothic-Regular.ttf"

# name in the credits | Debian package
libraries="SDL|libsdl2-dev
Box2D|libbox2d-dev
FreeType|libfreetype-dev
Vorbis|libvorbis-dev
Ogg|libogg-dev
libpng|libpng-dev
oneTBB|libtbb-dev
JSON for Modern C++|nlohmann-json3-dev
utf8proc|libutf8proc-dev
{fmt}|libfmt-dev
spdlog|libspdlog-dev"

missing() {
  echo "$1 is missing. Packages of Debian and npm bring it ($packages; npm install); elsewhere name the folders that hold fonts" \
    "and licences: FONTS=… LICENCES=… cmake/collect.sh" >&2
  exit 1
}
packages="$(cut -d' ' -f2 <<<"$fonts" | grep -v galmuri | sort -u | paste -sd' ') $(cut -d'|' -f2 <<<"$libraries" | paste -sd' ')"

# font PACKAGE FILE: where it lies.
font() {
  local found=
  [ -z "${FONTS-}" ] || found=$(find -L "$FONTS" -name "$2" -print -quit)
  if [ -z "$found" ] && [ "$1" = galmuri ]; then found=node_modules/galmuri/dist/$2; fi
  if [ -z "$found" ] && command -v dpkg >/dev/null; then found=$(dpkg -L "$1" 2>/dev/null | grep "/$2\$") || true; fi
  [ -f "$found" ] || missing "The font $2"
  echo "$found"
}

# licence NAME PACKAGE: where its text lies.
licence() {
  local file
  for file in ${LICENCES:+"$LICENCES/$1.txt" "$LICENCES/$1/copyright" "$LICENCES/$2.txt" "$LICENCES/$2/copyright"} \
    "node_modules/$2/dist/LICENSE.txt" "/usr/share/doc/$2/copyright"; do
    if [ -f "$file" ]; then echo "$file"; return; fi
  done
  missing "The licence of $1"
}

# Debian's files keep blank lines as " ." and indent the texts. A licence that they name by a path has a heading of its own.
plain_licence() {
  sed -E 's/^ \.$//; s/^ //' "$1" |
    perl -0pe 's{(On Debian|The complete text|A copy of)((?!\n\s*\n).)*?/common-licenses/([\w.-]*\w)[\x27"`\x{201d}]*(\s+file)?\.?}{The full text stands under $3.}gs'
  printf '\n\n'
}

mkdir -p assets/Fonts assets/Credits
while read -r name package file; do
  found=$(font "$package" "$file")
  cp -f "$found" "assets/Fonts/$name.${file##*.}"
done <<<"$fonts"

# text HEADING PACKAGE: a part of the credits.
text() {
  local found
  found=$(licence "$1" "$2")
  printf '@@ %s\n' "$1"
  plain_licence "$found"
}

# Licences that texts only name follow in full, each once.
named() {
  local name file
  while read -r name; do
    for file in ${LICENCES:+"$LICENCES/$name"} "/usr/share/common-licenses/$name"; do [ ! -f "$file" ] || break; done
    [ -f "$file" ] || missing "The licence $name"
    printf '@@ %s\n' "$name"
    cat "$file"
    printf '\n\n'
  done < <(grep -oP 'stands under \K[\w.-]*\w' <<<"$1" | sort -u)
}

of_fonts=$(cut -d' ' -f2 <<<"$fonts" | sort -u | while read -r package; do text "$package" "$package"; done)
of_libraries=$(while IFS='|' read -r name package; do text "$name" "$package"; done <<<"$libraries")
of_named=$(named "$of_fonts$of_libraries")
printf '%s\n\n\n' "$of_fonts" "$(named "$of_fonts")" >assets/Fonts/Licences.txt

# Written last and whole: once it is there, nothing is missing.
printf '%s\n\n\n' "$of_fonts" "$of_libraries" "$of_named" >assets/Credits/licenses_mobile.txt
