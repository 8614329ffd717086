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

install_packages() {
  local wanted missing run=()
  wanted=$(sort packages.txt)
  missing=$(comm -23 <(echo "$wanted") <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort))
  [ -z "$missing" ] && return
  [ "$(id -u)" -eq 0 ] || run=(sudo)
  echo "Installing: "$missing
  # The package system may be busy with its own updates. What it says matters only when it fails.
  local log=build/packages.log apt=(apt-get -qq -o DPkg::Lock::Timeout=600)
  { "${run[@]}" "${apt[@]}" update &&
    "${run[@]}" env DEBIAN_FRONTEND=noninteractive "${apt[@]}" install -y --no-install-recommends $missing; } >"$log" 2>&1 ||
    { cat "$log"; return 1; }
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
