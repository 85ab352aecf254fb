#!/usr/bin/env bash
# Plays small scores with the program given as the argument.
set -euo pipefail
tool=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

fail() { echo "FAILED: $*" >&2; exit 1; }
play() { printf '%s\n' "$2" > score.txt; "$tool" band.txt score.txt "$1" 2> errors; }

printf '%s\n' 'harp string decay=1 cut=5' 'flute tone harmonics=1,.3 sustain=.8' > band.txt
song='loop
bar .5
play a b a
section a
chords G | D/F#
harp low=D4 strum=.02  0 1+2 3 - | x! . D5? 9
section b
flute level=.5 pan=-.4  Bb4'
play song.ogg "$song" || fail "$(cat errors)"
play again.ogg "$song"
cmp song.ogg again.ogg || fail "the same score gives another file"
# The last page says how many samples there are: five bars of half a second.
[ "$(grep -abo OggS song.ogg | tail -n 1 | cut -d: -f1 | xargs -I{} od -An -j{} -N14 -tu2 song.ogg | awk '{print $4 + 65536 * $5}')" = 110250 ] ||
    fail "the loop has another length"

while IFS='|' read -r score error; do
    if play wrong.ogg "$(tr ';' '\n' <<< "$score")"; then fail "'$score' is accepted"; fi
    grep -qF "$error" errors || fail "'$score' says $(cat errors)"
    [ ! -e wrong.ogg ] || fail "'$score' leaves a file"
done <<'END'
harp H4|score.txt:1: unknown note H4
harp 1|unknown note 1
harp volume=2 C4|wrong setting volume=2
lyre C4|there is no instrument lyre
chords G X;harp 1|unknown chord X
play b;harp C4|there is no section b
bar 0;harp C4|a bar lasts
END
