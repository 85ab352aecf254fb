/*
 * Turns the text of a score into a flat list of notes with times in seconds. ReadScore first
 * gathers the lines into settings, sections and a playing order, and a Player then lays the
 * sections end to end, so a section may stand after the line that plays it. Score::length is the
 * clock they share: a section starts at its value and moves it on when done. Mistakes go to Fail
 * and reading goes on, but ReadScore returns before playing if there was one.
 */
#include "tools/make_sounds/score.h"

#include <algorithm>

#include "tools/make_sounds/notes.h"

namespace sounds {
namespace {

using art::Fail;
using art::Line;
using Bar = std::vector<std::string>;  // its words share its time evenly

constexpr char kHold[] = "-";
constexpr char kRest[] = ".";

struct Part {
    std::string instrument;
    std::string where;
    // ReadPart fills in the three known names, so another name is refused and at() in Strike finds
    // its key.
    std::map<std::string, double, std::less<>> settings;
    int low = 60;
    std::vector<Bar> bars;
};

struct Section {
    std::vector<std::vector<Chord>> chords;  // a bar's share it evenly
    std::vector<Part> parts;

    // The longest of the chords and parts sets the length; shorter ones start again from their
    // first bar.
    size_t BarCount() const {
        size_t count = chords.size();
        for (const Part& part : parts) count = std::max(count, part.bars.size());
        return count;
    }
};

// From "1 2 | 3" come the bars {1, 2} and {3}. It begins with one bar, so the result has at least
// one, which the remainders in Player need.
std::vector<Bar> ReadBars(const Line& line, size_t firstWord) {
    std::vector<Bar> bars(1);
    for (size_t i = firstWord; i < line.words.size(); ++i) {
        if (line.words[i] == "|") {
            bars.emplace_back();
        } else {
            bars.back().push_back(line.words[i]);
        }
    }
    for (const Bar& bar : bars) {
        // Player divides a bar's time by its number of words, so that may not be zero. A "|" at
        // either end also leaves an empty bar.
        if (bar.empty()) Fail(line.where, "a bar is empty");
    }
    return bars;
}

// "harp level=.5 low=D4 1 2 3 | 4 3 2"
Part ReadPart(const Line& line) {
    Part part{line.words[0], line.where, {{"level", 1}, {"pan", 0}, {"strum", 0}}, 60, {}};
    size_t word = 1;
    for (; word < line.words.size(); ++word) {
        const size_t sign = line.words[word].find('=');
        // The first word without "=" begins the music, so settings must stand before it.
        if (sign == std::string::npos) break;
        const std::string name = line.words[word].substr(0, sign);
        const std::string value = line.words[word].substr(sign + 1);
        const auto setting = part.settings.find(name);
        const std::optional<double> number = art::ToNumber(value);
        const std::optional<int> pitch = ReadPitch(value);
        // "low" takes a pitch and the others a number; a value of the wrong sort falls through to
        // Fail.
        if (name == "low" && pitch) {
            part.low = *pitch;
        } else if (setting != part.settings.end() && number) {
            setting->second = *number;
        } else {
            Fail(line.where, "wrong setting " + line.words[word]);
        }
    }
    part.bars = ReadBars(line, word);
    return part;
}

// A small unevenness, as of a hand: from -1 to 1, and the same for the same number.
double Unevenness(size_t number) {
    // The product wraps round at 32 bits, which scatters neighbouring numbers. Its upper 24 bits
    // divided by 2^23 give 0 to just below 2: number 0 gives 10368889 / 8388608 - 1, about .236.
    const uint32_t mixed = static_cast<uint32_t>(number + 1) * 2654435761u;
    return (mixed >> 8) / 8388608.0 - 1;
}

class Player {
public:
    Player(Score& score, double barLength) : m_score(score), m_barLength(barLength) {}

    void Play(const Section& section) {
        const size_t count = section.BarCount();
        for (const Part& part : section.parts) {
            // Two bars in a section of four play twice; three would break off in the middle.
            if (count % part.bars.size() != 0) Fail(part.where, "its bars do not fill the section's");
            PlayPart(part, section, count);
        }
        // Moved on after the last part, so that the parts start together.
        m_score.length += count * m_barLength;
    }

private:
    void PlayPart(const Part& part, const Section& section, size_t count) {
        // Starts past the notes of other parts, so a hold that opens this part does not lengthen
        // theirs. It lives through the bars, so a hold may carry a note over a bar line.
        size_t firstOfLast = m_score.notes.size();  // the notes that a hold makes longer
        for (size_t bar = 0; bar < count; ++bar) {
            const Bar& words = part.bars[bar % part.bars.size()];
            const double step = m_barLength / words.size();
            for (size_t i = 0; i < words.size(); ++i) {
                if (words[i] == kHold) {
                    for (size_t note = firstOfLast; note < m_score.notes.size(); ++note) {
                        m_score.notes[note].length += step;
                    }
                    continue;
                }
                // Set before the rest is checked, so a hold after a rest finds no notes to
                // lengthen.
                firstOfLast = m_score.notes.size();
                if (words[i] == kRest) continue;
                const Chord* chord = nullptr;
                if (!section.chords.empty()) {
                    const std::vector<Chord>& chords = section.chords[bar % section.chords.size()];
                    // The words share the bar's chords in order: with four words over two chords,
                    // words 0 and 1 get chord 0, and words 2 and 3 get 2 * 2 / 4 = 1 and 3 * 2 / 4
                    // = 1.
                    chord = &chords[i * chords.size() / words.size()];
                }
                Strike(part, words[i], chord, m_score.length + bar * m_barLength + i * step, step);
            }
        }
    }

    // "D5", "1+2+3!"
    void Strike(const Part& part, std::string word, const Chord* chord, double start, double length) {
        double level = part.settings.at("level");
        // The mark counts for the whole word, so "1+2+3!" makes three louder notes, and it must go
        // before the names are split.
        if (word.back() == '!') level *= 1.4;
        if (word.back() == '?') level *= .6;
        if (word.back() == '!' || word.back() == '?') word.pop_back();
        for (const std::string& name : art::Split(word, '+')) {
            const std::optional<int> pitch = Pitch(part, name, chord);
            if (!pitch) {
                Fail(part.where, "unknown note " + name);
                continue;
            }
            // The note's index picks the unevenness, so the same score gives the same notes. It
            // delays a start by 0 to 6 ms, and the level strays by up to a tenth.
            const double uneven = Unevenness(m_score.notes.size());
            m_score.notes.push_back({part.instrument, part.where, start + (uneven + 1) * .003, length,
                                     static_cast<double>(*pitch), level * (1 + .1 * uneven), part.settings.at("pan")});
            // With strum=.02, three notes start at 0, .02 and .04 seconds, each with the full
            // length.
            start += part.settings.at("strum");
        }
    }

    static std::optional<int> Pitch(const Part& part, const std::string& name, const Chord* chord) {
        if (name == "x") return part.low;
        const std::optional<double> number = art::ToNumber(name);
        if (!number) return ReadPitch(name);
        // A number needs a chord to count in; 0 stands for its bass, and 2.7 counts as 2.
        if (!chord || *number < 0 || *number > 20) return std::nullopt;
        return *number == 0 ? Above(part.low, chord->bass) : Above(part.low, *chord, static_cast<int>(*number));
    }

    Score& m_score;
    const double m_barLength;
};

// "chords G | C D"
std::vector<std::vector<Chord>> ReadChords(const Line& line) {
    std::vector<std::vector<Chord>> bars;
    for (const Bar& bar : ReadBars(line, 1)) {
        bars.emplace_back();
        for (const std::string& name : bar) {
            const std::optional<Chord> chord = ReadChord(name);
            if (!chord) Fail(line.where, "unknown chord " + name);
            // An unknown name still takes a place, so that reading goes on and can report further
            // mistakes.
            bars.back().push_back(chord.value_or(Chord()));
        }
    }
    return bars;
}

}  // namespace

Score ReadScore(const art::fs::path& path) {
    Score score;
    double barLength = 1;
    const std::map<std::string, double*> numbers = {
        {"bar", &barLength}, {"room", &score.room}, {"loudness", &score.loudness}};
    std::map<std::string, Section> sections;
    std::vector<std::string> order = {""};
    std::string current;

    for (const Line& line : art::ReadLines(path)) {
        const std::string& first = line.words[0];
        if (first == "loop") {
            score.loops = true;
        } else if (line.words.size() < 2) {
            Fail(line.where, "nothing follows " + first);
        } else if (const auto number = numbers.find(first); number != numbers.end()) {
            const std::optional<double> value = art::ToNumber(line.words[1]);
            if (!value) Fail(line.where, "not a number");
            *number->second = value.value_or(0);
        } else if (first == "play") {
            // Replaces the order, so the last such line counts. A name may come more than once and
            // is then played again.
            order.assign(line.words.begin() + 1, line.words.end());
        } else if (first == "section") {
            // Naming a section again goes on with it: parts are added, while a new chords line
            // replaces the old one.
            current = line.words[1];
        } else if (first == "chords") {
            sections[current].chords = ReadChords(line);
        } else {
            sections[current].parts.push_back(ReadPart(line));
        }
    }
    if (barLength < .05 || barLength > 60) Fail(path, "a bar lasts from 0.05 to 60 seconds");
    // Player relies on bars that have words, which a failed reading does not promise.
    if (art::HasFailed()) return score;

    Player player(score, barLength);
    for (const std::string& name : order) {
        if (sections.count(name) == 0) Fail(path, "there is no section " + name);
        // For an unknown name this makes a section with no bars, which adds neither notes nor
        // time.
        player.Play(sections[name]);
    }
    if (score.length > 600) Fail(path, "longer than ten minutes");
    return score;
}

}  // namespace sounds
