/*
 * Turns attributes into the text that the player reads. One table holds their order, name keys and
 * number format; disPlayPro goes through it for a piece of equipment, lets Printed write the
 * values and stacks the rows in one node. The base value comes from the equipment's class, and the
 * bonus from a formula that is evaluated for the current user and this item.
 */
#include "client/ui/kit/attribute_lines.h"

#include <cmath>

#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

// The order is that of the lines from top to bottom. The length is also part of the declaration in
// the header, so both change together; a length greater than the number of entries would leave
// lines with a null key.
constexpr std::array<SAttributeLine, 21> kAttributeLines{{
    {"PRO_Lif", kAttrLif},
    {"PRO_Str", kAttrStr},
    {"PRO_Wit", kAttrWit},
    {"PRO_Dex", kAttrDex},
    {"PRO_Lucky", kAttrLucky},
    {"PRO_MaxHp", kAttrMaxHp},
    {"PRO_PhyA", kAttrPhyA},
    {"PRO_MagicA", kAttrMagicA},
    {"PRO_PhyD", kAttrPhyD},
    {"PRO_MagicD", kAttrMagicD},
    {"PRO_PhyChit", kAttrPhyChit, true},
    {"PRO_MagicChit", kAttrMagicChit, true},
    {"PRO_ChitRate", kAttrChitRate, true},
    {"PRO_Hit", kAttrHit},
    {"PRO_Dodge", kAttrDodge},
    {"PRO_HpRecovery", kAttrHpRecovery},
    {"PRO_MpRecovery", kAttrMpRecovery},
    {"PRO_IgnorePhy", kAttrIgnorePhy},
    {"PRO_IgnoreMagic", kAttrIgnoreMagic},
    {"PRO_TreatRate", kAttrTreatRate},
    {"PRO_SuckBloodRate", kAttrSuckBloodRate},
}};

std::string SAttributeLine::Printed(float value) const {
    if (!inHundredths && value >= 1000) return FormatText("%'d", static_cast<int>(std::lround(value)));
    // Divided before the test for a fraction, so that the test sees the number as it is printed:
    // 1250 becomes 12.5 and gives "12.50%", 1200 gives "12%".
    if (inHundredths) value /= 100;
    const char* fraction = inHundredths ? "%.2f" : "%.1f";
    return FormatText(displayPoint(value) ? fraction : "%.0f", value) + (inHundredths ? "%" : "");
}

Ref<Node> disPlayPro(CItemInstance* item, Color nameColor, Color valueColor, Color bonusColor, float fontSize,
                     float spacing, int* lineCount) {
    // lineCount is left untouched when null is returned.
    if (!item || !item->isEquip() || !item->equip) return nullptr;
    SExprContent context(GetUser());
    context.item = item;
    const auto text = [fontSize](std::string words, Color color) -> Ref<Text> {
        return create<CGameUiText>(std::move(words), TextStyle(fontSize, color));
    };

    const Ref<Node> lines = create<Node>();
    float y = 0;
    // Goes backwards because y grows upwards: the last attribute is placed at the bottom and the
    // first ends on top.
    for (auto line = kAttributeLines.rbegin(); line != kAttributeLines.rend(); ++line) {
        const SPV& adds = item->equip->equipClass->bonuses[line->attr];
        // An attribute without a base value gets no line, and its bonus formula is not evaluated.
        if (adds.value == 0) continue;
        const int bonus = GameExpr()->GetExprInteger(adds.formula, context);
        const Ref<Text> name = text(Labelled(LanStringFind(line->key), ""), nameColor);
        const Ref<Node> row = CreateMutilNode({name, text(line->Printed(adds.value), valueColor),
                                               bonus > 0 ? text(" +" + line->Printed(bonus), bonusColor) : nullptr});
        lines->Add(row, At(0, y).Anchor(kBottomLeft));
        y += row->Height() + spacing;
    }
    // Takes off the spacing above the top row. Two rows of 20 with a spacing of 5 bring y to 50
    // and the height to 45; without rows the height is 0 and not negative.
    lines->SetSize({300, y > 0 ? y - spacing : 0});
    if (lineCount) *lineCount = static_cast<int>(lines->ChildCount());
    return lines;
}
