# What play and test share: getting this machine ready and building, with a word on what is going on.
# Read by them; the current folder is the project's.

. cmake/fonts.sh
. cmake/licences.sh

packages="$font_packages g++ cmake ninja-build ccache pkg-config ca-certificates
  libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri libfreetype-dev libvorbis-dev libpng-dev
  libbox2d-dev libtbb-dev nlohmann-json3-dev libutf8proc-dev libfmt-dev libspdlog-dev libgtest-dev libbenchmark-dev"

say() { printf '\033[1m%s\033[0m\n' "$*" >&2; }

as_root() { if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi; }

# Runs quietly; what it printed is shown only when it failed.
quietly() {
  local log
  log=$(mktemp)
  "$@" >"$log" 2>&1 </dev/null || { cat "$log" >&2; rm -f "$log"; say "That failed: $*"; exit 1; }
  rm -f "$log"
}

install_packages() {
  local missing="" package
  for package in $packages; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q "ok installed" || missing="$missing $package"
  done
  command -v npm >/dev/null || missing="$missing nodejs npm"
  [ -n "$missing" ] || return 0
  say "Installing$missing …"
  quietly as_root apt-get update
  # shellcheck disable=SC2086
  quietly as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends $missing
}

install_fonts() {
  say "Fetching the fonts …"
  quietly npm install --no-audit --no-fund --no-package-lock
  collect_fonts
}

# Looks after packages and fonts only when their lists changed since the last time.
prepare() {
  local lists
  lists=$({ cat cmake/prepare.sh cmake/fonts.sh cmake/licences.sh package.json; } | cksum)
  [ -f assets/Credits/licenses_mobile.txt ] && [ "$lists" = "$(cat build/prepared 2>/dev/null)" ] && return
  install_packages
  install_fonts
  collect_licences
  mkdir -p build
  echo "$lists" >build/prepared
}

# Shows what a build does on one line that changes, and nothing at all when there is nothing to do.
progress() {
  awk -v live="$([ -t 2 ] && echo 1)" '
    /^ninja: (Entering|no work)/ || /Re-checking globbed|Re-running CMake|^-- / { next }
    /^\[[0-9]+ of [0-9]+\] / {
      if (!steps++) print "Building …"
      if (live) printf "\r\033[K%s", substr($0, 1, 100); else print
      fflush(); next
    }
    { if (live && steps) print ""; print }
    END { if (live && steps) print "" }'
}

# build PRESET: configures once, then builds and shows how far it is.
build() {
  local preset=$1 folder=build
  [ "$preset" = sanitize ] && folder=build-sanitize
  if [ ! -f "$folder/build.ninja" ]; then
    say "Setting up the build …"
    quietly cmake --preset "$preset"
  fi
  shift
  NINJA_STATUS="[%f of %t] " ninja -C "$folder" "$@" 2>&1 | progress >&2 || { say "The build failed."; exit 1; }
}
