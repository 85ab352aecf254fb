/*
 * Answers what a hero gains by a change, and shows the answer as rising lines. Attribute values
 * are gathered into arrays with one entry for each attribute, either as totals or as bases.
 * GainTexts compares two such arrays, and CRisingTexts launches the resulting lines one by one
 * from a timer.
 */
#include "client/ui/hero/equip/attribute_gains.h"

#include "client/ui/framework/widgets.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/model/creature/npc.h"
#include "common/systems/item/item_system.h"

using namespace engine;

namespace {

// The caller's function decides what is read from each attribute, so totals and bases share this
// loop.
template <class Read>
AttributeValues Gather(const SCreData& data, const Read& read) {
    AttributeValues values{};
    for (int i = 0; i < kAttrCount; ++i) values[i] = read(data.attrs[i]);
    return values;
}

// The script computes bases from the hero's own record, so that is changed for the time of the question.
template <class Read>
AttributeValues With(CGameNpc& hero, uint8_t SCreData::*rank, int value, const Read& read) {
    // The rank is kept, replaced and put back, with a recomputation after each change. Without the
    // second one the hero would keep the bases of the rank that was only asked about.
    const uint8_t present = hero.data.*rank;
    hero.data.*rank = static_cast<uint8_t>(value);
    hero.data.RecomputeAttrBase();
    const AttributeValues values = Gather(hero.data, read);
    hero.data.*rank = present;
    hero.data.RecomputeAttrBase();
    return values;
}

}  // namespace

AttributeValues TotalsOf(const SCreData& data) {
    return Gather(data, [](const SAttrValue& attribute) { return attribute.GetValue(); });
}

AttributeValues TotalsWithStars(CGameNpc& hero, int stars) {
    return With(hero, &SCreData::starLevel, stars, [](const SAttrValue& attribute) { return attribute.GetValue(); });
}

AttributeValues BasesWithColor(CGameNpc& hero, int colorLevel) {
    return With(hero, &SCreData::colorLevel, colorLevel,
                [](const SAttrValue& attribute) { return attribute.GetBase(); });
}

void AddPiece(AttributeValues& values, uint32_t itemId) {
    const std::optional<CItemEquip> piece =
        ItemSystem_Shared() ? ItemSystem_Shared()->GetItemEquip(itemId) : std::nullopt;
    // An id that isn't a piece of equipment adds nothing.
    if (!piece || !piece->equipClass) return;
    for (int i = 0; i < kAttrCount; ++i) values[i] += piece->equipClass->bonuses[i].value;
}

std::vector<std::string> GainTexts(const AttributeValues& before, const AttributeValues& after) {
    std::vector<std::string> texts;
    for (const SAttributeLine& line : kAttributeLines) {
        const int gain = after[line.attr] - before[line.attr];
        // Only gains are told. From 40 to 52 is a gain of 12; from 52 to 40, or no change, gives
        // no line. The order is that of kAttributeLines.
        if (gain > 0) texts.push_back(LanStringFind(line.key) + (" +" + line.Printed(static_cast<float>(gain))));
    }
    return texts;
}

constexpr float kRiseSeconds = 1.4f;
constexpr float kLineStep = 32;

void CRisingTexts::Show(const std::vector<std::string>& texts) {
    m_waiting.assign(texts.begin(), texts.end());
    // The interval is the time a text needs to rise by one line, so neighbours don't overlap. In a
    // frame 256 high the way is 224, and 1.4 * 32 / 224 gives 0.2 seconds. The frame must be
    // higher than one line.
    if (!texts.empty()) Every(kRiseSeconds * kLineStep / (m_frame.height - kLineStep), &CRisingTexts::Launch);
}

void CRisingTexts::Launch(float) {
    constexpr Color kGain{120, 255, 120};
    constexpr float kFadeSeconds = 0.2f;
    const float way = m_frame.height - kLineStep;
    // Checked before launching, so the timer ends one interval after the last text.
    if (m_waiting.empty()) return StopTimer(&CRisingTexts::Launch);
    auto& text = Put<CGameUiText>(At(0, -way / 2), m_waiting.front(), TextStyle(24, kGain).Outlined(kBlack, 2));
    FitWidth(text, m_frame.width);
    text.Run(act::Sequence({act::MoveBy(kRiseSeconds, {0, way}), act::Remove()}));
    // Runs beside the movement: it waits 1.2 seconds and fades during the last 0.2, just before
    // the text is removed.
    text.Run(act::Sequence({act::Wait(kRiseSeconds - kFadeSeconds), act::FadeOut(kFadeSeconds)}));
    m_waiting.pop_front();
}
