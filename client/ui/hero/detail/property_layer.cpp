/*
 * Fills a hero page with the story, five growth rows and a varying number of attribute rows.
 * Loading the layout clones the growth rows once, and a refresh only rewrites their texts and
 * grades. The attribute rows are removed and cloned anew on each refresh, because which of them
 * appear depends on the values the script returns. Rows are found again by tag, so the tag ranges
 * and m_rowCount have to agree with what hangs in the scroll.
 */
#include "client/ui/hero/detail/property_layer.h"

#include "client/ui/hero/detail/growth_values.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/script/call_script.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag {
    kScroll = 101,
    kStory = 204,
    kAttribute = 205,
    kAddition = 206,
    // The growth rows take the tags 261 to 265, one for each entry of kGrowthRows; the next two
    // are children inside such a row.
    kGrowth = 261,
    kGrowthValue = 1,
    kGrowthGrade = 2,
    kFirstRow = 10000,
};

// The rows from the top, and which of the script's values each shows.
constexpr struct {
    const char* nameKey;
    // An index into HeroGrowth, not the place on screen: the third row, GROTH_MAGIC, reads value 3
    // and the fourth, GROTH_DEX, value 2.
    int growth;
} kGrowthRows[] = {{"GROTH_LIFE", 0}, {"GROTH_STR", 1}, {"GROTH_MAGIC", 3}, {"GROTH_DEX", 2}, {"GROTH_LUCKY", 4}};

// An amount in hundredths is printed as a percentage: 250 becomes " + 2.50%".
std::string PrintAddition(const SAttributeLine& line, int value) {
    return line.inHundredths ? FormatText(" + %0.2f%%", value / 100.) : FormatText(" + %'d", value);
}

}  // namespace

bool CGamePropertyLayer::init() {
    if (!LoadPage("res/HeroProperty.ExportJson") || !addGrowth()) return false;
    Show(kAttribute, false);
    return HasAllWidgets();
}

bool CGamePropertyLayer::RefreshInfo(CGameNpc& hero) {
    const SNpc* npc = hero.GetNpcInfo();
    if (!npc) return false;
    SetText(kStory, npc->description);
    addDetailed(hero);
    RefreshGrowth(hero);
    return true;
}

// The layout's own row serves as row 0, and the copies hang below it at multiples of the grade
// picture's height plus the gap.
bool CGamePropertyLayer::addGrowth() {
    constexpr float kGap = 15;
    Text& first = Get<Text>(kGrowth);
    const float step = Get({kGrowth, kGrowthGrade}).Height() + kGap;
    for (int row = 1; row < static_cast<int>(std::size(kGrowthRows)); ++row) {
        const Ref<Text> copy = first.Clone<Text>();
        if (!copy) return false;
        copy->SetText(LanStringFind(kGrowthRows[row].nameKey));
        Get(kScroll).Add(copy, At(first.Position() - Vec2{0, step * static_cast<float>(row)}).Tag(kGrowth + row));
    }
    first.SetText(LanStringFind(kGrowthRows[0].nameKey));
    return true;
}

void CGamePropertyLayer::RefreshGrowth(const CGameNpc& hero) {
    HeroGrowth growth{{{0, 1}}};
    GetHeroGrowth(static_cast<int>(hero.GetNpcId()), hero.data.starLevel, growth,
                  "CGamePropertyLayer::GetHeroGrowth error: %s");
    for (int row = 0; row < static_cast<int>(std::size(kGrowthRows)); ++row) {
        const SAttributeGrowth& shown = growth[kGrowthRows[row].growth];
        Get<ImageView>({kGrowth + row, kGrowthGrade}).SetFrame(GetGrowthLevel(shown.grade));
        SetText({kGrowth + row, kGrowthValue}, FormatText("%.1f", shown.value));
    }
}

void CGamePropertyLayer::addDetailed(const CGameNpc& hero) {
    constexpr float kGap = 10;
    Node& scroll = Get(kScroll);
    // The tags run without holes from kFirstRow, so counting down finds each old row and leaves
    // m_rowCount at 0 for the new ones.
    for (; m_rowCount > 0; --m_rowCount) scroll.RemoveChild(kFirstRow + m_rowCount - 1);

    qo_lib::QoLuaTable values;
    CallScript("CGamePropertyLayer::GetProValue error: %s", "GetProValue", "iiiiif:t", hero.GetNpcId(), hero.data.level,
               hero.data.starLevel, hero.data.colorLevel, hero.GetNpcJob(), 1.0, &values);
    const Text& sample = Get<Text>(kAttribute);
    for (const SAttributeLine& line : kAttributeLines) {
        const auto value = values.find(GetAttrName(line.attr));
        // A skipped attribute leaves no gap, since m_rowCount grows only with a row that was
        // added. With a sample 30 high, the third row shown stands 2 * (30 + 10) = 80 below the
        // sample.
        if (value == values.end() || value->second.ToNumber() <= 0) continue;
        const Ref<Text> row = sample.Clone<Text>();
        if (!row) return;
        const Vec2 way{0, (sample.Height() + kGap) * static_cast<float>(m_rowCount)};
        scroll.Add(row, At(sample.Position() - way).Tag(kFirstRow + m_rowCount));
        row->SetVisible(true);
        row->SetText(Labelled(LanStringFind(line.key), line.Printed(static_cast<float>(value->second.ToNumber()))));

        const SAttrValue& present = hero.data[line.attr];
        const int addition = present.GetTemp() + present.GetRateValue();
        if (Text* added = row->Child<Text>(kAddition); added && addition > 0) {
            added->SetText(PrintAddition(line, addition));
            added->SetVisible(true);
            // Placed last, because the row's width depends on the text it was given above.
            added->SetX(row->Width());
        }
        ++m_rowCount;
    }
}
