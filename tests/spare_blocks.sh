#!/usr/bin/env bash
# Fails unless the table "Spare blocks" in docs/architecture.md names just those modules that the app never includes,
# neither in src/main.cpp nor through others. A source without a header of its own counts as included with its folder.
cd "${1:-$(dirname "$0")/..}" || exit 1

listed() {
  sed -n '/^## Spare blocks/,/^## /p' docs/architecture.md | grep '^|' | grep -oE '`[a-z_]+(/[a-z_0-9]+)+`' | tr -d '`'
}

spare() {
  cd src || exit 1
  { find . -name '*.[ch]pp' -printf '%P\n'; grep -roE '^\s*#\s*include\s*"[^"]+"' -- *; } | awk -F'[:"]' '
    function folder(path) { sub(/\/[^\/]*$/, "", path); return path }
    function reach(name, i, names) {
      if (name in reached) return
      reached[name]; folders[folder(name)]; grown = 1
      for (i = split(includes[name], names, " "); i > 0; --i) reach(names[i])
    }
    { name = $1; sub(/\.[ch]pp$/, "", name); sub(/\.hpp$/, "", $3) }
    NF == 1 { modules[name]; if ($1 ~ /hpp$/) headers[name] }
    NF > 1 { includes[name] = includes[name] " " $3 }
    END {
      reach("main")
      do {
        grown = 0
        for (name in modules) if (!(name in headers) && folder(name) in folders) reach(name)
      } while (grown)
      for (name in modules) if (!(name in reached)) print name
    }'
}

difference=$(diff <(listed | sort) <(spare | sort)) && exit
sed -n 's/^< \(.*\)/\1 is no spare block: take it out of the table in docs\/architecture.md/p
        s/^> \(.*\)/the app never includes \1: add it to the table in docs\/architecture.md, with a scene that shows it/p' <<< "$difference"
exit 1
