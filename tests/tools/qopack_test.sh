#!/usr/bin/env bash
# Packs small folders with the program given as the argument.
set -euo pipefail
qopack=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

fail() { echo "FAILED: $*" >&2; exit 1; }

mkdir -p res/sub
echo 'ID,name' > res/item.csv
echo 'x' > res/sub/a.txt
"$qopack" clt.dat res | grep -q 'clt.dat: 2 files, 10 bytes' || fail "a whole folder"
[ "$(head -c 3 clt.dat)" = qof ] || fail "the head"
cp clt.dat whole.dat

(cd res && "$qopack" ../list.dat . sub/a.txt item.csv) > /dev/null
cmp list.dat whole.dat || fail "a list gives the same pack as the folder"

# A failure is reported and leaves the old pack unchanged.
touch res/empty.txt outside.txt
for arguments in 'res' 'res res/none.txt' 'res outside.txt' 'none'; do
  if "$qopack" clt.dat $arguments 2> message; then fail "'$arguments' counts as success"; fi
  grep -q 'nothing packed' message || fail "'$arguments' fails without a message"
  cmp clt.dat whole.dat || fail "'$arguments' spoils the old pack"
  [ ! -e clt.dat.new ] || fail "'$arguments' leaves a half pack"
done
