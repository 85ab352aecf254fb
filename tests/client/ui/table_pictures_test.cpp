// The pictures that the game's tables name.

#include <cstring>
#include <map>

#include "client/data/file_names.h"
#include "client/systems/battle_client.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/story/talk_layers.h"
#include "common/data/head_table.h"
#include "common/data/npc_table.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "engine/figures/skeleton.h"
#include "tests/client/online_test.h"
#include "tests/qo_lib/log_capture.h"

using SamplePicturesTest = OnlineTest;

namespace {

// Counts the "hit" events of its own animations, so that the number can be compared with the
// number of poses played.
class Striker : public engine::Skeleton {
public:
    using Skeleton::Skeleton;

    // The comparison adds 1 for a "hit" and 0 for an event of another name.
    void onAnimationStateEvent(int, EventType, const Event& event, int) override { hits += event.name == "hit"; }

    int hits = 0;
};

}  // namespace

TEST_F(SamplePicturesTest, EveryHeadAndIconIsLoadedInTheGame) {
    ASSERT_TRUE(EnterGame());
    for (const CItemBaseClass* item : ItemSystem_Shared()->AllItems())
        EXPECT_TRUE(engine::FindFrame(item->icon)) << item->icon;
    for (const SShowHead* head : *ResAllShowHead()) EXPECT_TRUE(engine::FindFrame(head->path)) << head->path;
    // The counter is an int because a uint16_t would wrap from 65535 to 0 and the loop would not
    // end.
    for (int id = 0; id <= UINT16_MAX; ++id) {  // no list holds the monsters too
        const SNpc* npc = ResFindNpc(id);
        // An id without a row passes. The message is evaluated only on failure, so npc->head is
        // not read through a null pointer.
        EXPECT_TRUE(!npc || engine::FindFrame(npc->head)) << npc->head;
    }
}

// A fight waits for the moment of the blow in each pose that launches a skill.
TEST_F(SamplePicturesTest, EveryNpcHasAFigureOfItsOwnAndAllItsPoses) {
    ASSERT_TRUE(EnterGame());
    std::map<std::string, std::string> names;  // by figure; the world bosses are rows of their own
    std::vector<engine::Ref<Striker>> figures;
    for (int id = 0; id <= UINT16_MAX; ++id) {
        const SNpc* npc = ResFindNpc(id);
        if (!npc) continue;
        // emplace keeps the first name stored for a figure. A later row with the same figure must
        // bear the same name, and its skeleton is not loaded again.
        const auto [owner, isNew] = names.emplace(npc->avatar, npc->name);
        EXPECT_EQ(owner->second, npc->name) << npc->avatar;
        if (!isNew) continue;
        std::string skeleton, atlas;
        GetNpcFileNames(npc->avatar, skeleton, atlas);
        figures.push_back(engine::create<Striker>(skeleton, atlas));
        // This has to be an ASSERT, as the lines below use the figure without a check.
        ASSERT_TRUE(figures.back()) << npc->avatar;
        engine::RunningScene()->Add(figures.back());
        for (const char* pose : {"idle", "move", "hit", "dead", "win"}) {
            EXPECT_TRUE(figures.back()->Duration(pose)) << npc->avatar << " " << pose;
        }
    }
    // A running total, because hits is not reset between poses: after the third pose each figure
    // must have counted exactly 3. A figure that misses one hit stays behind in the later poses
    // too.
    int launches = 0;
    for (const char* pose : {"attack", "magic1", "magic2", "skill", "skill_a", "skill_b"}) {
        for (const auto& figure : figures) EXPECT_TRUE(figure->Play(pose)) << pose;
        // The blow must fall before this returns, or it is missing from the count checked below.
        Pass(2000);
        ++launches;
        for (const auto& figure : figures) EXPECT_EQ(figure->hits, launches) << pose;
    }
    for (const auto& figure : figures) figure->Remove();
}

// A finger finds a hero in the box of the hero's row, which is as high as the drawn figure.
TEST_F(SamplePicturesTest, AHeroIsHitFromHisFeetToHisHat) {
    // Scene heights count from the bottom and picture rows from the top. With a picture 640 high
    // and the first drawn row at 440, the figure is 640 - 50 - 440 = 150 high, and a clickY from
    // 138 to 162 passes.
    constexpr int kFeet = 50;
    constexpr int kFirstMonster = 200;
    ASSERT_TRUE(EnterGame());
    // Nothing else is added to this scene, so a pixel that is not black is taken for part of the
    // figure.
    const engine::Ref<engine::Scene> empty = engine::create<engine::Scene>();
    engine::ShowScene(empty);
    for (int id = 0; id < kFirstMonster; ++id) {
        const SNpc* npc = ResFindNpc(id);
        if (!npc) continue;
        std::string skeleton, atlas;
        GetNpcFileNames(npc->avatar, skeleton, atlas);
        const int middle = static_cast<int>(empty->Width()) / 2;
        const auto figure = engine::create<engine::Skeleton>(skeleton, atlas);
        empty->Add(figure, engine::At(static_cast<float>(middle), kFeet));
        // The figure must be drawn before the picture is taken, and removed afterwards so that the
        // next hero stands alone.
        Frame();
        const engine::Image picture = host.Picture();
        figure->Remove();

        // Just the columns within the width of the click box count, so what is drawn beside the
        // box does not raise the measured height. A clickX of 81 gives a reach of 40, hence 80
        // columns.
        const int reach = static_cast<int>(npc->clickX) / 2;
        const auto isDrawn = [&](int y) {
            for (int x = middle - reach; x < middle + reach; ++x) {
                const engine::Color color = picture.At(x, y);
                if (color.r + color.g + color.b > 0) return true;
            }
            return false;
        };
        // If nothing is drawn, top ends at picture.height and the measured height is -50, which
        // fails for any clickY of zero or more.
        int top = 0;
        while (top < picture.height && !isDrawn(top)) ++top;
        EXPECT_NEAR(npc->clickY, picture.height - kFeet - top, 12) << npc->avatar;
    }
}

TEST_F(SamplePicturesTest, EveryStageStandsOnItsMapAndHasItsDialogues) {
    constexpr int kFirstStage = 1;  // the tag of the first slot's house
    ASSERT_TRUE(EnterGame());
    const engine::SheetHold houses("res/plist/new_selectbattle.plist");
    // Set up before the layouts and dialogues are loaded, so that complaints logged on the way
    // also fail the test at its end.
    LogCapture log;
    for (const EDIFF difficulty : {kDiffGeneral, kDiffElite}) {
        // Chapters are counted from 0 until the first null, so a gap in the numbers would end the
        // check early.
        for (int number = 0; const SSection* chapter = BattleSystem()->GetBattleInfo(difficulty, number); ++number) {
            // Declared before the layout and therefore released after it, at the end of each
            // chapter.
            const engine::SheetHold sheet("res/plist/" + chapter->plistName);
            const engine::Ref<engine::Widget> land = LoadGameLayout("res/map/" + chapter->mapName);
            ASSERT_TRUE(land) << chapter->mapName;
            for (const SNodeInfo* stage : chapter->Stages()) {
                // A stage finds its place by its sort within the chapter: sort 0 needs a child
                // with tag 1, sort 4 one with tag 5.
                EXPECT_TRUE(land->Child(kFirstStage + stage->sort)) << chapter->mapName << " lacks stage " << stage->id;
                for (const uint16_t talk : stage->talks) {
                    // A zero marks a stage's unused dialogue slot.
                    if (talk == 0) continue;
                    const auto layer = engine::create<CGameNodeTalkLayer>();
                    EXPECT_TRUE(layer->OverLoadData(talk, 0)) << stage->id << " has no dialogue " << talk;
                    const char* words = "";
                    const char* portraits[] = {"", ""};
                    // One number goes in and three texts come out. The targets start as empty
                    // texts, so they can be read even if the script sets none of them.
                    CallScript("%s", "GetNodeTalk", "i:sss", int{talk}, &words, &portraits[0], &portraits[1]);
                    for (const std::string portrait : portraits) {
                        EXPECT_TRUE(portrait.empty() || engine::FindFrame(portrait)) << talk << " shows " << portrait;
                    }
                    // Text keys such as UI_TASK_HAND_IN contain underscores, so an underscore here
                    // points to a key that was not turned into words.
                    EXPECT_FALSE(std::strchr(words, '_')) << words << " is no text";
                }
            }
        }
    }
    EXPECT_EQ(log.Complaints(), "");
}
