# shellcheck shell=bash disable=SC2034
# What play and test share: getting this machine ready and building, with a word on what is going on.
# Read by them; the current folder is the project's.

packages="xfonts-wqy fonts-wqy-zenhei fonts-vlgothic g++ cmake ninja-build pkg-config ca-certificates
  libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri libfreetype-dev libvorbis-dev libpng-dev
  libbox2d-dev libtbb-dev nlohmann-json3-dev libutf8proc-dev libfmt-dev libspdlog-dev"
test_packages="ccache libgtest-dev libbenchmark-dev"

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

# install PACKAGE…: those that are missing. Where nobody here may do that, it says what an administrator has to run.
install() {
  local known package missing=() as_root=()
  known=$(dpkg-query -W -f=' ${Package} ${Status}\n' "$@" 2>/dev/null) || true
  for package in "$@"; do
    [[ $known =~ " $package "[a-z]+" ok installed" ]] || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  local command=(apt-get install -y --no-install-recommends "${missing[@]}")
  if [ "$(id -u)" != 0 ]; then
    as_root=(sudo)
    if ! command -v sudo >/dev/null || ! sudo -v; then
      say "Some packages are missing. An administrator has to run this once:"
      echo "  apt-get update && ${command[*]}" >&2
      exit 1
    fi
  fi
  say "Installing ${missing[*]} …"
  {
    "${as_root[@]}" apt-get update || true  # a list that can't be read matters only when a package is missing from it
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive "${command[@]}" -o APT::Status-Fd=1 -o APT::Keep-Downloaded-Packages=false
  } 2>&1 </dev/null | apt_progress >build/installed.log || { cat build/installed.log >&2; say "That failed: ${command[*]}"; exit 1; }
}

# Debian's npm asks for hundreds of packages that only build add-ons. For one font family they are unpacked, not installed.
unpacked_npm() {
  local folder=$PWD/build/npm
  rm -rf "$folder"
  mkdir "$folder"
  # shellcheck disable=SC2046
  (cd "$folder" && apt-get download $(apt-get install -s --no-install-recommends npm | awk '/^Inst/ { print $2 }'))
  find "$folder" -name '*.deb' -exec dpkg-deb -x {} "$folder" \;
  NODE_PATH=$(printf '%s:' "$folder"/usr/share/nodejs "$folder"/usr/lib/nodejs "$folder"/usr/lib/*/nodejs) \
    node "$folder/usr/share/nodejs/npm/bin/npm-cli.js" "$@" && rm -rf "$folder"
}

fetch_fonts() {
  local npm=npm
  command -v npm >/dev/null || npm=unpacked_npm
  say "Fetching the fonts …"
  quietly $npm install --no-audit --no-fund --no-package-lock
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

# Shows what a build does, and nothing at all when there is nothing to do.
build_progress() {
  local line steps=0
  while IFS= read -r line; do
    case $line in
      "ninja: Entering"* | "ninja: no work"* | *"Re-checking globbed"* | *"Re-running CMake"* | "-- "*) ;;
      "["*" of "*"] "*)
        [ $steps = 0 ] && echo "Building …"
        steps=1
        if [ -t 2 ]; then live "$line"; else echo "$line"; fi
        ;;
      *) live ""; echo "$line" ;;
    esac
  done
  if [ $steps = 1 ]; then live ""; fi
}

# build PRESET TARGET…: sets the build up once, then builds and shows how far it is. What was set up for tests plays as well.
build() {
  local preset=$1 folder=build
  shift
  [ "$preset" = sanitize ] && folder=build-sanitize
  if [ ! -f "$folder/build.ninja" ] || { [ "$preset" = test ] && ! grep -q '^CMAKE_COMPILE_WARNING_AS_ERROR.*=ON' "$folder/CMakeCache.txt"; }; then
    say "Setting up the build …"
    quietly cmake --preset "$preset"
  fi
  NINJA_STATUS="[%f of %t] " ninja -C "$folder" "$@" 2>&1 | build_progress >&2 || { say "The build failed."; exit 1; }
}
