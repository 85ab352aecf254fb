/*
 * Blanks some values in the live user, serializes it, restores them and returns the bytes; nothing
 * else may use the user meanwhile.
 */
#include "common/model/user/whole_form.h"

#include <map>

#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/register/register_system.h"
#include "qo_lib/packet.h"

std::string WholeForm(CGameUser& user) {
    user.GetBattle().BeginDay();
    std::map<uint32_t, SUserSubBattleInfo::DropCounters> counters;
    // Trades the counters for the empty map; the second call gives them back.
    user.GetBattle().ExchangeDropCounters(counters);
    const SUserValues::Lottery draws = user.lottery;
    user.lottery.gold.nextFreeTime = user.lottery.diamond.nextFreeTime = 0;
    const CUserPond pond = user.GetPond();
    user.GetPond().lostCount = user.GetPond().needLostCount = 0;
    qo_lib::QoPacket form(qo_lib::QoPacket::kMaxCapacity);
    user.Serialize(form, CGameUser::kFullForm);
    user.lottery = draws;
    user.GetPond() = pond;
    user.GetBattle().ExchangeDropCounters(counters);
    // Readers must take this after the user's own data.
    CGsRegisterMgr::_SerializeInfo(form, user);
    // The explicit size keeps zero bytes inside the binary form.
    return std::string(form.GetData(), form.GetDataSize());
}
