#!/usr/bin/env bash
# paper_friends.sh PAPER_FRIENDS: the app that families start reaches its home screen, and ends when Escape is held and
# Enter pressed. It runs on a display that nobody sees, silently, with no saved works, and out of the desktop's reach.
set -eu
home=$(mktemp -d)
trap 'rm -r "$home"' EXIT

fail() { echo "$1"; exit 1; }
shows() { xdotool search --onlyvisible --name "$1" > /dev/null; }

# The display and the app end with this script, even if it is killed. Without -noreset, the display would start anew
# whenever xdotool leaves it before the app has come.
coproc setpriv --pdeathsig TERM Xvfb -displayfd 1 -noreset
read -r display <&"${COPROC[0]}"
export DISPLAY=:$display
env -i HOME="$home" DISPLAY="$DISPLAY" ALSOFT_DRIVERS=null DBUS_SESSION_BUS_ADDRESS=none DBUS_SYSTEM_BUS_ADDRESS=none \
  setpriv --pdeathsig TERM timeout --verbose --kill-after 5 120 "$1" &
app=$!

# The app writes this record just before it builds its home screen.
until [ -e "$home/.local/share/paper-friends/install_id" ]; do
  [ -e "/proc/$app" ] || fail 'It has ended before its home screen.'
  shows "can't start" && fail 'It shows an error in place of its home screen.'
  sleep .1
done
shows '^Paper Friends$' || fail 'There is no window with its home screen.'

# No window manager runs here, so SDL itself has given the window the keyboard.
xdotool keydown Escape keydown Return
wait "$app" || fail "After Escape and Enter, it has ended with $?."
