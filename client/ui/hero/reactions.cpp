// What the heroes' screens do on the model's events.

#include "client/core/reactions.h"
#include "client/core/game_client.h"
#include "client/systems/hero_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_reveal.h"
#include "common/model/creature/creature.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"

namespace {

// Takes no arguments, so the same function can serve hero events and bag events, whatever those
// carry.
void RefreshHeroTip() {
    RefreshEntrance(kFuncHeroes);
}

// Only a real rise passes: 5 to 6 refreshes the entrance and plays the music, while 5 to 5 or 6 to
// 5 does nothing. Creatures that aren't heroes are ignored, and so is everything while there are
// no windows.
void Event_HeroAdvanced(CGameCreature* hero, int oldLevel, int newLevel) {
    if (!Windows() || !hero || !hero->IsHero() || oldLevel >= newLevel) return;
    RefreshHeroTip();
    App()->Sound().PlayEffectMusic(kSoundAdvance);
}

// Same conditions as for an advance, but counted in stars, and it plays only the music without
// refreshing the entrance.
void Event_HeroEvolution(CGameCreature* hero, int oldStars, int newStars) {
    if (Windows() && hero && hero->IsHero() && oldStars < newStars) App()->Sound().PlayEffectMusic(kSoundEvolve);
}

// Being a constant at namespace scope, this registers the handlers during static initialization,
// so nobody has to call it.
const RegisterReactions reactions("hero", [](CReactions& on) {
    on.Event(CEV_HERO_CALLED, [](uint32_t npcId) { RevealHero(npcId); });
    on.Event(EV_CreLevelUp, RefreshHeroTip);  // the hero may now be able to wear a piece from the bag
    on.Event(EVENT_HERO_EQUIP, RefreshHeroTip);
    on.Event(EVENT_HERO_ADDED, RefreshHeroTip);
    on.Event(EVENT_ITEM_BAGITEM_AFTER_ADD, RefreshHeroTip);
    on.Event(EVENT_ITEM_BAGITEM_UPDATE, RefreshHeroTip);
    on.Event(EVENT_ITEM_BAGITEM_AFTER_REMOVE, RefreshHeroTip);
    on.Event(EVENT_HERO_ADVANCED, Event_HeroAdvanced);
    on.Event(EVENT_HERO_EVOLUTION, Event_HeroEvolution);
});

}  // namespace
