/*
 * Loads the steps of the guide and answers lookups among them. Plain cells go through the column
 * list, and cells with a pair of numbers through a second list. The touch circle and the skip
 * button are then converted from distances to an anchor into screen positions, so the screen's
 * size must be known before loading.
 */
#include "client/data/guide_table.h"

#include "client/data/table_slots.h"
#include "engine/host/screen.h"

using engine::Vec2;
using qo_lib::QoCsvLine;

namespace {

const Column<SGuideData> kColumns[] = {
    {"ID", &SGuideData::id},
    {"jumpPos", &SGuideData::cityScroll},
    {"lastCall", &SGuideData::holdBackMs},
    {"touchface", &SGuideData::touchFace},
    {"nextid", &SGuideData::nextId},
    {"jumpid", &SGuideData::jumpId},
    {"maskRotate", &SGuideData::maskRotation},
    {"bFlip", &SGuideData::flipTalk},
    {"checktouch", &SGuideData::startsByItself},
    {"bCatch", &SGuideData::catchesTouches},
    {"endCancel", &SGuideData::endCancel},
    {"maskShader", &SGuideData::maskShader},
    {"bJump", &SGuideData::showsSkip},
    {"cannotJump", &SGuideData::cannotSkip},
    {"autoFinish", &SGuideData::autoFinishLevel},
    {"CircleType", &SGuideData::circleType},
    {"touchfacetype", &SGuideData::touchFaceType},
    {"maskOp", &SGuideData::maskOpacity},
    {"effectJump", &SGuideData::effectJump},
    {"CircleAnchor", &SGuideData::circleAnchor},
    {"CircleDelay", &SGuideData::circleDelay},
    {"maskScale", &SGuideData::maskScale},
    {"talktext", &SGuideData::talkText},
    {"maskImage", &SGuideData::maskImage},
    {"bCircle", &SGuideData::modalConditions},
    {"touchoff", &SGuideData::openConditions},
};

// These cells hold two numbers each, so ReadPoint parses them instead of ReadColumns. JumpPos is
// the skip button's place and differs only in case from jumpPos above, the city's scroll.
const std::pair<const char*, Vec2 SGuideData::*> kPointColumns[] = {
    {"BackPos", &SGuideData::bubblePos},   {"TalkPos", &SGuideData::talkPos},
    {"CirclePos", &SGuideData::circlePos}, {"maskImagePos", &SGuideData::maskImagePos},
    {"touchsize", &SGuideData::touchSize}, {"CircleSize", &SGuideData::circleSize},
    {"JumpPos", &SGuideData::skipPos},
};

// Where a coordinate is measured from: the left or lower edge, the middle, or inwards from the opposite edge.
enum EOrigin { kNear, kMiddle, kFar };

// For x and y, by the anchor's number.
constexpr std::pair<EOrigin, EOrigin> kAnchors[] = {
    {kMiddle, kMiddle}, {kNear, kNear},   {kNear, kFar},    {kFar, kFar},    {kFar, kNear},
    {kMiddle, kFar},    {kMiddle, kNear}, {kNear, kMiddle}, {kFar, kMiddle},
};

// With an extent of 960, a distance of 100 gives 100 from the near edge, 580 from the middle and
// 860 from the far edge. From the middle, a negative distance leads left or down.
float Measure(float distance, EOrigin origin, float extent) {
    if (origin == kFar) return extent - distance;
    return origin == kMiddle ? distance + extent / 2 : distance;
}

// The anchor is an index into kAnchors: 0 is the centre, 3 the upper right corner. A number past
// the table's end leaves the point as it is, which equals anchor 1.
Vec2 OnScreen(Vec2 point, uint8_t anchor) {
    if (anchor >= std::size(kAnchors)) return point;
    const auto [x, y] = kAnchors[anchor];
    const engine::Size screen = engine::ScreenSize();
    return {Measure(point.x, x, screen.width), Measure(point.y, y, screen.height)};
}

// Takes whole numbers, and exactly two of them; a cell with one or three counts as a default
// point.
Vec2 ReadPoint(const char* text) {
    const std::vector<int> numbers = SplitList<int>(text);
    return numbers.size() == 2 ? Vec2{static_cast<float>(numbers[0]), static_cast<float>(numbers[1])} : Vec2{};
}

// The skip button usually has the anchor of the place to touch. With one of its own, it can stay where it is from step
// to step.
constexpr char kSkipAnchor[] = "JumpAnchor";

class CResTableGuide : public CGameResTable<SGuideData> {
    bool IsOptional(const std::string& column) const override { return column == kSkipAnchor; }
    ERowResult LoadLine(const QoCsvLine& line, SGuideData& step, bool) override {
        // This must come first, because circleAnchor from these columns places both points below.
        ReadColumns(line, kColumns, step);
        for (const auto& [column, point] : kPointColumns) step.*point = ReadPoint(line[column].Str());
        step.circlePos = OnScreen(step.circlePos, step.circleAnchor);
        const qo_lib::QoCsvValue skipAnchor = line[kSkipAnchor];
        // The circle's anchor stands unless the cell has text. The test is on the text and not on
        // the number, since 0 is an anchor too, the centre.
        uint8_t anchor = step.circleAnchor;
        if (*skipAnchor.Str()) ReadCell(skipAnchor, anchor);
        step.skipPos = OnScreen(step.skipPos, anchor);
        return kRowAccepted;
    }
};

std::unique_ptr<CResTableGuide> g_steps;

}  // namespace

const STableSlot kGuideTable = SlotOf<g_steps>();

const SGuideData* ResFindGuide(uint32_t id) {
    return FindRow(g_steps, id);
}

const std::vector<const SGuideData*>& ResGetAllGuideData() {
    return AllRows(g_steps);
}
