#!/bin/sh
# Starts the installed Orvel. The first line of the file `version` names the version to start. A second line, there until
# that one has opened, names the version to go back to if it can't.
here=$(dirname "$(readlink -f "$0")")

while :; do
  { read -r current; read -r previous; } <"$here/version"
  "$here/versions/$current/node" "$here/versions/$current/shell/main.js" "$@"
  code=$?

  # It asks to be started again, perhaps in a newer version.
  if [ "$code" -eq 75 ]; then continue; fi
  if [ "$code" -eq 0 ] || [ -z "$previous" ]; then exit "$code"; fi
  # It had opened, or has installed another one since.
  if [ "$(cat "$here/version")" != "$(printf '%s\n%s' "$current" "$previous")" ]; then exit "$code"; fi

  echo "Orvel $current ne démarre pas : retour à la version $previous." >&2
  printf '%s\n' "$previous" >"$here/version.new" && mv "$here/version.new" "$here/version" || exit "$code"
done
