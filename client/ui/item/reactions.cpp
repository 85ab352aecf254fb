// What the items' screens do on the model's events.

#include "client/core/reactions.h"
#include "client/core/game_client.h"
#include "client/ui/framework/toast.h"
#include "client/ui/hud/ui_layer.h"
#include "common/systems/item/item_system.h"

namespace {

void Event_ItemSynthenes() {
    ShowToast(LanStringFind("SYNTHESIS_SUCCESS"));
}

// The waiting node is closed even if the event brings no hero, or it would stay after the answer;
// only the sound depends on the hero. Without a HUD there is no sound either.
void Event_ItemEnchant(CGameCreature* hero) {
    if (!Hud()) return;
    Hud()->CloseWaitingNode();
    if (hero) App()->Sound().PlayEffectMusic(kSoundEnchant);
}

const RegisterReactions reactions("item", [](CReactions& on) {
    on.Event(EVENT_ITEM_SYNTHESIS, Event_ItemSynthenes);
    on.Event(EVENT_ITEM_SMITHING, Event_ItemEnchant);
});

}  // namespace
