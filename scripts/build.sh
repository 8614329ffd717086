# ./play and ./test source this file. It installs missing packages, makes the content, and defines `build`.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
mkdir -p build
export PATH=/usr/bin:$PATH  # the pkg-config of conda or Homebrew doesn't know Debian's packages

# once_for STAMP PATH... -- COMMAND...: runs the command if the file STAMP is missing, or older than something
# below the paths. A successful run renews STAMP. Only one such command runs at a time, even when ./play and
# ./test run together.
once_for() {
  [ -w build ] || return 0  # another account of the computer plays what is there
  local stamp=$1 paths=()
  shift
  while [ "$1" != -- ]; do
    paths+=("$1")
    shift
  done
  shift
  (
    # After `sudo ./play`, the project's owner can go on without sudo.
    [ "$(id -u)" -ne 0 ] || trap 'chown -Rf --reference=. build || true' EXIT
    flock -n 9 || { echo "Waiting for the ./play or ./test that builds"; flock 9; }
    [ -f "$stamp" ] && [ -z "$(find "${paths[@]}" -newer "$stamp" -print -quit)" ] && exit
    touch "$stamp.begun"
    "$@" 9>&-
    mv "$stamp.begun" "$stamp"
  ) 9>build/lock
}

install_packages() {
  local packages as_root=()
  packages=$(cat packages.txt)
  dpkg --status $packages &>/dev/null && return
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  echo "Installing packages"
  # `update` also fails when only a source of other software is out of order.
  if ! "${as_root[@]}" sh -c 'apt-get -qq update
      DEBIAN_FRONTEND=noninteractive apt-get -qq -o DPkg::Lock::Timeout=600 install \
        --no-install-recommends "$@" >/dev/null' - $packages; then
    echo "If you may not use sudo, ask root to run: apt-get install" $packages
    exit 1
  fi
}

# drop_moved TYPE: removes build/TYPE if the project was moved or copied, as CMake's files name their folder.
drop_moved() {
  local home
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$1/CMakeCache.txt" 2>/dev/null || true)
  if [ -n "$home" ] && ! [ "$home" -ef . ]; then rm -rf "build/$1" build/play.stamp build/debug.stamp; fi
}

# build TYPE [TARGET...]: builds the targets, by default all, in build/TYPE. TYPE is release or debug.
build() {
  local type=$1 most options=()
  shift
  drop_moved "$type"
  if [ ! -f "build/$type/build.ninja" ]; then
    echo "Building the $type program for the first time; later only what has changed"
    cmake --preset "$type" >/dev/null
  fi
  [ -t 1 ] || options=(--quiet)
  # Each compiler takes up to half a gigabyte of memory.
  most=$(awk '/^MemAvailable/ { print int($2 / 500000) + 1 }' /proc/meminfo)
  [ "$most" -gt "$(nproc)" ] || options+=(-j "$most")
  NINJA_STATUS="[%f of %t steps, %e s] " ninja -C "build/$type" "${options[@]}" "$@"
}

make_content() {
  build release maker
  build/release/content/maker content build/content
}

CODE="CMakeLists.txt engine Classes host server"
install_packages
once_for build/content.stamp CMakeLists.txt content -- make_content
