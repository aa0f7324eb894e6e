# Sourced by run, test, bench and the scripts of tools/: goes to the root of the repository; installs what is missing; builds.

cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
name=$(basename "$0")

# stop MESSAGE [LOG]: says in plain words why it can't go on, with the end of a log.
stop() {
  [ -z "${2:-}" ] || { echo "..."; tail -n 25 "$2"; echo; } >&2
  echo "$name: $1" >&2
  exit 1
}

# install_packages [LIST]: installs what is missing of packages.txt, and of another such list.
install_packages() {
  command -v dpkg-query > /dev/null || stop "this needs Debian 12 or 13, with whose packages (packages.txt) it is built."
  local missing root=() log size
  local -x LC_ALL=C
  missing=$(comm -23 <(sort packages.txt "$@") <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort))
  [ -n "$missing" ] || return 0
  missing=${missing//$'\n'/ }
  echo "$name: these packages are missing: $missing" >&2
  if [ "$(id -u)" != 0 ]; then
    command -v sudo > /dev/null && sudo true || stop "the packages can't be installed without root rights. As root:
  apt-get install --no-install-recommends $missing"
    root=(sudo)
  fi
  log=$(mktemp)
  "${root[@]}" apt-get -q -o DPkg::Lock::Timeout=300 update > "$log" 2>&1
  size=$("${root[@]}" apt-get --assume-no --no-install-recommends install $missing 2> /dev/null |
    sed -n 's/^Need to get \(.*\) of archives.*/\1/p')
  echo "$name: loading and installing them (${size:-some hundred MB}) takes some minutes" >&2
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q -y -o DPkg::Lock::Timeout=300 \
    install --no-install-recommends $missing >> "$log" 2>&1 \
    || if grep -qE 'Failed to fetch|Could not resolve|Temporary failure|Unable to locate' "$log"; then
         stop "the packages can't be fetched. Is there a network, and are Debian's package sources set up?" "$log"
       else
         stop "the packages can't be installed." "$log"
       fi
  rm "$log"
}

configure() {
  mkdir -p build
  cmake --preset "$1" > "build/$1.log" 2>&1 || stop "the build can't be set up." "build/$1.log"
}

# build PRESET [TARGET...]: without targets everything, programs, tests and assets. Progress goes to the standard error.
build() {
  configure "$1"
  cmake --build --preset "$1" ${2:+--target "${@:2}"} >&2 || stop "the build fails, see above."
}
