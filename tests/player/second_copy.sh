#!/usr/bin/env bash
# second_copy.sh PLAYER: a second copy is turned away from the first one's directory, and leaves its files alone.
set -eu
data=$(mktemp -d)
trap 'rm -r "$data"' EXIT
play=("$1" --play - --scene engine --size 48x64 --data "$data")

coproc "${play[@]}"
first=$COPROC_PID
echo 'wait 1' >&"${COPROC[1]}"
read -r <&"${COPROC[0]}"
touch "$data/.temporary/unsaved"
"${play[@]}" < /dev/null 2>&1 | grep 'running already'
[ -e "$data/.temporary/unsaved" ]

kill -9 "$first"
wait "$first" || true
"${play[@]}" < /dev/null
