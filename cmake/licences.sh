# Puts the full texts of all licences into one file, which the game's credits show on phones.
# Read by prepare.sh; the current folder is the project's.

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

# Debian's files keep blank lines as " ." and indent the texts.
plain_licence() { sed -E 's/^ \.$//; s/^ //' "$1"; printf '\n\n'; }

collect_licences() {
  local file name package
  mkdir -p assets/Credits
  {
    for file in assets/Fonts/Licences/*.txt; do
      printf '@@ %s\n' "$(basename "$file" .txt)"
      plain_licence "$file"
    done
    while IFS='|' read -r name package; do
      printf '@@ %s\n' "$name"
      plain_licence "/usr/share/doc/$package/copyright"
    done <<<"$libraries"
  } >assets/Credits/licenses_mobile.txt
}
