/*
 * Asks a script why a VIP limit applies and shows its answer as a tip, or nothing when there is no
 * answer.
 */
#include "client/ui/kit/vip_limit.h"

#include "client/ui/framework/prompts.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/world/game_host.h"

std::string VipLimitText(EVipThing thing, EVipLimit limit) {
    const int level = GetUser() ? GetUser()->GetVipLevel() : 0;
    const char* text = nullptr;
    // Three integers go in and one string comes out; the text stays null unless the script
    // delivers it.
    CallScript("GetFuncTip error: %s", "GetFuncTip", "iii:s", level, static_cast<int>(thing), static_cast<int>(limit),
               &text);
    if (!text) return "";
    // The script doesn't know the highest level. Only its general text speaks of a higher one.
    const bool isGeneral = limit == EVipLimit::kUsedUp && std::string(text) == LanStringFind("VIP_USED_UP");
    // No table entry for the next level means that the player is already at the top.
    return isGeneral && !ResFindVipInof(level + 1) ? LanStringFind("VIP_USED_UP_AT_TOP") : text;
}

void ShowVipLimit(EVipThing thing, EVipLimit limit) {
    const std::string text = VipLimitText(thing, limit);
    if (!text.empty()) ShowTip(text);
}
