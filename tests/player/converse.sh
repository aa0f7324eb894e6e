#!/usr/bin/env bash
# converse.sh PLAYER: a program plays through the standard input, and gets one answer for each command.
set -eu
coproc "$1" --play - --scene toolkit --size 48x64
player=$COPROC_PID

# ask COMMAND PATTERN: the answer must match. What comes before it is left in $report.
ask() {
  echo "$1" >&"${COPROC[1]}"
  report=
  while read -r answer <&"${COPROC[0]}" && [[ $answer != ok && $answer != failed:* ]]; do report+=$answer$'\n'; done
  [[ $answer == $2 ]] || { echo "$1: $answer"; exit 1; }
}

ask 'wait 1600' ok
ask 'dance' 'failed: *'
ask 'until nobody 50' 'failed: *'
ask 'gone card5' ok
ask 'tapon card5' 'failed: *'
ask 'dragfrom card4 100 330 200' ok
ask 'until card5 60000' ok
ask 'tapon next' ok
ask 'gone back' ok
ask 'until back 60000' ok
ask 'tree -' ok
grep -qE ' back .* box( -?[0-9.]+){4}' <<< "$report"
grep -qE '^ *image .* file assets/.*\.png$' <<< "$report"

exec {COPROC[1]}>&-
wait "$player"

"$1" --play - --scene engine --size 48x64 <<< 'tree -' | grep -E '^ *text .* text ".+"$'
