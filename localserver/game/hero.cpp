// A player's heroes: how they are summoned and made stronger.

#include "common/protocol/hero.h"

#include "common/battle/skill/skill_container.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/realm/feature.h"
#include "localserver/realm/gifts.h"
#include "qo_lib/dbid.h"

namespace localserver {
namespace {

constexpr char kNotPossible[] = "MSG_NOT_POSSIBLE";  // the client uses the same rules, so its data is out of date

// By the hero's object id. The help hero isn't part of the roster.
CGameNpc* FindHero(const Player& player, uint32_t heroId) {
    int index = 0;
    CGameNpc* hero = player.user->GetHeroes().FindHero(heroId, &index);
    // The lookup also reports the position, which is the only thing here that tells the help hero
    // from the others.
    return index == CHeroContainer::kHelpHeroIndex ? nullptr : hero;
}

class Hero : public Feature {
    bool Start() override {
        Serve(c2s_hero::kCall, &Hero::Call);
        Serve(c2s_hero::kAddSkillLevel, &Hero::AddSkillLevel);
        Serve(c2s_hero::kSkillLevels, &Hero::SetSkillLevels);
        Serve(c2s_hero::kAdvance, &Hero::Advance);
        Serve(c2s_hero::kEvolve, &Hero::Evolve);
        Serve(c2s_hero::kTalentLevel, &Hero::RaiseTalent);
        Serve(c2s_hero::kTalentRefresh, &Hero::DrawTalent);
        Serve(c2s_hero::kAddHelpHero, &Hero::AddHelpHero);
        Serve(c2s_hero::kRemoveHelpHero, &Hero::RemoveHelpHero);
        Relay(EVENT_HERO_ADDED, &Hero::TellAdded);
        return true;
    }

    // A hero without a database id gets one before the client is told of it. One that already has
    // an id keeps it.
    void TellAdded(Player& player, CGameUser&, CGameNpc* hero, int index) {
        if (hero->dbId == 0) hero->dbId = qo_lib::QoDBID::Generate();
        player.Send(s2c_hero::kAdded, static_cast<int16_t>(index), hero);
    }

    Reply Call(Player& player, uint32_t npcId) {
        CGameUser& user = *player.user;
        const SCallHero* call = HeroSystem_Shared()->FindCallHero(npcId);
        // The tests run from left to right, and the second one reads call, so CheckCanCallHero has
        // to stay in front to refuse an id that has no row. Gold and the size of the roster are
        // tested here as well, so that nobody pays for a hero who finds no place.
        if (!HeroSystem_Shared()->CheckCanCallHero(&user, npcId) || user.data.money < call->goldCount ||
            user.GetHeroes().GetHeroCount() >= CHeroContainer::kMaxHeroes) {
            return Refuse(player, kNotPossible, Reply(s2c_hero::kCalled, uint32_t{0}));
        }
        user.GetBags().SubItemCount(call->soulId, call->soulCount, kItemLogNone);
        user.RemoveMoney(call->goldCount);
        Give(user, Gift::kHero, 1, npcId);
        return Reply(s2c_hero::kCalled, npcId);
    }

    // Raises the skill as far as possible, and takes the price.
    static void RaiseSkill(Player& player, CGameNpc& hero, uint32_t skillId, int wanted) {
        CGameUser& user = *player.user;
        int gold = 0;
        int points = 0;
        // The check fills in the price in gold and skill points. Zero points means there is
        // nothing to raise, so the method leaves without taking gold or counting a deed.
        if (!HeroSystem_Shared()->CheckSkillAddLVS(&user, &hero, skillId, wanted, gold, points) || points == 0) return;
        user.RemoveMoney(gold);
        user.SubUserSP(static_cast<uint8_t>(points));
        CSkillInstance* skill = hero.Skills().FindSkill(skillId);
        // The level changes between these two calls, so the container meets the skill once with
        // its old level and once with the new one. The price has already been taken by then.
        hero.Skills().OnBeforeUpdateSkill(skill);
        skill->level = static_cast<uint8_t>(wanted);
        hero.Skills().OnSkillUpdate(skill);
        // The deed counts the points spent, not the number of requests.
        Count(player, Deed::kSkillUp, skillId, points);
    }

    Reply AddSkillLevel(Player& player, uint32_t heroId, uint32_t skillId) {
        CGameNpc* hero = FindHero(player, heroId);
        if (!hero || !HeroSystem_Shared()->CheckSkillCanAddLv(player.user, hero, skillId)) {
            return Refuse(player, kNotPossible, Reply(s2c_hero::kAddSkillLevel, uint32_t{0}, skillId));
        }
        // A single step goes through the same method as a whole list, with the level after the
        // present one as its goal. The check above must have passed, because the skill is
        // dereferenced directly.
        RaiseSkill(player, *hero, skillId, hero->Skills().FindSkill(skillId)->level + 1);
        return Reply(s2c_hero::kAddSkillLevel, heroId, skillId);
    }

    // The answer names every skill in the request, so the client can take back what it has shown too early.
    Reply SetSkillLevels(Player& player, int32_t index, const SHeroSkills& wanted) {
        SHeroSkills levels;
        CGameNpc* hero = index == CHeroContainer::kHelpHeroIndex ? nullptr : player.user->GetHeroes().GetHero(index);
        for (const SHeroSkill& entry : wanted) {
            if (!hero || !hero->Skills().FindSkill(entry.skillId)) continue;
            // Each entry is paid for on its own and in the order of the request, so earlier
            // entries may use up the points that later ones need.
            RaiseSkill(player, *hero, entry.skillId, entry.level);
            // The level is read back from the hero and not copied from the request. If the raise
            // was refused, the client gets the old level.
            levels.push_back({entry.skillId, hero->Skills().FindSkill(entry.skillId)->level});
        }
        return Reply(s2c_hero::kSkillLevels, index, levels);
    }

    Reply Advance(Player& player, uint32_t heroId) {
        CGameUser& user = *player.user;
        const CGameSystemHero& rules = *HeroSystem_Shared();
        CGameNpc* hero = FindHero(player, heroId);
        // The dust is worked out before anything changes, because the steps below clear the points
        // and take off the equipment it is reckoned from. Its room in the bag is part of the
        // conditions, so a full bag stops the advance before gold is taken.
        const std::vector<SReward> dust = DustOf(user, hero);
        const bool hasRoom = HasRoom(user, dust);
        if (!hero || rules.CheckCanAdvanced(&user, hero) != kAdvanceOk || !hasRoom) {
            // A lack of room is the reason given even if another rule fails too.
            const char* reason = hasRoom ? kNotPossible : "SYNTHESIS_ERROR_BAG";
            return Refuse(player, reason, Reply(s2c_hero::kAdvanced, SHeroAdvance{}));
        }

        // The price is looked up while the hero still has the old colour level and equipment.
        user.RemoveMoney(rules.FindHeroAdvanced(hero->Equipment().GetAdvancedId())->needGold);
        (void)Grant(player, dust);
        // These points have just been paid back as dust. If they stayed, the next advance would
        // start from them again.
        hero->Equipment().enchantPoints = 0;
        hero->Equipment().UnEquipAll();
        ++hero->data.colorLevel;
        // This follows the new colour level, and the skills are checked after it. Recompute comes
        // last, so that the hero's values take in the lost equipment, the new level and the talent
        // together.
        hero->Equipment().loadCanEquipIndex();
        const bool hasTalent = hero->CheckSkills();
        if (hasTalent) hero->RefAddTalentValue(false);
        hero->data.Recompute();
        Count(player, Deed::kPetUp, hero->GetNpcId(), 1);

        SHeroAdvance advance{heroId, hero->data.colorLevel, 0, hasTalent};
        // Without a talent, the type and value of the answer keep their defaults.
        if (hasTalent) {
            advance.talentType = hero->talent.type;
            advance.talentValue = hero->talent.value;
        }
        return Reply(s2c_hero::kAdvanced, advance);
    }

    // The enchant points in the hero's equipment that an advance returns.
    static std::vector<SReward> DustOf(CGameUser& user, CGameNpc* hero) {
        std::vector<uint32_t> items;  // ids and counts, alternating
        HeroSystem_Shared()->GetEnchantItem(&user, hero, items);
        std::vector<SReward> dust;
        // Two entries make one reward: 501, 3, 502, 1 becomes 3 pieces of 501 and 1 piece of 502.
        // The bound i + 1 drops a last id that has no count.
        for (size_t i = 0; i + 1 < items.size(); i += 2) {
            dust.push_back({static_cast<int32_t>(items[i]), static_cast<int32_t>(items[i + 1])});
        }
        return dust;
    }

    Reply Evolve(Player& player, uint32_t heroId) {
        CGameUser& user = *player.user;
        CGameNpc* hero = FindHero(player, heroId);
        // The hero may be null here, and the code below relies on the check to refuse that. The
        // refusal itself allows for it and answers 0 stars.
        if (HeroSystem_Shared()->CheckCanEvolution(&user, hero) != kEvolutionOk) {
            const uint8_t stars = hero ? hero->data.starLevel : uint8_t{0};
            return Refuse(player, kNotPossible, Reply(s2c_hero::kEvolved, heroId, stars));
        }
        const SEvolution& rule = *HeroSystem_Shared()->FindEvolution(hero->GetNpcId());
        // The price lists start at index 0 and the stars at 1, so a hero with 2 stars pays
        // souls[1] and gold[1] for the third. Both prices must be read before the star level goes
        // up.
        const int step = hero->data.starLevel - 1;
        user.GetBags().SubItemCount(rule.soulId, rule.souls[step], kItemLogNone);
        user.RemoveMoney(rule.gold[step]);
        ++hero->data.starLevel;
        hero->data.Recompute();
        return Reply(s2c_hero::kEvolved, heroId, hero->data.starLevel);
    }

    Reply RaiseTalent(Player& player, uint32_t heroId) {
        CGameUser& user = *player.user;
        CGameNpc* hero = FindHero(player, heroId);
        uint32_t tomeId = 0;
        int tomes = 0;
        // The check also fills in which tome is needed and how many. Any value but zero counts as
        // an error, so kTalentOk has to be zero.
        if (const ETalentError error = HeroSystem_Shared()->CheckTalent(&user, hero, &tomeId, &tomes)) {
            return Reply(s2c_hero::kTalentLevel, error);
        }
        user.GetBags().SubItemCount(tomeId, tomes, kItemLogNone);
        CSkillInstance* skill = hero->Skills().GetTalentSkill();
        // The order matters: the talent is taken back while the skill has its old level, then the
        // level rises, then the talent is applied anew. Recompute comes after all three.
        hero->TakeBackTalent();
        hero->Skills().addSkillLevel(skill, false);
        hero->RefAddTalentValue(true);
        hero->data.Recompute();
        // The client gets two messages, first the raised skill and then the answer with the new
        // talent value.
        player.Send(s2c_hero::kAddSkillLevel, heroId, uint32_t{skill->id});
        return Reply(s2c_hero::kTalentLevel,
                     Result<ETalentError, STalentLevel>{kTalentOk, {heroId, hero->talent.value}});
    }

    Reply DrawTalent(Player& player, ETalentRefresh mode, uint32_t heroId) {
        CGameUser& user = *player.user;
        CGameNpc* hero = FindHero(player, heroId);
        ETalentError error = HeroSystem_Shared()->CheckRefresh(&user, hero, mode);
        // The skill is looked up only when the check has passed, since the hero may be null
        // otherwise. Past the error test below, skill is relied on to be set.
        const CSkillInstance* skill = error ? nullptr : hero->Skills().GetTalentSkill();
        if (skill && skill->level < CGsCfg::OpenTalentLv) error = kTalentLacksLevel;
        if (error) return Reply(s2c_hero::kTalentRefresh, error);
        // A value that can't get any better is refused before diamonds are taken for it.
        if (mode == kRefreshTalentValue && CGameSystemHero::HasBestTalentValue(*hero)) {
            return Refuse(player, kNotPossible, Reply(s2c_hero::kTalentRefresh, kTalentInvalid));
        }

        // The draw works on a copy, so the hero's own talent stays at hand for comparison until
        // SetTalent replaces it.
        STalent drawn = hero->talent;
        if (mode == kRefreshTalentType) {
            user.RemoveDiamond(CGsCfg::UpTalentTypeNeed);
            constexpr int kPatience = 100;  // with a script that knows but one type
            // Draws again while the type is still the old one, so that the player normally pays
            // for a real change. After 100 draws it accepts the old type.
            for (int i = 0; i < kPatience && drawn.type == hero->talent.type; ++i) {
                CSkillContainer::GetTalentTypeIdx(drawn.type);
            }
            // A new type starts from its base value for the skill's level, while the other mode
            // keeps the type and goes on from the present value.
            drawn.value = CSkillContainer::GetTalentBaseValue(skill->level, drawn.type);
        } else {
            user.RemoveDiamond(CGsCfg::UpTalentValueNeed);
            drawn.value = CSkillContainer::GetTalentAddCount(skill->level, drawn.type, drawn.value);
        }
        hero->SetTalent(drawn);
        return Reply(s2c_hero::kTalentRefresh,
                     Result<ETalentError, STalentDraw>{kTalentOk, {heroId, drawn.type, drawn.value}});
    }

    // The script that lends a hero also knows for which player and stage. The client has called it too.
    Reply AddHelpHero(Player& player, uint32_t stageId) {
        CGameUser& user = *player.user;
        if (user.GetBattle().IsFinishSubBattle(stageId)) {
            user.GetHeroes().help.ScriptHelpNpc(user.GetObjId(), stageId);
        }
        return Reply::None();
    }

    Reply RemoveHelpHero(Player& player) {
        CHeroContainer& heroes = player.user->GetHeroes();
        heroes.SetHelpHero(nullptr);
        // The npc id and stage are cleared with the hero, or they would still name a helper who
        // has left.
        heroes.help.npcId = heroes.help.stage = 0;
        return Reply::None();
    }
};

const FeatureEntry g_hero("hero", Make<Hero>);

}  // namespace
}  // namespace localserver
