# Puts the fonts of the installed packages, with their licences, into assets/Fonts, where the game looks for them.
# Read by prepare.sh; the current folder is the project's.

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

font_packages="xfonts-wqy fonts-wqy-zenhei fonts-vlgothic"

collect_fonts() {
  local name package file licence
  mkdir -p assets/Fonts/Licences
  while read -r name package file; do
    if [ -d "node_modules/$package" ]; then
      file=node_modules/$package/$file
      licence=$(dirname "$file")/LICENSE.txt
    else
      file=$(dpkg -L "$package" | grep "/$file\$")
      licence=$(dpkg -L "$package" | grep '/copyright$')
    fi
    cp -f "$file" "assets/Fonts/$name.${file##*.}"
    cp -f "$licence" "assets/Fonts/Licences/$package.txt"
  done <<<"$fonts"
}
