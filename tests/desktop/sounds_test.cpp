// Every sound that the game's tables and settings name can be heard.

#include <regex>

#include <SDL_mixer.h>
#include <gtest/gtest.h>

namespace {

namespace fs = std::filesystem;

std::set<std::string> NamedSounds() {
    // A path ends at white space, a comma, a semicolon or a quote, so a table cell such as
    // res/sound/a.ogg;5 yields res/sound/a.ogg.
    const std::regex pattern(R"(res/(music|sound)/[^\s,;"']+)");
    std::set<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(TOLVARNE_ASSETS)) {
        const fs::path kind = entry.path().extension();
        if (kind != ".ini" && kind != ".csv" && kind != ".lua") continue;
        std::ifstream file(entry.path());
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        for (std::sregex_iterator at(text.begin(), text.end(), pattern), end; at != end; ++at) names.insert(at->str());
    }
    return names;
}

// Both sides in turn, of 16 bits each.
std::vector<int16_t> Decode(const std::string& name) {
    // Mix_LoadWAV converts to the format of the opened device. Audio must therefore be open
    // already, and with 16-bit samples, or the cast below would misread the buffer.
    const std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)> chunk(
        Mix_LoadWAV((fs::path(TOLVARNE_ASSETS) / name).c_str()), &Mix_FreeChunk);
    // An unreadable file gives an empty list, which then fails the test's check of the length.
    if (!chunk) return {};
    const auto* samples = reinterpret_cast<const int16_t*>(chunk->abuf);
    // alen counts bytes, hence the division. The samples are copied before the chunk is freed.
    return {samples, samples + chunk->alen / sizeof *samples};
}

TEST(SampleSounds, EachOneThatIsNamedCanBeHeardAndDoesNotCrackle) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_EQ(Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024), 0);
    const std::set<std::string> names = NamedSounds();
    EXPECT_GE(names.size(), 14u);
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        const std::vector<int16_t> samples = Decode(name);
        ASSERT_GT(samples.size(), 10'000u);
        const auto [lowest, highest] = std::minmax_element(samples.begin(), samples.end());
        EXPECT_GT(*highest, 2'000) << "too soft to hear";
        EXPECT_TRUE(*lowest > -32'000 && *highest < 32'000) << "it clips";

        // At its end an effect is silent, and a piece of music continues at its beginning.
        const bool loops = name.find("/music/") != name.npos;
        // The sides alternate, so the last but one sample is the final one of the first side,
        // comparable with samples[0].
        EXPECT_LT(std::abs(samples.end()[-2] - (loops ? samples[0] : 0)), loops ? 1'000 : 100)
            << "it ends with a click";
        // Two sides at 44100 samples a second for 30 seconds make 2646000.
        if (loops) EXPECT_GT(samples.size(), 2u * 44100 * 30) << "shorter than half a minute";
    }
    Mix_CloseAudio();
}

}  // namespace
