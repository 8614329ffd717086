#!/usr/bin/env bash
# Anna and Bob play on the same server, each in a program of their own: play.sh SERVER CONTENT PROGRAM
set -euo pipefail
drives=$(dirname "$(readlink -f "$0")")
place=$(mktemp -d)
trap 'kill -9 $(jobs -p) 2>/dev/null || true; rm -rf "$place"' EXIT
cd "$place"
export MG3_STORE_KEY=together # the server and both games need the same key

"$1" --data server --content "$2" >address &
until [ -s address ]; do sleep 0.05; done
program=$3
play() {
  exec "$program" --offscreen --fast --server "$(cat address)" --account "$1" --data "$1" --drive "$drives/$1.drive"
}
play anna &
(play bob)
wait $!

# On his visit Bob must see the same objects as Anna at home. `sed` removes their y on the screen, because the
# game shows a visited farm lower than the player's own.
things() { grep -o 'FixedObject.*' "$1" | sed 's/, [-0-9.]*,/,/' | sort; }
for area in diner farm; do
  diff <(things anna.$area) <(things bob.$area)
done
