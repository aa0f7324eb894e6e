#!/usr/bin/env bash
# Fails when a floor of src/ includes from one that it does not stand on.
cd "${1:-$(dirname "$0")/../src}" || exit 1
status=0

# floor NAME BELOW...
floor() {
  [ -d "$1" ] || return 0
  local allowed
  allowed=$(IFS='|' && echo "$*")
  for other in */; do
    [[ ${other%/} =~ ^($allowed)$ ]] && continue
    grep -rnE "^\s*#\s*include\s*[\"<](\.\./)*$other" "$1" && echo "$1 must not use ${other%/}" && status=1
  done
}

floor engine
floor lib engine
floor Quillmap engine lib
floor extlib engine lib
floor app engine lib Quillmap extlib
exit $status
