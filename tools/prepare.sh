# Sourced by run, test, bench and the scripts of tools/: goes to the root of the repository; installs what is missing; builds.

cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
name=$(basename "$0")

# stop MESSAGE [LOG]: says in plain words why it can't go on, with the end of a log.
stop() {
  [ -z "${2:-}" ] || { echo "..."; tail -n 25 "$2"; echo; } >&2
  echo "$name: $1" >&2
  exit 1
}

# install_packages [LIST...]: installs what is missing of packages.txt, and of other such lists.
install_packages() {
  command -v dpkg-query > /dev/null || stop "this needs Debian 12 or 13, with whose packages (packages.txt) it is built."
  local missing root=()
  missing=$(comm -23 <(sort packages.txt "$@") <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort))
  [ -n "$missing" ] || return 0
  missing=${missing//$'\n'/ }
  echo "$name: these packages are missing: $missing" >&2
  if [ "$(id -u)" != 0 ]; then
    command -v sudo > /dev/null && sudo true || stop "the packages can't be installed without root rights. As root:
  apt-get install --no-install-recommends $missing"
    root=(sudo)
  fi
  "${root[@]}" apt-get -o DPkg::Lock::Timeout=300 update >&2
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -y -o DPkg::Lock::Timeout=300 \
    install --no-install-recommends $missing >&2 ||
    stop "the packages can't be installed, see above. Is there a network, and are Debian's package sources set up?"
}

# configure PRESET: waits while another script builds here, as two at once would write the same files. From then on others
# wait for this one, until it says `flock -u 9` or ends.
configure() {
  mkdir -p build
  exec 9> build/lock
  flock -n 9 || { echo "$name: waiting for another build" >&2; flock 9; }
  cmake --preset "$1" > "build/$1.log" 2>&1 || stop "the build can't be set up." "build/$1.log"
}

# build PRESET [TARGET...]: without targets everything, programs, tests and assets. Progress goes to the standard error.
build() {
  configure "$1"
  cmake --build --preset "$1" ${2:+--target "${@:2}"} >&2 || stop "the build fails, see above."
  flock -u 9
}
