#!/usr/bin/env bash
# Fails when a source includes from a floor that it does not stand on, or, inside the app, from a room that comes after
# its own or from another screen.
cd "${1:-$(dirname "$0")/../src}" || exit 1

grep -roE '^\s*#\s*include\s*["<](\.\./)*(engine|lib|Quillmap|extlib|app|config)/[^">]+' -- */ |
  sed -E 's/:[^"<]*["<](\.\.\/)*/ /' | awk '
  # Sets `height` and returns the name of the place. A place may use itself and whatever is lower.
  function place(path, part) {
    split(path, part, "/")
    if (part[1] == "engine") { height = 1; return "the engine" }
    if (part[1] == "lib") { height = 2; return "lib" }
    if (part[1] == "Quillmap" || part[1] == "extlib") { height = 3; return part[1] }
    if (part[1] == "config") { height = 9; return "config" }
    if (path ~ /^app\/lib\/graphics\//) { height = 4; return "painting" }
    if (path ~ /^app\/lib\/spine_helper\//) { height = 5; return "the character" }
    if (path ~ /^app\/model\//) { height = 6; return "works and courses" }
    if (path ~ /^app\/(ui\/scene_|games\/)[^\/]+\//) { height = 8; return part[2] "/" part[3] }
    height = 7
    return "what screens share"
  }
  {
    from = place($1); fromHeight = height
    to = place($2)
    if (from != to && height >= fromHeight) { print $1 " includes " $2 ": " from " must not use " to; failed = 1 }
  }
  END { exit failed }'
