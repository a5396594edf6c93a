# Sourced by ./start and ./test: installs the project's packages when the lock file changed, then puts its own Node
# first on PATH.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

lock_stamp=node_modules/.installed-lock
if ! cmp -s package-lock.json "$lock_stamp"; then
  if ! command -v npm >/dev/null; then
    echo "Orvel a besoin de npm (fourni avec Node.js) pour installer ses composants." >&2
    exit 1
  fi
  echo "Installation des composants…" >&2
  # A whole installation empties the folder first, under the feet of whatever runs from it.
  if [ -d node_modules ]; then install=install; else install=ci; fi
  npm "$install" --no-audit --no-fund --no-update-notifier --loglevel=error >&2
  cp package-lock.json "$lock_stamp"
fi
PATH="$PWD/node_modules/.bin:$PATH"
export PATH
