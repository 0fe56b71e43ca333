# shellcheck shell=bash disable=SC2034
# What play and test share: getting this machine ready and building, with a word on what is going on.
# Read by them; the current folder is the project's.

packages="xfonts-wqy fonts-wqy-zenhei fonts-vlgothic g++ cmake ninja-build pkg-config ca-certificates
  libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri libfreetype-dev libvorbis-dev libpng-dev
  libbox2d-dev libtbb-dev nlohmann-json3-dev libutf8proc-dev libfmt-dev libspdlog-dev"
test_packages="ccache libgtest-dev libbenchmark-dev python3-fonttools"

say() { printf '\033[1m%s\033[0m\n' "$*" >&2; }

# Runs quietly; what it printed is shown only when it failed.
quietly() {
  local log
  log=$(mktemp)
  "$@" >"$log" 2>&1 </dev/null || { cat "$log" >&2; rm -f "$log"; say "That failed: $*"; exit 1; }
  rm -f "$log"
}

# One line that changes, where somebody watches.
live() { if [ -t 2 ]; then printf '\r\033[K%s' "${1:0:100}" >&2; fi; }

# Shows how far apt-get is; everything else that it prints passes.
apt_progress() {
  local line share what
  while IFS= read -r line; do
    case $line in
      dlstatus:* | pmstatus:*) IFS=: read -r _ _ share what <<<"$line"; live "${share%.*} %  $what" ;;
      *) echo "$line" ;;
    esac
  done
  live ""
}

# install PACKAGE…: those that are missing. Where nobody here may do that, it says what an administrator has to run; on systems
# without Debian's packages, what has to be there already.
install() {
  if ! command -v apt-get >/dev/null; then
    [ -f build/build.ninja ] || say "This system has no apt-get. The game needs what Debian calls" "$@"
    return
  fi
  local known package missing=() as_root=() password=''
  known=$(dpkg-query -W -f=' ${Package} ${Status}\n' "$@" 2>/dev/null) || true
  for package in "$@"; do
    [[ $known =~ " $package "[a-z]+" ok installed" ]] || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  local command=(apt-get install -y --no-install-recommends "${missing[@]}")
  if [ "$(id -u)" != 0 ]; then
    as_root=(sudo)
    if command -v sudo >/dev/null && ! sudo -n true 2>/dev/null; then password=" This is what your password is asked for."; fi
  fi
  say "Installing ${missing[*]} …$password"
  if [ "$(id -u)" != 0 ] && ! { command -v sudo >/dev/null && sudo -v; }; then
    say "That needs an administrator, who has to run this once:"
    echo "  apt-get update && ${command[*]}" >&2
    exit 1
  fi
  {
    "${as_root[@]}" apt-get update || true  # a list that can't be read matters only when a package is missing from it
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive "${command[@]}" -o APT::Status-Fd=1 -o APT::Keep-Downloaded-Packages=false
  } 2>&1 </dev/null | apt_progress >build/installed.log || { cat build/installed.log >&2; say "That failed: ${command[*]}"; exit 1; }
}

# Debian's npm asks for hundreds of packages that only build add-ons. For one font family they are unpacked, not installed.
npm_folder=$PWD/build/npm
unpack_npm() (
  local line wanted done=0
  rm -rf "$npm_folder"
  mkdir "$npm_folder"
  mapfile -t wanted < <(apt-get install -s --no-install-recommends npm | awk '/^Inst/ { print $2 }')
  cd "$npm_folder"
  # The first that fails ends it: without a network, hundreds would fail one after the other.
  while IFS= read -r line; do
    case $line in
      Get:*) done=$((done + 1)); live "$((done * 100 / ${#wanted[@]})) %  npm" ;;
      Err:*) live ""; say "That can't be fetched: ${line#Err:* }. Is there a network?"; kill $!; exit 1 ;;
      Fetched* | W:*) ;;
      *) live ""; echo "$line" >&2 ;;
    esac
  done < <(exec apt-get download -o Acquire::Retries=0 -o Acquire::http::Timeout=20 "${wanted[@]}" 2>&1)
  wait $!
  live ""
  for line in *.deb; do dpkg-deb -x "$line" .; done
)
unpacked_npm() {
  NODE_PATH=$(printf '%s:' "$npm_folder"/usr/share/nodejs "$npm_folder"/usr/lib/nodejs "$npm_folder"/usr/lib/*/nodejs) \
    node "$npm_folder/usr/share/nodejs/npm/bin/npm-cli.js" "$@"
}

fetch_fonts() {
  if [ -z "${FONTS-}" ]; then
    local npm=npm
    say "Fetching the fonts, up to 30 MB …"
    if ! command -v npm >/dev/null && command -v apt-get >/dev/null; then npm=unpacked_npm; unpack_npm; fi
    quietly $npm install --no-audit --no-fund --no-package-lock --fetch-retries=1 --fetch-timeout=20000
    rm -rf "$npm_folder"
  fi
  quietly cmake/collect.sh
}

# prepare PACKAGE…: what the game needs, and these packages too.
prepare() {
  local collected=assets/Credits/licenses_mobile.txt fonts=there
  if [ ! -f $collected ] || [ -n "$(find package.json cmake/collect.sh -newer $collected)" ]; then
    fonts=missing
    command -v npm >/dev/null || set -- "$@" nodejs
  fi
  mkdir -p build
  # shellcheck disable=SC2086
  install $packages "$@"
  [ $fonts = there ] || fetch_fonts
}

# Shows what a build does, and nothing at all when there is nothing to do. Whatever was built with a warning is written into
# the file $1.
build_progress() {
  local line built='' steps=0
  while IFS= read -r line; do
    case $line in
      "ninja: Entering"* | "ninja: no work"* | *"Re-checking globbed"* | *"Re-running CMake"* | "-- "*) ;;
      "["*" of "*"] "*)
        [ $steps = 0 ] && echo "Building …"
        steps=1
        built=${line##* }
        if [ -t 2 ]; then live "$line"; else echo "$line"; fi
        ;;
      *)
        live ""
        echo "$line"
        case $line in *" warning: "*) echo "$built" >>"$1" ;; esac
        ;;
    esac
  done
  if [ $steps = 1 ]; then live ""; fi
}

# Whether a build folder was set up for the project as it lies here. One that was moved or copied with it builds the old place.
fits() { [ -f "$1/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt"; }

# build play|test|sanitize TARGET…: sets the build up once, then builds and shows how far it is. Warnings keep nobody from
# playing, as newer compilers warn of more; tests end with them, also when it was ./play that built.
build() {
  local kind=$1 folder=build preset=play warned
  shift
  [ "$kind" = sanitize ] && folder=build-sanitize preset=sanitize
  warned=$PWD/$folder/warned
  if ! fits $folder; then
    say "Setting up the build …"
    quietly cmake --preset $preset --fresh
    rm -f "$warned"
  fi
  if [ "$kind" != play ] && [ -f "$warned" ]; then
    (cd $folder && xargs rm -f <"$warned")
    rm "$warned"
  fi
  NINJA_STATUS="[%f of %t] " ninja -C $folder "$@" 2>&1 | build_progress "$warned" >&2 || { say "The build failed."; exit 1; }
  if [ "$kind" != play ] && [ -f "$warned" ]; then say "The build printed warnings."; exit 1; fi
}
