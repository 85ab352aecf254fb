// The skills, effects and encounters of the assets. Their numbers are free to be tuned: this only finds what is broken.

#include <fstream>
#include <regex>
#include <set>

#include "common/battle/headless/headless_fight.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/data/map_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_system.h"
#include "tests/common/rules_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

constexpr uint8_t kPurple = 7;  // the first colour level with four skills
constexpr uint8_t kGold = 12;
constexpr size_t kMostStars = 5;

// What the pattern's group matches in a file of the assets, or in one with an absolute path.
std::set<std::string> FindAll(const std::string& file, const char* pattern) {
    // With an absolute path on the right, the slash operator drops the assets folder, which is how
    // the server's file is reached.
    std::ifstream in(std::filesystem::path(TOLVARNE_ASSETS) / file);
    const std::string text(std::istreambuf_iterator<char>(in), {});
    const std::regex expression(pattern);
    // The 1 picks the first group of each match instead of the whole match. The set removes
    // duplicates.
    std::set<std::string> found(std::sregex_token_iterator(text.begin(), text.end(), expression, 1), {});
    // An empty result would let the callers' loops run zero times and their tests pass without
    // checking anything.
    EXPECT_FALSE(found.empty()) << file << ": " << pattern;
    return found;
}

// The encounters of the campaign's stages, in the order in which players meet them.
std::vector<const SMeetEnemy*> Campaign() {
    std::vector<const SMeetEnemy*> encounters;
    // Chapters are numbered without gaps from 0, and the first number without a section ends the
    // loop.
    for (int chapter = 0; const SSection* section = BattleSystem_Shared()->GetBattleInfo(kDiffGeneral, chapter);
         ++chapter) {
        for (const SNodeInfo* stage : section->Stages()) encounters.push_back(ResFindMeetEnemy(stage->enemyTableId));
    }
    return encounters;
}

// Heroes who have all skills of all heroes: some have borrowed theirs.
std::vector<const SNpc*> HeroesOfEachKit() {
    std::vector<const SNpc*> heroes;
    std::set<std::vector<int>> kits;
    for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
        const SNpc* npc = ResFindNpc(static_cast<int>(call->id));
        // The insertion succeeds only for a list of skills not seen before, so a hero with exactly
        // the same list as an earlier one is left out. That keeps the number of fights down.
        if (kits.insert(npc->colorSkillIds).second) heroes.push_back(npc);
    }
    return heroes;
}

// Notes the skills that have reached somebody, and the effects that have taken hold.
class Spectator : public qo_lib::QoObject {
public:
    // Events are noted from here on, so a spectator has to exist before the fights it is meant to
    // watch.
    Spectator() {
        Listen(EVENT_RELEASE_HIT, this, &Spectator::OnHit);
        Listen(EVENT_RELEASE_LAUNCH_END, this, &Spectator::OnLaunch);
        Listen(EVENT_SKILL_EFFECT_ADDED, this, &Spectator::OnEffect);
    }

    std::set<uint32_t> skills;
    std::set<uint32_t> effects;

private:
    void OnHit(CReleaseAction* release, CGameCreature*, uint32_t id, CGameCreature*, bool) {
        // A release of kind kReleaseEffect is left out, so that its id is not counted among the
        // skills.
        if (release->GetKind() != kReleaseEffect) skills.insert(id);
    }
    // A skill without target and damage would not show up as a hit, so the end of its launch
    // counts instead. For other skills a launch is not enough: they have to reach somebody.
    void OnLaunch(CReleaseAction* release, CGameCreature*, uint32_t id) {
        const SReleaseParam& param = release->GetParam();
        if (param.targetType == kTargetNone && param.noDamage) skills.insert(id);  // it is for the caster alone
    }
    void OnEffect(CGameCreature*, CEffectInstance* effect, EDamageReason, bool) { effects.insert(effect->id); }
};

class SampleFightsTest : public RulesTest {
protected:
    // Heroes are built the same way as enemies, and the mark set afterwards is what tells them
    // apart.
    static CGameNpc* Hero(uint16_t npcId, uint8_t level, uint8_t stars, uint8_t colorLevel) {
        CGameNpc* hero = CreateEnemy({npcId, level, stars, colorLevel});
        hero->heroMark = true;
        return hero;
    }

    SFightResult::EOutcome Play(const std::vector<CGameNpc*>& heroes, const SMeetEnemy& encounter, int32_t seed) {
        // Seeding right before the fight ties its course to the seed and not to the draws made by
        // earlier fights.
        qo_lib::qoRandomSeed(seed);
        return CHeadlessFight(rules, {heroes, &encounter, {}}).Play().outcome;
    }
};

TEST_F(SampleFightsTest, WhatARowNamesExists) {
    const CGsSkill& system = *SkillSystem_Shared();
    // The ids come from the text of the file and not from the loaded table, so a row that was not
    // loaded would be noticed as well.
    for (const std::string& id : FindAll("npc.csv", "\n(\\d+),")) {
        const SNpc& npc = *ResFindNpc(std::stoi(id));
        EXPECT_TRUE(system.GetSkillClass(npc.defaultAttackId)) << id;
        // A 0 stands for a slot without a skill.
        for (const int skill : npc.colorSkillIds) EXPECT_TRUE(skill == 0 || system.GetSkillClass(skill)) << id;
    }
    const std::set<std::string> talents = FindAll("talent.csv", "\n(\\d+),");
    for (const SNpc* hero : GetResAllNpc()) {
        const uint32_t talent = CSkillContainer::GetTalentID(hero->id);
        // A hero may have no talent, which is id 0. Otherwise the talent needs both a skill class
        // and a row in talent.csv.
        EXPECT_TRUE(talent == 0 || (system.GetSkillClass(talent) && talents.count(std::to_string(talent)))) << hero->id;
    }
    for (const char* file : {"skill.csv", "effect.csv"}) {
        // Matches any call whose name ends in Effect or EffectId and takes its first number as the
        // id of an effect.
        for (const std::string& id : FindAll(file, "Effect(?:Id)?\\((\\d+)")) {
            EXPECT_TRUE(system.GetEffectClass(std::stoi(id))) << id;
        }
        for (const std::string& id : FindAll(file, "AddBattleNpc\\((\\d+)")) {
            EXPECT_TRUE(ResFindNpc(std::stoi(id))) << id;
        }
    }
}

TEST_F(SampleFightsTest, EveryStageHasItsEnemiesAndEachItsShareOfTheDrops) {
    for (const std::string& id : FindAll("battletable.csv", "\n(\\d+),")) {
        const SNodeInfo& stage = *BattleSystem_Shared()->FindSubBattleInfo(std::stoi(id));
        const SMeetEnemy* encounter = ResFindMeetEnemy(stage.enemyTableId);
        const SDropInfo* drops = ResFindDropInfo(stage.dropId);
        // A stage that lacks one of these ends the test at once, since the pointers are used
        // below.
        ASSERT_TRUE(encounter && drops && ResFindMapInfo(stage.mapId)) << id;
        for (size_t wave = 0; wave < encounter->waves.size(); ++wave) {
            const auto& enemies = encounter->waves[wave].enemies;
            EXPECT_FALSE(enemies.empty()) << id;
            for (const auto& enemy : enemies) EXPECT_TRUE(ResFindNpc(enemy.npcId)) << id;
            // The drops are shared out per wave and per enemy, so a wave of three enemies needs
            // exactly three shares in the group with the same index.
            EXPECT_EQ(drops->groups[wave].allotment.size(), enemies.size()) << id;
        }
    }
}

TEST_F(SampleFightsTest, WhatARowShowsIsDrawn) {
    std::set<std::string> drawn = FindAll("res/plist/skill_icons.plist", "<key>(\\w+\\.png)");
    for (const auto& file : std::filesystem::directory_iterator(TOLVARNE_ASSETS "/res/effect")) {
        // Effects are named without their file extension, whereas the icons from the plist keep
        // their ".png".
        drawn.insert(file.path().stem());
    }
    // An empty name means that nothing is shown, which is allowed.
    drawn.insert("");
    for (const CSkillClass* skill : SkillSystem_Shared()->GetSkillClasses()) {
        const SReleaseParam& param = skill->param;
        // Holds in both directions: a missile needs an effect to be seen, and an effect without a
        // missile would not be shown.
        EXPECT_EQ(param.HasMissile(), !param.missile.effect.empty()) << param.id;
        for (const std::string& name : {skill->icon, param.missile.effect, param.sceneEffect, param.startLook.effect,
                                        param.playLook.effect, param.launchLook.effect, param.hitLook.effect}) {
            // A leading '@' is not part of the name. The bool serves as the number of characters
            // to cut off, so "@smoke" is looked up as "smoke" and "smoke" stays as it is.
            const bool behind = name.rfind('@', 0) == 0;
            EXPECT_TRUE(drawn.count(name.substr(behind))) << param.id << ": " << name;
        }
    }
    for (const CEffectClass* effect : SkillSystem_Shared()->GetEffectClasses()) {
        // An effect that begins with "color:" needs no picture of its own.
        EXPECT_TRUE(effect->graphEffect.rfind("color:", 0) == 0 || drawn.count(effect->graphEffect)) << effect->id;
    }
}

// Changing teams play the campaign, and each other in free and in lane fights.
TEST_F(SampleFightsTest, EverySkillAndEffectComesIntoPlayWithoutAComplaint) {
    const std::vector<const SNpc*> kits = HeroesOfEachKit();
    // Takes five kits in a row and starts over at the end of the list: with 7 kits and first = 5
    // these are 5, 6, 0, 1 and 2. Stars stop at kMostStars, as the campaign would otherwise ask
    // for more and more.
    const auto team = [&kits](size_t first, size_t level, size_t stars) {
        std::vector<CGameNpc*> heroes;
        for (size_t i = first; i < first + 5; ++i) {
            heroes.push_back(Hero(kits[i % kits.size()]->id, static_cast<uint8_t>(level),
                                  static_cast<uint8_t>(std::min(stars, kMostStars)), kPurple));
        }
        return heroes;
    };
    LogCapture log;
    Spectator seen;
    size_t number = 0;
    for (const SMeetEnemy* encounter : Campaign()) {
        ++number;
        // The team keeps pace with its enemies. For the ninth encounter it has the level of the
        // first enemy plus 9 / 4 = 2, and 1 + 9 / 8 = 2 stars.
        const size_t level = encounter->waves[0].enemies.at(0).level + number / 4;
        for (int32_t seed = 1; seed <= 3; ++seed) Play(team(number, level, 1 + number / 8), *encounter, seed);
    }
    for (size_t first = 0; first < kits.size(); ++first) {
        // Each kit comes first once and meets a team of the five kits after its own. The last
        // argument alternates between the two sorts of fight.
        CHeadlessFight(rules, {team(first, 40, 3), nullptr, team(first + 5, 40, 3), first % 2 == 1}).Play();
    }
    EXPECT_EQ(log.Complaints(), "");

    for (const CSkillClass* skill : SkillSystem_Shared()->GetSkillClasses()) {
        // A passive skill is not launched, so the spectator cannot hear of it.
        EXPECT_TRUE(skill->isPassive || seen.skills.count(skill->param.id)) << "skill " << skill->param.id;
    }
    for (const CEffectClass* effect : SkillSystem_Shared()->GetEffectClasses()) {
        EXPECT_TRUE(seen.effects.count(effect->id)) << "effect " << effect->id;
    }
}

TEST_F(SampleFightsTest, PassiveSkillsAndTalentsGrowWithTheirLevel) {
    for (const SNpc* npc : HeroesOfEachKit()) {
        CGameNpc& hero = *Hero(npc->id, 1, 1, kGold);
        const auto sumOfAttributes = [&hero] {
            // The attributes are worked out anew before they are added up, otherwise a changed
            // skill level would not show in the sum.
            hero.ResumeInitState(true);
            int32_t sum = 0;
            for (int attribute = 0; attribute < kAttrCount; ++attribute) sum += hero.data.Value(EAttr(attribute));
            return sum;
        };
        for (CSkillInstance* skill : {hero.Skills().GetColorSkill(3), hero.Skills().GetTalentSkill()}) {
            // The fourth skill or the talent may be missing, and an active skill does not change
            // the attributes by its level alone.
            if (!skill || !skill->GetSkillClass()->isPassive) continue;
            // What a skill does on entering a battle cannot be seen here, because no battle is
            // entered.
            if (!skill->GetSkillClass()->enterBattleTmpAction.empty()) continue;
            const int32_t before = sumOfAttributes();
            hero.Skills().SetSkillLevel(skill, 10);
            // Only the total has to rise, so it does not matter which attribute the skill
            // improves.
            EXPECT_GT(sumOfAttributes(), before) << skill->id;
        }
    }
}

TEST_F(SampleFightsTest, ANewRoleWinsTheFirstStageAndLosesTheLast) {
    std::vector<CGameNpc*> heroes;
    // The keys of three digits in the server's file are the ids of the heroes a new role starts
    // with. Other keys do not match the pattern.
    for (const std::string& id : FindAll(TOLVARNE_SERVER_FILES "/new_role.ini", "\n(\\d{3}) = ")) {
        heroes.push_back(Hero(std::stoi(id), 1, 1, 1));
    }
    // Several seeds make sure that the result does not hang on luck. The same heroes go through
    // all ten fights.
    for (int32_t seed = 1; seed <= 5; ++seed) {
        EXPECT_EQ(Play(heroes, *Campaign().front(), seed), SFightResult::kWon) << seed;
        EXPECT_EQ(Play(heroes, *Campaign().back(), seed), SFightResult::kLost) << seed;
    }
}

}  // namespace
