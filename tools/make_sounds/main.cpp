// Plays a score from assets/sound/ with the instruments there, and writes what is heard.

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "tools/make_sounds/instrument.h"
#include "tools/make_sounds/loudness.h"
#include "tools/make_sounds/room.h"
#include "tools/make_sounds/vorbis.h"

namespace sounds {
namespace {

constexpr char kUsage[] = "usage: make_sounds INSTRUMENTS.txt SCORE.txt SOUND.ogg\n";
// Six seconds for the last notes and the hall to die away; EndSoftly cuts what isn't needed.
constexpr size_t kTail = 6 * kRate;

// Ends an effect where it can no longer be heard.
void EndSoftly(Buffer& buffer) {
    // This is an absolute level, so the loudness must be set before. Looking at the left side is
    // enough because MakeMono has made both equal.
    constexpr float kHeard = .002f;
    constexpr size_t kFade = kRate / 20;
    size_t size = buffer.Size();
    while (size > 1 && std::abs(buffer.left[size - 1]) < kHeard) --size;
    // The fade of a twentieth of a second lies after the last audible sample where the buffer has
    // room for it.
    size = std::min(size + kFade, buffer.Size());
    buffer.left.resize(size);
    buffer.right.resize(size);
    for (size_t i = 0; i < std::min(kFade, size); ++i) {
        // Counted from the end: the last sample becomes 0, and earlier ones keep more and more.
        const float level = static_cast<float>(i) / kFade;
        buffer.left[size - 1 - i] *= level;
        buffer.right[size - 1 - i] *= level;
    }
}

// For effects: phones keep them unpacked in memory.
void MakeMono(Buffer& buffer) {
    // Halving the sum keeps two equal sides at their level.
    for (size_t i = 0; i < buffer.Size(); ++i) buffer.left[i] = (buffer.left[i] + buffer.right[i]) / 2;
    buffer.right = buffer.left;
}

void Make(const art::fs::path& instrumentsPath, const art::fs::path& scorePath, const art::fs::path& soundPath) {
    const Instruments instruments(instrumentsPath);
    const Score score = ReadScore(scorePath);
    if (art::HasFailed()) return;

    const size_t length = static_cast<size_t>(score.length * kRate);
    // A loop gets no tail, because its ringing wraps around to the beginning.
    Buffer buffer(score.loops ? length : length + kTail, score.loops);
    for (const Note& note : score.notes) instruments.Play(note, buffer);
    AddRoom(buffer, score.room);
    if (!score.loops) MakeMono(buffer);
    // This follows the room and the mixing down, so the loudness is that of the final sound.
    SetLoudness(buffer, score.loudness);
    if (!score.loops) EndSoftly(buffer);
    // Playing can fail too, for instance on an unknown instrument, and then no file is written.
    if (!art::HasFailed()) art::WriteFile(soundPath, Encode(buffer, score.loops ? 2 : 1));
}

}  // namespace
}  // namespace sounds

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fputs(sounds::kUsage, stderr);
        return 2;
    }
    sounds::Make(argv[1], argv[2], argv[3]);
    return art::HasFailed();
}
