/*
 * Holds the functions that scripts call by name to read and change players, creatures and tables.
 * Those that take an object id look it up anew through Find at each call and go on only with what
 * it returns. Without a result they change nothing and return a fallback value, which scripts
 * can't always tell from a real one. RegGlobalAPI at the end ties the functions to their script
 * names, and the counter templates become one function for each counter there.
 */
#include "common/script/global_functions.h"

#include <algorithm>

#include "common/battle/skill/effect.h"
#include "common/data/language.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/world.h"
#include "qo_lib/expr.h"
#include "qo_lib/lua.h"
#include "qo_lib/util.h"

namespace {

using Draws = SUserValues::Draws;
using Lottery = SUserValues::Lottery;

// A missing world, an unknown id and an object of another type all end in the same log line and
// null, so callers need just one check. Without a template argument it looks for a player.
template <class T = CGameUser>
T* Find(uint32_t objId) {
    T* found = World() ? ObjectCast<T>(World()->FindCreature(objId)) : nullptr;
    if (!found) qo_lib::qoLog().Error("ObjId Error");
    return found;
}

const char* Lan(const char* key) {
    return key ? LanStringFind(key) : "";
}

void Log(const char* text) {
    // The script's text is passed as an argument and not as the format, so a percent sign in it is
    // harmless.
    qo_lib::qoLog().Info("[Script Output] %s", text ? text : "");
}

// A dead creature gets no effect, and this case is not logged.
void AddEffect(uint32_t objId, uint32_t effectId) {
    CGameNpc* npc = Find<CGameNpc>(objId);
    if (npc && !npc->IsDead()) npc->Effects().AddEffect(effectId, npc, 0, 0, 0, kDamageBySkill, true);
}

// The path leads from the player's lottery record to one of its counters.
template <auto... kPath>
int GetCounter(uint32_t userId) {
    // The fold applies the member pointers from left to right: <&Lottery::gold, &Draws::count>
    // reads user->lottery.gold.count, while a path of one pointer reads a field of the lottery
    // record itself.
    const CGameUser* user = Find(userId);
    return user ? (user->lottery.*....*kPath) : 0;
}

// The same fold as in GetCounter, here as the target of an assignment, so the player's record is
// changed in place.
template <auto... kPath>
void SetCounter(uint32_t userId, int value) {
    if (CGameUser* user = Find(userId)) (user->lottery.*....*kPath) = value;
}

template <Draws Lottery::*kKind>
void CountDraw(uint32_t userId) {
    constexpr int32_t kHighest = 199'999'999;
    constexpr int32_t kRestart = 10'000;
    CGameUser* user = Find(userId);
    if (!user) return;
    int32_t& count = (user->lottery.*kKind).allTimeCount;
    // 199,999,998 becomes 199,999,999, and the next draw sets 10,000. The count thus never
    // overflows, and it doesn't return to the low numbers of a player's first draws.
    count = count < kHighest ? count + 1 : kRestart;
}

int GetUserLevel(uint32_t userId) {
    const CGameUser* user = Find(userId);
    return user ? user->GetLevel() : 0;
}

int GetUserDiamond(uint32_t userId) {
    const CGameUser* user = Find(userId);
    return user ? user->data.diamonds : 0;
}

int GetUserVipLv(uint32_t userId) {
    const CGameUser* user = Find(userId);
    // The fallback is 1 here, not 0 as for the level and the diamonds.
    return user ? user->GetVipLevel() : 1;
}

bool IsFinishBattle(uint32_t userId, uint32_t stageId) {
    const CGameUser* user = Find(userId);
    return user && user->GetBattle().IsFinishSubBattle(stageId);
}

int AddHelpHero(uint32_t userId, int npcId, uint16_t level, uint8_t colorLevel, uint8_t starLevel, uint32_t stage) {
    enum { kRefused, kAccepted };
    constexpr uint32_t kHelpHeroObjId = 999;
    CGameUser* user = Find(userId);
    // Find succeeds only with a world, so the search for the fixed id below can use World()
    // without a check.
    if (!user) return kRefused;
    CHeroContainer& heroes = user->GetHeroes();
    SHelpHero& help = heroes.help;
    // Three things refuse the hero: it isn't among those lent, its help is already finished, or
    // the slot for the help hero is taken. RemoveHelpHero frees that slot.
    if (!help.lent.Holds(npcId) || help.IsFinishHelp(npcId) || heroes.GetHero(CHeroContainer::kHelpHeroIndex)) {
        return kRefused;
    }

    // The hero that was lent before keeps its id until the end of the tick.
    const uint32_t objId = user->keepCorpse && !World()->FindObject(kHelpHeroObjId) ? kHelpHeroObjId : 0;
    CGameNpc* hero = HeroSystem_Shared() ? HeroSystem_Shared()->CreateNpc(npcId, objId) : nullptr;
    if (!hero) return kAccepted;

    hero->data.level = level;
    hero->data.colorLevel = colorLevel;
    hero->data.starLevel = starLevel;
    // CheckSkills has to follow the three assignments, so that it works with the hero's new levels
    // and not with those it was created with.
    hero->CheckSkills();
    help.npcId = npcId;
    help.stage = stage;
    help.AddHelpHeroRecord(npcId);
    // By the time the hero enters its slot, the help record already holds its id and stage.
    heroes.SetHelpHero(hero);
    return kAccepted;
}

// Returns 0 or 2, never 1. The slot decides whether there is a hero to remove; afterwards the id
// and the stage are cleared too, so that the record doesn't name a hero who has left.
int RemoveHelpHero(uint32_t userId) {
    enum { kNobody = 0, kRemoved = 2 };
    const CGameUser* user = Find(userId);
    if (!user || !user->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex)) return kNobody;
    CHeroContainer& heroes = user->GetHeroes();
    heroes.SetHelpHero(nullptr);
    heroes.help.npcId = heroes.help.stage = 0;
    return kRemoved;
}

// Zero means success here, unlike in AddHelpHero, where it is the refusal.
int AddItem(uint32_t userId, uint32_t itemId, int count) {
    enum { kAdded, kNoUser, kNoSuchItem, kNoRoom };
    const CGameUser* user = Find(userId);
    if (!user) return kNoUser;
    std::unique_ptr<CItemInstance> item = ItemSystem_Shared() ? ItemSystem_Shared()->CreateItem(itemId) : nullptr;
    if (!item) return kNoSuchItem;
    // A negative count becomes 0: -3 is stored as 0, and 5 stays 5.
    item->count = std::max(count, 0);
    return user->GetBags().AddItem(std::move(item), kItemLogNone) ? kAdded : kNoRoom;
}

int GetNpcDefaultStart(int npcId) {
    const SNpc* npc = ResFindNpc(npcId);
    return npc ? npc->defaultStartLevel : 1;
}

// Returns 0 when the hero has no row among the callable ones.
uint32_t GetHeroToItemID(uint32_t npcId) {
    const SCallHero* call = HeroSystem_Shared() ? HeroSystem_Shared()->FindCallHero(npcId) : nullptr;
    return call ? call->soulId : 0;
}

int GetNpcJob(int npcId) {
    const SNpc* npc = ResFindNpc(npcId);
    return npc ? npc->job : 0;
}

int GetNpcPlace(int npcId) {
    const SNpc* npc = ResFindNpc(npcId);
    // What scripts know as the place is the row's type field; 0 also stands for an unknown id.
    return npc ? npc->type : 0;
}

// The ids of all heroes, in the order of "call.csv".
qo_lib::QoLuaTable GetHeroes() {
    qo_lib::QoLuaTable heroes;
    if (!HeroSystem_Shared()) return heroes;
    for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
        // Lua lists begin at 1. The size is read before the new entry exists, so three heroes get
        // the keys 1, 2 and 3 without a gap.
        heroes[static_cast<int>(heroes.size()) + 1] = call->id;
    }
    return heroes;
}

// The formulas that run when the item is used, as they are in "itemtalbe.csv".
std::string GetItemUse(uint32_t itemId) {
    const CItemBaseClass* item = ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(itemId) : nullptr;
    std::string formulas;
    if (!item) return formulas;
    // Each formula ends with a semicolon, the last one too: "a" and "b" give "a;b;". An unknown
    // item and one without formulas both give an empty text.
    for (const qo_lib::QoExpr* formula : item->releaseEnd) formulas.append(formula->GetText()).append(";");
    return formulas;
}

}  // namespace

void RegGlobalAPI(qo_lib::QoLuaScript& script) {
    // Scripts find the functions by exactly these strings, so an odd spelling has to stay as long
    // as a script uses it. The C++ names on the right can change freely. For the counters, the
    // template arguments choose the field: a getter and its setter must name the same path, or a
    // script would read another counter than it writes.
    const std::pair<const char*, qo_lib::QoLuaFunction> functions[] = {
        {"Lan", Lan},
        {"Log", Log},
        {"Prob", qo_lib::GetProb},
        {"AddEffect", AddEffect},
        {"GetLotterGoldCount", GetCounter<&Lottery::gold, &Draws::count>},
        {"GetLotteryRmbCount", GetCounter<&Lottery::diamond, &Draws::count>},
        {"SetLotteryGoldCount", SetCounter<&Lottery::gold, &Draws::count>},
        {"SetLotteryRmbCount", SetCounter<&Lottery::diamond, &Draws::count>},
        {"GetLotterGoldCountTen", GetCounter<&Lottery::gold, &Draws::tenCount>},
        {"GetLotterRmbCountTen", GetCounter<&Lottery::diamond, &Draws::tenCount>},
        {"SetLotteryGoldCountTen", SetCounter<&Lottery::gold, &Draws::tenCount>},
        {"SetLotteryRmbCountTen", SetCounter<&Lottery::diamond, &Draws::tenCount>},
        {"GetLotterGoldAllCount", GetCounter<&Lottery::gold, &Draws::allTimeCount>},
        {"UpDataLotterGoldAllCount", CountDraw<&Lottery::gold>},
        {"GetLotterRmbAllCount", GetCounter<&Lottery::diamond, &Draws::allTimeCount>},
        {"UpDataLotterRmbAllCount", CountDraw<&Lottery::diamond>},
        {"GetUserLevel", GetUserLevel},
        {"ScriptAddHelpHero", AddHelpHero},
        {"ScriptRemoveHelpHero", RemoveHelpHero},
        {"ScriptAddItem", AddItem},
        {"GetNpcDefaultStart", GetNpcDefaultStart},
        {"GetUserDiamond", GetUserDiamond},
        {"GetUserVipLv", GetUserVipLv},
        {"GetVipLotteryNum", GetCounter<&Lottery::vipDraws>},
        {"SetVipLotteryNum", SetCounter<&Lottery::vipDraws>},
        {"GetWeekVipLotteryNum", GetCounter<&Lottery::weekVipDraws>},
        {"SetWeekVipLotteryNum", SetCounter<&Lottery::weekVipDraws>},
        {"GetHeroToItemID", GetHeroToItemID},
        {"GetNpcJob", GetNpcJob},
        {"GetNpcPlace", GetNpcPlace},
        {"GetHeroes", GetHeroes},
        {"GetItemUse", GetItemUse},
        {"isFinishBattle", IsFinishBattle},
    };
    for (const auto& [name, function] : functions) script.registry_function(name, function);
}
