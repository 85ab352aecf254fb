#include "client/ui/kit/vip_limit.h"

#include "client/ui/framework/prompts.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/world/game_host.h"

std::string VipLimitText(int thing, EVipLimit limit) {
    const int level = GetUser() ? GetUser()->GetVipLevel() : 0;
    if (limit == EVipLimit::kUsedUp && !ResFindVipInof(level + 1)) return LanStringFind("VIP_USED_UP_AT_TOP");
    const char* text = nullptr;
    CallScript("GetFuncTip error: %s", "GetFuncTip", "iii:s", level, thing, static_cast<int>(limit), &text);
    return text ? text : "";
}

void ShowVipLimit(int thing, EVipLimit limit) {
    const std::string text = VipLimitText(thing, limit);
    if (!text.empty()) ShowTip(text);
}
