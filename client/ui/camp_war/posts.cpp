/*
 * Gives the camp war's windows a post's name, colour and bonuses. Name and colour come from the
 * post table; the bonuses come from a script, which fills a table of keys and numbers.
 * GetPostValue walks kAttributes and not the script's table, so the array sets the order of the
 * lines, and a key it lacks isn't shown.
 */
#include "client/ui/camp_war/posts.h"

#include "client/ui/framework/widgets.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "common/script/call_script.h"

namespace {

struct SPostAttribute {
    const char* key;  // in the script's table, and behind "PRO_" of its name
    bool isPercent;
};

constexpr SPostAttribute kAttributes[] = {
    {"PhyChit", true},     {"MagicChit", true},     {"MagicRate", true},      {"ChitRate", true},
    {"MaxHpRate", true},   {"AllAttackRate", true}, {"AllDefenceRate", true}, {"AllChitRate", true},
    {"HitRate", true},     {"DodgeRate", true},     {"TreatRate", false},     {"SuckBloodRate", false},
    {"Lucky", false},      {"Hit", false},          {"Dodge", false},         {"HpRecovery", false},
    {"MpRecovery", false}, {"IgnorePhy", false},    {"IgnoreMagic", false},   {"PhyRate", false},
    {"MaxHp", false},      {"PhyA", false},         {"MagicA", false},        {"PhyD", false},
    {"MagicD", false},     {"Str", false},          {"Lif", false},           {"Dex", false},
    {"Wit", false},
};

// Percent attributes get two decimals and the others one, but only if displayPoint reports a
// fraction: 2.5 becomes "2.50%" or "2.5", and 3 becomes "3%" or "3". The value is printed as it
// comes, not multiplied by 100.
std::string Line(const SPostAttribute& attribute, double value) {
    const bool hasFraction = displayPoint(static_cast<float>(value));
    const char* format = attribute.isPercent ? (hasFraction ? "%.2f%%" : "%.f%%") : (hasFraction ? "%.1f" : "%.f");
    return Labelled(LanStringFind((std::string("PRO_") + attribute.key).c_str()), FormatText(format, value));
}

}  // namespace

engine::Color PostColor(int post) {
    const SCampWarPostInfo* info = ResFindCampWarPost(post);
    if (!info) return engine::kWhite;
    // Cuts a component to 8 bits, so the table's values have to lie between 0 and 255.
    const auto part = [info](int index) { return static_cast<uint8_t>(info->color[index]); };
    return {part(0), part(1), part(2)};
}

void ShowPostName(CWidgets& window, const CTagPath& text, int post) {
    const SCampWarPostInfo* info = ResFindCampWarPost(post);
    if (!info) return;
    window.SetText(text, info->name);
    window.Get(text).SetColor(PostColor(post));
}

std::string GetPostValue(int post) {
    qo_lib::QoLuaTable values;
    CallScript("CGameCampWarMainCityUI::GetCampPostValue error: %s", "GetCampPostValue", "i:t", post, &values);
    std::string lines;
    for (const SPostAttribute& attribute : kAttributes) {
        const auto value = values.find(attribute.key);
        // Missing, zero and negative values give no line, so a post with nothing above zero yields
        // an empty string, which GetPostValueOrNone replaces with words.
        if (value != values.end() && value->second.ToNumber() > 0) {
            lines += Line(attribute, value->second.ToNumber()) + "#";
        }
    }
    return lines;
}

std::string GetPostValueOrNone(int post) {
    const std::string value = GetPostValue(post);
    return value.empty() ? LanStringFind("CAMP_WAR_TIP_99") : value;
}
