/*
 * Words the bonuses, needs and refusals of hero bonds, from the language table and, for the needed
 * colour, from a script.
 */
#include "client/ui/hero/groups/group_texts.h"

#include <algorithm>

#include "client/ui/framework/prompts.h"
#include "common/data/language.h"
#include "common/script/call_script.h"

namespace {

// For these attribute codes the text gets a float, for others an int, so the placeholder in each
// language text must match.
constexpr int kInHundredths[] = {8, 9, 10, 20};

}  // namespace

std::string GroupBonusText(int attributeCode, int value) {
    // The conversion comes first: an in-fight value of 540 is shown as 5.4 for code 8 and as 540
    // for a code outside the list.
    const int inFight = CGsGroupMgr::GetValueInFight(value);
    const char* format = LanStringFind(FormatText("UI_GROUP_ATTR_%d", attributeCode).c_str());
    const bool inHundredths = std::count(std::begin(kInHundredths), std::end(kInHundredths), attributeCode) > 0;
    return inHundredths ? FormatText(format, inFight / 100.f) : FormatText(format, inFight);
}

// Empty when the script fails or returns no text; ShowGroupError then shows no tip.
std::string GroupNeedText(int needColor) {
    const char* tip = nullptr;
    const bool answered = CallScript("GetNotColorTip script error: %s", "GetNotColorTip", "i:s", needColor, &tip);
    return answered && tip ? tip : std::string();
}

void ShowGroupError(EGroupError error, int needColor) {
    switch (error) {
        case kGroupAtTopLevel:
            return ShowTip(LanStringFind("GROUP_MAX_LEVEL"));
        case kGroupLacksHero:
            return ShowTip(LanStringFind("GROUP_NOT_HERO"));
        case kGroupLacksColor:
            if (const std::string need = GroupNeedText(needColor); !need.empty()) ShowTip(need);
            return;
        default:
            return;
    }
}
