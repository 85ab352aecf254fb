#!/usr/bin/env bash
# Draws a small tree of assets with the program given as the argument.
set -euo pipefail
tool=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

fail() { echo "FAILED: $*" >&2; exit 1; }
draw() { "$tool" assets game | sort | xargs; }
holds() { [[ $(tr -d ' \n' < "game/$1" | sed -E 's/(<[^>]*>)+/ /g') == *"$2"* ]] || fail "$1 lacks '$2'"; }
size() { od -An -j16 -N8 -tu4 --endian=big "game/$1" | xargs; }

mkdir -p assets/art/{templates,tables} assets/shader
echo 'void main() {}' > assets/shader/a.fsh
echo 'red #ff0000' > assets/art/palette.txt
cat > assets/art/templates/box.svg <<'END'
<template colour="red" inner="none" centre="1 2 {w-2*(3-2)} {h-2*2}">
  <rect width="{w}" height="{h}" fill="{down(colour,dark(colour,.5))}"/>
  <include if="{inner}" template="{inner}" inner="{inner}"/>
</template>
END
cat > assets/art/tables/a.txt <<'END'
sheet res/a.plist  # a comment
one.png box 10x20
animation res/puff.plist delay=0.1
puff_{pad(n,2)}.png box 8x8 *3 colour={light(red,t)}
END
cat > assets/art/tables/b.txt <<'END'
strip res/strip.png
{colour} box 6x9 colour=red|#00ff00|#0000ff
font res/font.fnt spacing=-2
rows glyph.rows sign=+
END
echo '{sign} box 6x9' > assets/art/tables/glyph.rows

[ "$(draw)" = 'drew res/a.plist drew res/font.fnt drew res/puff.plist drew res/strip.png' ] || fail "the first run"
holds res/a.plist 'textureFileName a.png frames one.png x 2 y 2 width 10 height 20 centre 1 2 8 16'
holds res/puff.plist 'puff_frames.plist animations puff_effect delay 0.1 frames puff_01.png puff_02.png puff_03.png'
holds res/font.fnt '{"picture":"font.png","lineHeight":9,"spacing":-2,"glyphs":{"+":[2,2,6,9]}}'
[ "$(size res/a.png), $(size res/strip.png)" = '14 24, 18 9' ] || fail "sheets are padded, strips are not"
[ -e game/shader/a.fsh ] && [ ! -e game/art ] || fail "all but art/ is copied"
"$tool" assets again > /dev/null
diff -r game again || fail "two runs differ"

[ -z "$(draw)" ] || fail "an unchanged tree is drawn again"
sed -i '1s/^/\xEF\xBB\xBF/' assets/art/tables/a.txt assets/art/palette.txt assets/shader/a.fsh
[ -z "$(draw)" ] && diff -r game again || fail "a byte-order mark counts as text"
sed -i 's/10x20/10x20 colour=#123456/' assets/art/tables/a.txt
[ "$(draw)" = 'drew res/a.plist' ] || fail "a changed line draws its own sheet and no other"
! cmp -s {game,again}/res/a.png || fail "a parameter changes nothing"

touch game/res/foreign.ttf
rm -r assets/shader assets/art/tables/b.txt
draw > /dev/null
[ "$(ls game game/res | xargs)" = 'game: res game/res: a.plist a.png foreign.ttf puff.plist puff_frames.plist puff_frames.png' ] ||
  fail "files go with their sources, and no others"

mkdir assets/texts
cat > assets/texts/a.txt <<'END'
# a comment
[message_ui]
HELLO | Hello, %s#"Hi" he said | 你好%s
BAR   | " a | b" | 一\n二|三
[message_table]
HELLO | 5%% | 五
END
draw > /dev/null
diff - <(cat game/{,zh_}message_ui.csv game/zh_message_table.csv) <<'END' || fail "the language tables"
STRID,LAN
HELLO,"Hello, %s#""Hi"" he said"
BAR, a | b
STRID,LAN
HELLO,你好%s
BAR,"一
二|三"
STRID,LAN
HELLO,五
END
while IFS=';' read -r lines message; do
  printf '%b\n' "$lines" > assets/texts/b.txt
  if "$tool" assets game 2> message; then fail "'$lines' counts as success"; fi
  grep -qF "$message" message || fail "'$lines' gives: $(cat message)"
done <<'END'
A | a | 一;b.txt:1: no table is named
[ui];b.txt:1: unknown table [ui]
[message]\nA | a;b.txt:2: a line should be
[message]\nA | a | "";b.txt:2: a line should be
[message]\nA | %d of %s | %s之%d;b.txt:2: the placeholders differ
[message]\nA | Worship him | 一;b.txt:2: the game does not say "worship" but "salute"
[message]\nA | a | \xc4\xe3;b.txt:2: save the file in UTF-8
[message]\nA | a | 您好;b.txt:2: the game does not say "您" but "你"
[message]\nA | a | 你好, 一;b.txt:2: Chinese characters need wide marks
[message]\nHELLO | a | 一;b.txt:2: duplicate key "HELLO", see assets/texts/a.txt:3
END
rm -r assets/texts

while IFS='|' read -r line message; do
  printf 'sheet res/c.plist\nfirst box 9x9\n%b\n' "$line" > assets/art/tables/c.txt
  if "$tool" assets game 2> message; then fail "'$line' counts as success"; fi
  grep -qF "$message" message || fail "'$line' gives: $(cat message)"
  [ ! -e game/res/c.plist ] || fail "'$line' leaves a sheet"
done <<'END'
x ball 9x9|c.txt:3: unknown template "ball"
x box 9x9 color=red|c.txt:3: template "box" has no parameter "color"
first box 9x9|c.txt:3: duplicate frame "first"
x box 9|c.txt:3: "9" should be a size
x box 9x4|c.txt:3: the frame is too small for its centre
x box 9x{1/0}|c.txt:3: the result is no number
x box 9x9 colour={read}|c.txt:3: unknown name "read"
x box 9x9 colour=read|box.svg:2: "read" is no colour
x box 9x9 inner=box|box.svg:3: "box" includes itself
x{n} box 1100x1100 *2|c.txt:1: the frames need
rows c.rows|c.txt:3: assets/art/tables/c.rows is missing
sheet res/a.atlas\nx box 9x9|c.txt:3: duplicate file res/a.png
pictures ..\nx.png box 9x9|c.txt:4: ../x.png lies outside
END
