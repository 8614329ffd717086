# Sourced by ./play and ./test: installs what is missing, then builds what has changed.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# up_to_date STAMP PATH...: nothing below the paths is newer than the stamp. Folders count too, so that removed
# files show.
up_to_date() {
  local stamp=$1
  shift
  [ -f "$stamp" ] && [ -z "$(find "$@" -newer "$stamp" -print -quit)" ]
}

# once_for STAMP PATH... -- COMMAND...: runs the command when a path has changed since it last succeeded. Whoever
# comes meanwhile waits for it.
once_for() {
  local stamp=$1 paths=()
  shift
  while [ "$1" != -- ]; do
    paths+=("$1")
    shift
  done
  shift
  up_to_date "$stamp" "${paths[@]}" && return
  mkdir -p "$(dirname "$stamp")"
  (
    flock -n 9 || { echo "Waiting for another build in this folder"; flock 9; }
    up_to_date "$stamp" "${paths[@]}" && exit
    touch "$stamp.begun"
    "$@" 9>&-
    mv "$stamp.begun" "$stamp"
  ) 9>"$stamp.lock"
}

# What apt-get says matters only when it fails. While the package system is busy with its own updates, this waits.
apt_get() {
  local log=build/packages.log run=(env) told=
  [ "$(id -u)" -eq 0 ] || run=(sudo env)
  until "${run[@]}" LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" >"$log" 2>&1; do
    grep -q 'Could not get lock' "$log" || { cat "$log"; return 1; }
    [ -n "$told" ] || echo "Waiting for the package system, which is busy"
    told=yes
    sleep 3
  done
}

install_packages() {
  local wanted missing
  wanted=$(sort packages.txt)
  missing=$(comm -23 <(echo "$wanted") <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort))
  [ -z "$missing" ] && return
  echo "Installing: "$missing
  apt_get update
  apt_get install -y --no-install-recommends $missing
}

# The folder in which a build was set up, if there is one.
home_of() { sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$1/CMakeCache.txt" 2>/dev/null || true; }

# build TYPE TARGET...: builds into build/TYPE (release or debug).
build() {
  local type=$1
  shift
  if [ -f "build/$type/build.ninja" ] && [ "$(home_of "$type")" != "$PWD" ]; then
    echo "This folder has been copied or has another name now: building anew"
    rm -rf "build/$type"
  fi
  if [ ! -f "build/$type/build.ninja" ]; then
    echo "Building the $type program for the first time; later only what has changed"
    cmake -S . -B "build/$type" -G Ninja -DCMAKE_BUILD_TYPE="${type^}" >/dev/null
  fi
  local options=()
  [ -t 1 ] || options=(-- --quiet)  # a terminal shows the progress in one line
  NINJA_STATUS="[%f of %t steps, %e s] " cmake --build "build/$type" --target "$@" "${options[@]}"
}

# The maker draws and packs everything the game shows into build/content, and only what has changed.
make_content() {
  build release maker
  build/release/content/maker content build/content
}

CODE="CMakeLists.txt engine Classes host server"
once_for build/packages.stamp packages.txt -- install_packages
