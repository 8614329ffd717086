# Sourced by ./play and ./test: installs what is missing, then builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_packages() {
  local missing=() name
  for name in $(cat packages.txt); do
    dpkg-query -W -f='${db:Status-Status}' "$name" 2>/dev/null | grep -qx installed || missing+=("$name")
  done
  [ ${#missing[@]} -eq 0 ] && return
  local run=()
  [ "$(id -u)" -eq 0 ] || run=(sudo)
  echo "Installing: ${missing[*]}"
  "${run[@]}" apt-get update -qq
  "${run[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
}

# build TYPE TARGET...: builds into build/TYPE (release or debug).
build() {
  local type=$1
  shift
  local dir=build/$type
  if [ ! -f "$dir/build.ninja" ]; then
    cmake -S . -B "$dir" -G Ninja -DCMAKE_BUILD_TYPE="${type^}" >/dev/null
  fi
  cmake --build "$dir" --target "$@" -- --quiet
}

# The maker draws and packs everything the game shows into build/content, and only what has changed.
make_content() {
  build release maker
  build/release/content/maker content build/content
}
