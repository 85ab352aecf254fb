/*
 * Books payments and adds a text to heard for each hook it is told of, so that tests can compare
 * what was called and in which order. PaidBy lends it a field of the user, which Keep stores under
 * a name of its own.
 */
#include "tests/localserver_inside/probe.h"

#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"

namespace localserver {

const FeatureEntry g_probe("probe", Make<Probe>);

int32_t& Probe::PaidBy(CGameUser& user) {
    return user.tower.patches;  // CGameUser::Save leaves it out
}

bool Probe::Start() {
    Serve(kPay, &Probe::Pay);
    Daily(0, &Probe::OnMidnight);
    return true;
}

void Probe::Keep(CGameUser& user, CStoredFields& fields) {
    fields("paid", PaidBy(user));
}

Reply Probe::Pay(Player& player, int32_t gold) {
    player.user->data.money -= gold;
    PaidBy(*player.user) += gold;
    // The answer carries the pot after the payment: 30 gold into a pot of 50 brings 80.
    return Reply(kPaid, pots[0] += gold);
}

void Probe::Note(Player& player, const std::string& what) {
    heard += what + ' ';
    if (talks) player.Send(kNote, what);
}

void Probe::OnCount(Player& player, Deed what, uint32_t, int amount) {
    if (what == Deed::kDiamondsSpent) Note(player, "spent " + std::to_string(amount));
}

bool Probe::TakeOverflow(Player& player, const SReward& reward) {
    if (takesOverflow) Note(player, "overflow " + std::to_string(reward.count));
    return takesOverflow;
}

}  // namespace localserver
