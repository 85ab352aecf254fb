#!/usr/bin/env bash
# Two games on one machine, by the program given as the argument: the local servers stay while one of them runs, and
# come back when they die.
set -euo pipefail
program=$1
folder=$(mktemp -d)
export SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy
cleanup() {
  kill -9 $(jobs -p) 2> /dev/null || true  # the servers end by themselves
  rm -rf "$folder"
}
trap cleanup EXIT

fail() {
  echo "FAILED: $*" >&2
  cat "$folder"/*.out "$folder/data/servers.log" >&2 || true
  exit 1
}
await() {  # SECONDS COMMAND...
  local tries=$(($1 * 10))
  shift
  until "$@"; do
    [ $((tries--)) -gt 0 ] || fail "$*"
    sleep 0.1
  done
}
start() { "$program" --data "$folder/data" > "$folder/$1.out" 2>&1 & }  # NAME
plays() { grep -q 'log of the local servers' "$folder/$1.out"; }
play() {  # NAME
  start "$1"
  await 300 plays "$1"
}
update_port() { sed -n 's/.* update \([0-9]*\)\.$/\1/p' "$folder/data/servers.log" | tail -n 1; }
servers() {  # their process ids
  grep -lzx -e --while-played $(grep -lzxF "$folder/data" /proc/[0-9]*/cmdline 2> /dev/null) /dev/null | cut -d / -f 3
}
serves() { ! has_ended && (exec 3<> "/dev/tcp/127.0.0.1/$port") 2> /dev/null; }
has_ended() { tail -n 1 "$folder/data/servers.log" | grep -q 'object leak 0'; }

start first
first=$!
start second  # at the same moment
second=$!
await 300 plays first
await 300 plays second
port=$(update_port)
serves || fail "nobody serves the first game"
[ "$(servers | wc -l)" = 1 ] || fail "the second game has servers of its own"
! grep -h 'another process' "$folder"/*.out || fail "a complaint about two games"

kill -9 "$(servers)"
await 60 grep -q 'former servers ended' "$folder/data/servers.log"
await 60 serves
[ "$(update_port)" = "$port" ] || fail "the open games look for the servers on another port"
await 10 grep -q 'by a signal: Killed' "$folder/data/servers.log"

kill -9 "$first"
sleep 3  # they look once a second whether anybody plays
serves || fail "the killed game has taken the servers along"
play third
kill -9 "$second" $!
await 60 has_ended

# Servers that cannot start say why, and the game ends with that.
mkdir -p "$folder/spoiled/servers/realm.db"
if "$program" --data "$folder/spoiled" > "$folder/spoiled.out" 2>&1; then fail "a game without servers"; fi
grep -q 'servers do not start: .*realm.db' "$folder/spoiled.out" || fail "no reason"
