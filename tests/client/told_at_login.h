#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/task/user_task.h"

// What the servers send at each login in addition to the whole user, as the client has it now. When little time has
// passed, the next login must not change it.
inline std::map<std::string, std::string> ToldAtLogin(CGameUser& user) {
    std::map<std::string, std::string> told;
    const auto add = [&told](const char* what, auto write) {
        qo_lib::QoPacket out(qo_lib::QoPacket::kMaxCapacity);
        out.BeginWrite();
        write(out);
        told[what].assign(out.GetData(), out.GetDataSize());
    };
    add("tasks", [&](auto& out) {  // which may change their slots
        CUserTask tasks = *FindUserTask(user);
        tasks.CheckLimitTaskInfo();  // each end forgets the past days' counts only when it next needs them
        std::sort(tasks.slots.begin(), tasks.slots.end(), [](auto& a, auto& b) { return a.id < b.id; });
        tasks.WriteNetData(out, true);
    });
    add("cards", [&](auto& out) { user.GetRecharge().Serialize(out); });
    add("shops", [&](auto& out) {  // whose goods get new numbers each time
        for (int shop = 0; shop < kShopCount; ++shop) {
            for (const SShopInfo& offer : user.GetShops().GetShop(shop)->entries) {
                WriteFields(out, offer.itemId, offer.amount, offer.sold);
            }
        }
    });
    add("mines", [&](auto& out) { user.GetMining().SerializeMining(out); });
    add("signing in",
        [&](auto& out) { WriteFields(out, user.signIn.lastDay, user.signIn.monthCount, user.signIn.vipCalendarDay); });
    add("camp war", [&](auto& out) { WriteFields(out, user.campWar.camp, user.campWar.feats); });
    return told;
}
