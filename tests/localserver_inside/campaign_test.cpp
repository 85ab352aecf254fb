// A new player's way through the six chapters, with the rewards from the servers and real fights.

#include "common/protocol/battle.h"

#include <algorithm>
#include <climits>

#include "common/battle/headless/headless_fight.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/encounter_table.h"
#include "common/data/resources.h"
#include "common/data/task_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/hero.h"
#include "common/protocol/item.h"
#include "common/protocol/task.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/task/task_system.h"
#include "common/world/rules_host.h"
#include "localserver/people/best_line_up.h"
#include "qo_lib/ini.h"
#include "tests/common/dice.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

// Play makes two visits for each of these days, so the last possible one has m_visit 69 and counts
// as day 34.5.
constexpr int kMostDays = 35;
// A team that fell short with a combat value of 1000 must have more than 1050 before MayWin lets
// it return.
constexpr double kStronger = 1.05;  // by how much the team must have grown before the player tries a stage again

// Plays the campaign as Annika, once for each seed. Play repeats a cycle: ComeBack moves the clock
// and collects, ChooseStage picks, Fight computes the battle here and reports a win to the server,
// and Spend turns the rewards into strength. Requests go out through Ask, while decisions read the
// user's live data, so each decision sees what earlier requests have changed. Fight and MayWin
// share m_failedWith, which keeps a team from repeating a hopeless fight.
class CampaignWayTest : public ProbeTest, public testing::WithParamInterface<unsigned> {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        Enter();
        qo_lib::qoRandomSeed(GetParam());
    }

    // Every day at noon and in the evening, each time until the stamina is used up. Ends with the last stage.
    void Play(bool spends, int lastLevel = INT_MAX) {
        const int32_t lastStage = Chapters().back()->GetFinalBattleId();
        // The last stage is checked between visits, so a visit in which it falls still goes on
        // until ChooseStage finds nothing more.
        for (m_visit = 0; m_visit < kMostDays * 2 && !Battle().IsFinishSubBattle(lastStage); ++m_visit) {
            ComeBack();
            while (const int stage = ChooseStage()) {
                Fight(stage);
                if (spends) Spend();
                // The level is checked after each fight, so this can stop in the middle of a visit
                // with stamina left.
                if (User().GetLevel() >= lastLevel) return;
            }
        }
    }

    struct SFirstWin {
        int fights = INT_MAX;  // that the player had fought until then
        // With 35 days this is 70, which no real win can reach, since those end at 34.5.
        double days = 2 * kMostDays;
    };
    SFirstWin FirstWin(int stage) const {  // above all real values for a stage that was never won
        const auto won = m_firstWins.find(stage);
        return won == m_firstWins.end() ? SFirstWin() : won->second;
    }

    // The number of chapters found so far is the index of the next one, and the first null ends
    // the list.
    static std::vector<const SSection*> Chapters() {
        std::vector<const SSection*> chapters;
        while (const SSection* next = BattleSystem_Shared()->GetBattleInfo(kDiffGeneral, int(chapters.size()))) {
            chapters.push_back(next);
        }
        return chapters;
    }

    static UserBattle& Battle() { return User().GetBattle(); }

    // Both sides field their best heroes. The copy stays in a local variable during the fight
    // because the heroes are plain pointers obtained from it.
    static bool Beats(uint64_t standInId) {
        const UserCopy rival = StandIns::Copy(standInId);
        return CHeadlessFight(Host(), {BestHeroes(User()), nullptr, BestHeroes(*rival)}).Play().outcome ==
               SFightResult::kWon;
    }

    // The server is told of the line-up and the entry, but the battle runs here without it. A win
    // is then reported with its stars, while after a defeat no further request follows.
    void Fight(int32_t stageId) {
        const LineUp team = Team();
        Ask(c2s_battle::kSaveLineUp, uint8_t{0}, BestLineUp(User()));
        Ask(c2s_battle::kEnter, stageId, int32_t{0});
        std::vector<CGameNpc*> heroes;
        for (const int32_t slot : team) heroes.push_back(User().GetHeroes().GetHero(slot));
        const SNodeInfo& stage = *BattleSystem_Shared()->FindSubBattleInfo(stageId);
        const SFightResult result =
            CHeadlessFight(Host(), {heroes, ResFindMeetEnemy(stage.enemyTableId), {}, false, 1, &stage}).Play();

        ++m_fights;
        // A fight takes a minute of the test's clock. ComeBack subtracts the time already passed,
        // so fights don't push later visits back.
        clock.Pass(60'000);
        // A win with too few stars counts as falling short too, so the stage isn't repeated for
        // its stars until the team has grown.
        if (result.stars < SUserSubBattleInfo::kMaxStars) m_failedWith[stageId] = GetLineUpCombat(User(), team);
        if (result.outcome == SFightResult::kWon) {
            Ask(c2s_battle::kEnd, SBattleEnd{true, stageId, result.stars, false, 0});
            Ask(c2s_hero::kAddHelpHero, static_cast<uint32_t>(stageId));
            // try_emplace leaves an existing entry alone, so repeated wins keep the first numbers.
            // Visit 5 is stored as day 2.5, an evening.
            m_firstWins.try_emplace(stageId, SFirstWin{m_fights, m_visit / 2.0});
        }
        Tell(stageId, result);
    }

    // Everything that a tap can do for the heroes.
    static void Spend() {
        // Tasks come first so that the steps below can already use their rewards.
        HandInTasks();
        for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
            if (HeroSystem_Shared()->CheckCanCallHero(&User(), call->id)) Ask(c2s_hero::kCall, call->id);
        }
        for (const SSection* chapter : Chapters()) {
            for (uint8_t chest = 0; chest < SSection::kChests; ++chest) {
                const int state = BattleSystem_Shared()->CheckStarItem(&User(), chapter->id, chest);
                if (state == kStarChestClosed) Ask(c2s_battle::kTakeChest, int32_t{chapter->id}, chest);
            }
        }
        // The line-up is worked out after the calls, so a hero who has just been called can be in
        // it and be strengthened at once.
        for (const int32_t index : BestLineUp(User())) {
            if (CGameNpc* hero = User().GetHeroes().GetHero(index)) Strengthen(*hero, index);
        }
    }

private:
    static CGameUser& User() { return *Probe::Annika().user; }
    static std::vector<CGameNpc*> BestHeroes(CGameUser& user) {
        std::vector<CGameNpc*> heroes;
        for (const int32_t slot : BestLineUp(user)) heroes.push_back(user.GetHeroes().GetHero(slot));
        return heroes;
    }
    static CRulesHost& Host() { return static_cast<CRulesHost&>(*GameHost()); }

    // The clock began at noon.
    void ComeBack() {
        constexpr uint64_t kHour = 3600 * 1000;
        // Visits 0, 1, 2 and 5 fall 0, 6, 24 and 54 hours after the start.
        const uint64_t time = (m_visit / 2 * 24 + m_visit % 2 * 6) * kHour;
        // The times are unsigned, so min keeps the difference at 0 instead of wrapping when the
        // fights have already run past this visit's hour.
        clock.Pass(time - std::min(time, TestClock::Passed()));
        Host().Step(1000);  // the user's timers give what has grown meanwhile
        FindUserTask(User())->RestartDailyTasks();
        HandInTasks();
    }

    // Accepting comes before finishing, so a task whose demands are already met is accepted and
    // rewarded in the same call. One that opens through this finish waits for the next call.
    static void HandInTasks() {
        for (const STaskInfo* task : ResGetAllTask()) {
            const auto id = static_cast<uint16_t>(task->id);
            if (TaskSystem_Shared()->CanAcceptTask(*task, User())) Ask(c2s_task::kAccept, id);
        }
        if (!TaskSystem_Shared()->GetCanFinishTask(User()).empty()) Ask(c2s_task::kOneKeyFinish);
    }

    // The five best heroes, or four of them behind a lent hero.
    static LineUp Team() {
        LineUp team = BestLineUp(User());
        if (User().GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex)) {
            // The order a, b, c, d, e becomes e, a, b, c, d, and the lent hero then replaces e. So
            // the last of BestLineUp stays out and the others move back one place.
            std::rotate(team.begin(), team.end() - 1, team.end());
            team[0] = CHeroContainer::kHelpHeroIndex;
        }
        return team;
    }

    // Reading m_failedWith creates an entry of 0 for a stage without a failure, so there any team
    // with a positive combat value may try.
    bool MayWin(int stage) {
        return BattleSystem_Shared()->CheckCanFight(&User(), stage) == kBattleOk &&
               GetLineUpCombat(User(), Team()) > m_failedWith[stage] * kStronger;
    }

    // The next one, or one again: for a piece that a hero lacks, for its stars, for experience. 0 without stamina.
    int ChooseStage() {
        // A nextGeneral of 0 is taken as stage 1.
        const int next = std::max<int>(Battle().nextGeneral, 1);
        if (MayWin(next)) return next;
        if (const int stage = FindMissingPiece(next)) return stage;
        // Stars are sought from the earliest stage upwards.
        for (int stage = 1; stage < next; ++stage) {
            if (Battle().GetBattleStar(stage) < SUserSubBattleInfo::kMaxStars && MayWin(stage)) return stage;
        }
        // Stages with full stars are repeated from the latest one downwards. Such a win leaves
        // m_failedWith as it is, so it is mainly CheckCanFight that ends the repeats.
        for (int stage = next - 1; stage > 0; --stage) {
            if (Battle().GetBattleStar(stage) == SUserSubBattleInfo::kMaxStars && MayWin(stage)) return stage;
        }
        return 0;
    }

    // By the list that the game shows.
    int FindMissingPiece(int below) {
        for (const int32_t slot : BestLineUp(User())) {
            const CGameNpc* hero = User().GetHeroes().GetHero(slot);
            for (int place = 0; hero && place < CEquipContainer::kSlotCount; ++place) {
                const uint32_t itemId = hero->Equipment().GetEquipIndex(place);
                const CItemBaseClass* piece = ItemSystem_Shared()->GetItemBaseClass(itemId);
                // A place is passed over when it is filled, when no item belongs there, or when
                // the hero's level is too low to wear the piece.
                if (hero->Equipment().GetEquip(place) || !piece || piece->minLevel > hero->GetLevel()) continue;
                // The list is read from its back, so the last listed stage that may be won is
                // preferred.
                for (auto stage = piece->battleIds.rbegin(); stage != piece->battleIds.rend(); ++stage) {
                    if (*stage < below && MayWin(*stage)) return *stage;
                }
            }
        }
        return 0;
    }

    // Raises one hero as far as the user's means allow. Each loop checks the same live data that
    // its request changes, so it ends once the rules refuse another step.
    static void Strengthen(CGameNpc& hero, int32_t index) {
        const CGameSystemHero& rules = *HeroSystem_Shared();
        Ask(c2s_item::kEquipFully, index);
        while (rules.CheckCanAdvanced(&User(), &hero) == kAdvanceOk) {
            Ask(c2s_hero::kAdvance, hero.GetObjId());
            // The hero is equipped again after each advance, because the next check depends on
            // what he wears by then.
            Ask(c2s_item::kEquipFully, index);
        }
        while (rules.CheckCanEvolution(&User(), &hero) == 0) Ask(c2s_hero::kEvolve, hero.GetObjId());
        for (int color = 0; color < kColorCount; ++color) {
            const CSkillInstance* skill = hero.Skills().GetColorSkill(color);
            while (skill && rules.CheckSkillCanAddLv(&User(), &hero, skill->id)) {
                Ask(c2s_hero::kAddSkillLevel, hero.GetObjId(), uint32_t{skill->id});
            }
        }
        // All pieces of a kind are offered to this hero at once, so those who stand earlier in the
        // line-up are served before the rest.
        for (const uint32_t potion : {2004u, 2003u, 2002u, 2001u}) {
            const int pieces = User().GetBags().GetItemCount(potion);
            if (pieces > 0) Ask(c2s_item::kUseExpItems, SExpItemUse{potion, {{hero.GetNpcId(), pieces}}});
        }
    }

    // For tuning the encounters: TOLVARNE_STORY=1 prints a line for each new stage.
    void Tell(int stage, const SFightResult& result) {
        // It is enough that the variable is set, whatever its value. Stages below m_told are
        // skipped, so repeats of old stages print nothing.
        if (!std::getenv("TOLVARNE_STORY") || stage < m_told || result.outcome != SFightResult::kWon) return;
        m_told = stage + 1;
        printf("day %2d, %4d fights, stage %d with %d stars at level %d, %d gold,", m_visit / 2 + 1, m_fights, stage,
               result.stars, User().GetLevel(), User().data.money);
        for (const int32_t slot : Team()) {
            const CGameNpc* hero = User().GetHeroes().GetHero(slot);
            if (hero)
                printf(" %u:%d/%d/%d", hero->GetNpcId(), hero->GetLevel(), hero->data.colorLevel, hero->data.starLevel);
        }
        printf("\n");
    }

    // Holds the value from the latest fight that brought fewer than full stars.
    std::map<int, int> m_failedWith;  // the team's combat value, by stage
    std::map<int, SFirstWin> m_firstWins;
    int m_visit = 0;  // two a day
    int m_fights = 0;
    int m_told = 0;
};

// There is no Play or ComeBack here: each stage gets a single fight, one after the other, with no
// wait for stamina in between.
TEST_P(CampaignWayTest, TheFirstChapterIsWonStraightOn) {
    for (const SNodeInfo* stage : Chapters().front()->Stages()) {
        Fight(stage->id);
        EXPECT_TRUE(Battle().IsFinishSubBattle(stage->id)) << stage->id;
        Spend();
    }
}

// The player does nothing but the campaign and its tasks, so everybody else is quicker.
TEST_P(CampaignWayTest, WhoSpendsWhatHeEarnsIsNeverStoppedForLong) {
    constexpr int kFirstEvenings = 60;  // fights
    constexpr double kLongestHalt = 6;  // days
    Play(true);
    EXPECT_LE(FirstWin(Chapters()[1]->GetFinalBattleId()).fights, kFirstEvenings);
    double before = 0;
    for (const SSection* chapter : Chapters()) {
        for (const SNodeInfo* stage : chapter->Stages()) {
            const double days = FirstWin(stage->id).days;
            // exchange hands back the previous stage's day and stores this one, so the difference
            // is the halt between two first wins. If the last win was on day 10, a stage that was
            // never won gives 70 - 10 = 60 and fails, while further unwon stages after it give 0
            // and add no noise.
            EXPECT_LE(days - std::exchange(before, days), kLongestHalt) << "at stage " << stage->id;
        }
    }
}

TEST_P(CampaignWayTest, WhoSavesItDoesNot) {
    Play(false);
    // Real wins end at day 34.5, so a value above 35 means that the last stage was never won.
    EXPECT_GT(FirstWin(Chapters().back()->GetFinalBattleId()).days, kMostDays);
    // Without spending the first chapter must still be finished, so the halt comes later than
    // that.
    EXPECT_TRUE(Battle().IsFinishSubBattle(Chapters().front()->GetFinalBattleId()));
}

// The ladder offers the six above the player, who begins at its end.
TEST_P(CampaignWayTest, ANewcomerBeatsHalfOfTheFirstRivalsOnTheLadder) {
    constexpr size_t kOffered = 6;
    const int firstLevel = GetSpecialSetting("pveorvik", "enter_hall_level");
    // Stops one level above the entry level, or earlier if the days run out.
    Play(true, firstLevel + 1);
    const StandIns standIns;
    std::vector<RoleSummary> offered = standIns.All();
    offered.erase(std::remove_if(offered.begin(), offered.end(),
                                 [firstLevel](const RoleSummary& one) { return one.level < firstLevel; }),
                  offered.end());
    offered.resize(kOffered);
    const auto beaten =
        std::count_if(offered.begin(), offered.end(), [](const RoleSummary& one) { return Beats(one.id); });
    EXPECT_GE(beaten, kOffered / 2);
}

INSTANTIATE_TEST_SUITE_P(Seed, CampaignWayTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
}  // namespace localserver
