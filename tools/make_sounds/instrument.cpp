/*
 * Reads instruments from a text file and plays notes with them. Each line describes one layer, and
 * lines that begin with the same name add up to one instrument. Play finds the layers of a note's
 * instrument and lets PlayLayer add each to the same buffer.
 */
#include "tools/make_sounds/instrument.h"

#include "tools/make_sounds/voice.h"

namespace sounds {
namespace {

using art::Fail;

const std::map<std::string, Layer::Kind, std::less<>> kKinds = {
    {"tone", Layer::kTone}, {"string", Layer::kString}, {"noise", Layer::kNoise}};

// Maps a setting's name to the field it fills, so a new numeric setting needs just a field and an
// entry here. Fields that a line doesn't mention keep the defaults of Layer.
const std::map<std::string, double Layer::*, std::less<>> kSettings = {
    {"level", &Layer::level}, {"ratio", &Layer::ratio},     {"at", &Layer::at},           {"attack", &Layer::attack},
    {"decay", &Layer::decay}, {"sustain", &Layer::sustain}, {"release", &Layer::release}, {"bend", &Layer::bend},
    {"glide", &Layer::glide}, {"vibrato", &Layer::vibrato}, {"voices", &Layer::voices},   {"spread", &Layer::spread},
    {"cut", &Layer::cut},     {"width", &Layer::width},     {"delay", &Layer::delay},
};

std::vector<float> ReadHarmonics(const std::string& text, const std::string& where) {
    std::vector<float> harmonics;
    for (const std::string& word : art::Split(text, ',')) {
        const std::optional<double> level = art::ToNumber(word);
        if (!level) Fail(where, "wrong harmonics " + text);
        // A wrong word counts as 0 so that reading can go on; the fault is already reported.
        harmonics.push_back(static_cast<float>(level.value_or(0)));
    }
    return harmonics;
}

// "flute tone level=.5 attack=.03"
Layer ReadLayer(const art::Line& line) {
    Layer layer;
    // The first word is the instrument's name, which the constructor uses. A line too short to
    // have a kind is treated like an unknown kind.
    const auto kind = line.words.size() < 2 ? kKinds.end() : kKinds.find(line.words[1]);
    if (kind == kKinds.end()) {
        Fail(line.where, "a layer is a tone, a string or a noise");
        return layer;
    }
    layer.kind = kind->second;
    for (size_t i = 2; i < line.words.size(); ++i) {
        const size_t sign = line.words[i].find('=');
        // "level=.5" splits into "level" and ".5". Without a sign, the whole word is the name and
        // the value is empty.
        const std::string name = line.words[i].substr(0, sign);
        const std::string value = sign == std::string::npos ? "" : line.words[i].substr(sign + 1);
        const auto setting = kSettings.find(name);
        const std::optional<double> number = art::ToNumber(value);
        // This is tested first because a list such as "1,.5" is no single number and has no entry
        // in kSettings.
        if (name == "harmonics") {
            layer.harmonics = ReadHarmonics(value, line.where);
        } else if (setting != kSettings.end() && number) {
            // The arrow binds tighter than ".*", so this writes to the field that the entry points
            // at.
            layer.*setting->second = *number;
        } else {
            Fail(line.where, "wrong setting " + line.words[i]);
        }
    }
    return layer;
}

}  // namespace

Instruments::Instruments(const art::fs::path& path) {
    // Every line needs at least one word here. Layers keep the order of the file.
    for (const art::Line& line : art::ReadLines(path)) m_layers[line.words[0]].push_back(ReadLayer(line));
}

void Instruments::Play(const Note& note, Buffer& buffer) const {
    const auto layers = m_layers.find(note.instrument);
    if (layers == m_layers.end()) {
        Fail(note.where, "there is no instrument " + note.instrument);
        return;
    }
    for (const Layer& layer : layers->second) PlayLayer(layer, note, buffer);
}

}  // namespace sounds
