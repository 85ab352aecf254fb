/*
 * Keeps a register of how functions are entered and applies its rules. RegisterEntrance objects
 * add themselves when constructed and leave when destroyed, and EntranceOf finds the rules for an
 * id. Enter goes through those rules in order, from the gate and the presence to the opener.
 */
#include "client/ui/framework/entrances.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

namespace {

// The youngest first. Made on first use, since entrances register while the program is loaded.
std::vector<const RegisterEntrance*>& Entrances() {
    static std::vector<const RegisterEntrance*> entrances;
    return entrances;
}

}  // namespace

RegisterEntrance::RegisterEntrance(EFUNC_TYPE id, const std::function<void(SEntrance&)>& describe) : m_id(id) {
    describe(m_entrance);
    // Going to the front makes the newest entrance for an id win the search in EntranceOf. When it
    // is destroyed, an older one with the same id counts again.
    Entrances().insert(Entrances().begin(), this);
}

RegisterEntrance::~RegisterEntrance() {
    Entrances().erase(std::find(Entrances().begin(), Entrances().end(), this));
}

const SEntrance& EntranceOf(EFUNC_TYPE id) {
    // Stands for ids without an entrance, so callers get a valid reference with empty rules
    // instead of having to test for null.
    static const SEntrance kPlain;
    for (const RegisterEntrance* registered : Entrances()) {
        if (registered->m_id == id) return registered->m_entrance;
    }
    return kPlain;
}

bool IsGateOpen(EFUNC_TYPE id) {
    const SEntrance::Condition& isOpen = EntranceOf(id).gate.isOpen;
    // Anything that can't be tested counts as open, whereas IsMarked treats the same cases as
    // unmarked.
    return !GetUser() || !isOpen || isOpen(*GetUser());
}

bool IsMarked(EFUNC_TYPE id) {
    const SEntrance::Condition& isMarked = EntranceOf(id).isMarked;
    return GetUser() && isMarked && isMarked(*GetUser());
}

void Enter(EFUNC_TYPE id, EFUNC_TYPE back) {
    CGameUser* user = GetUser();
    if (!user) return;
    const SEntrance& entrance = EntranceOf(id);
    const bool isAway = entrance.isPresent && !entrance.isPresent(*user);
    const bool isClosed = !IsGateOpen(id);

    // The gate's own refusal takes precedence, since it can give the reason. A closed gate without
    // one, or an absent entrance, gets the general tip below.
    if (isClosed && entrance.gate.refuse) return entrance.gate.refuse(*user);
    if (isClosed || isAway) return ShowTip(LanStringFind("FUNCTION_UNOPEND"));
    // A custom opener replaces OpenWindow entirely, so it must deal with back itself.
    if (entrance.open) return entrance.open(id, back);
    OpenWindow(id, back);
}

void RefreshEntrance(EFUNC_TYPE id) {
    Broadcast(CEV_ENTRANCE_CHANGED, id);
}

SEntrance::Gate FromLevel(std::function<int()> level, const char* refusalKey) {
    // The required level itself is enough: with 10 required, a player of level 10 enters, and one
    // of level 9 is told 10.
    return {[=](const CGameUser& user) { return user.GetLevel() >= level(); },
            [=](const CGameUser&) { ShowTip(FormatText(LanStringFind(refusalKey), level())); }};
}

SEntrance::Gate FromLevel(const char* specialSection, const char* key, const char* refusalKey) {
    return FromLevel([=] { return static_cast<int>(GetSpecialSetting(specialSection, key)); }, refusalKey);
}

void OpenAndRefresh(EFUNC_TYPE id, EFUNC_TYPE back) {
    // OpenUI is called on an existing window too, and skipped when none results.
    if (CGameBaseLayer* window = OpenWindow(id, back)) window->OpenUI();
}
