#!/usr/bin/env bash
# Puts the fonts of the installed packages into assets/Fonts, where the game looks for them, and the texts of all licences
# into one file, which the game's credits show on phones. Says what is missing, if anything is.
set -euo pipefail
cd "$(dirname "$(readlink -f "$0")")/.."

# name in the game | package of Debian or npm | its file
fonts="Galmuri14 galmuri dist/Galmuri14.ttf
Galmuri11 galmuri dist/Galmuri11.ttf
Galmuri11-Bold galmuri dist/Galmuri11-Bold.ttf
Galmuri11-Condensed galmuri dist/Galmuri11-Condensed.ttf
Galmuri9 galmuri dist/Galmuri9.ttf
Galmuri7 galmuri dist/Galmuri7.ttf
GalmuriMono11 galmuri dist/GalmuriMono11.ttf
WenQuanYi12 xfonts-wqy wenquanyi_9pt.pcf
WenQuanYi15 xfonts-wqy wenquanyi_11pt.pcf
WenQuanYiZenHei fonts-wqy-zenhei wqy-zenhei.ttc
VLGothic fonts-vlgothic VL-PGothic-Regular.ttf"

# name in the credits | Debian package
libraries="SDL|libsdl2-dev
Box2D|libbox2d-dev
FreeType|libfreetype-dev
Vorbis|libvorbis-dev
libpng|libpng-dev
oneTBB|libtbb-dev
JSON for Modern C++|nlohmann-json3-dev
utf8proc|libutf8proc-dev
{fmt}|libfmt-dev
spdlog|libspdlog-dev"

need() { [ -f "$2" ] || { echo "The package $1 is missing. ./play installs it." >&2; exit 1; }; }

# Debian's files keep blank lines as " ." and indent the texts.
plain_licence() { sed -E 's/^ \.$//; s/^ //' "$1"; printf '\n\n'; }

mkdir -p assets/Fonts/Licences assets/Credits
while read -r name package file; do
  if [ "$package" = galmuri ]; then
    file=node_modules/galmuri/$file
    licence=node_modules/galmuri/dist/LICENSE.txt
  else
    file=$(dpkg -L "$package" 2>/dev/null | grep "/$file\$") || true
    licence=/usr/share/doc/$package/copyright
  fi
  need "$package" "$file"
  cp -f "$file" "assets/Fonts/$name.${file##*.}"
  cp -f "$licence" "assets/Fonts/Licences/$package.txt"
done <<<"$fonts"

# Written last and whole: once it is there, nothing is missing.
credits=$(
  for file in assets/Fonts/Licences/*.txt; do
    printf '@@ %s\n' "$(basename "$file" .txt)"
    plain_licence "$file"
  done
  while IFS='|' read -r name package; do
    need "$package" "/usr/share/doc/$package/copyright"
    printf '@@ %s\n' "$name"
    plain_licence "/usr/share/doc/$package/copyright"
  done <<<"$libraries"
)
printf '%s\n\n\n' "$credits" >assets/Credits/licenses_mobile.txt
