/*
 * Loads the client's tables from real assets and from files that the tests write over them, then
 * checks the values, the complaints about mistakes and the state after a failed load. The tables
 * are global, so the fixture's destructor unloads them for the next test.
 */
#include "client/data/client_tables.h"

#include "client/data/area_table.h"
#include "client/data/file_names.h"
#include "client/data/function_tables.h"
#include "client/data/guide_table.h"
#include "client/data/texiao_table.h"
#include "client/ui/hud/pull_table.h"
#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "engine/figures/armature.h"
#include "qo_lib/folder_files.h"
#include "qo_lib/log.h"
#include "tests/common/damaged_table.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using engine::Vec2;

namespace {

class ClientTables : public EngineTest {
protected:
    // The temporary folder is listed before the assets, so a file written by a test hides the
    // asset of that name. The manager is only pointed to, so the destructor resets it before the
    // member dies.
    ClientTables() { qo_lib::QoFile::StaticSetDefaultMgr(&m_files); }
    ~ClientTables() override {
        qo_lib::QoFile::StaticSetDefaultMgr(nullptr);
        UnloadClientTables();
        DeleteGameExpr();
    }

private:
    qo_lib::QoFolderFiles m_files{{folder.Path("files"), TOLVARNE_ASSETS}};
};

TEST_F(ClientTables, GuideStepsArePinnedToTheScreen) {
    // Where the offset 100;50 lands on a 960x640 screen for anchors 0 to 9. It counts inwards from
    // the anchored edges, so anchor 3 gives 960 - 100 and 640 - 50, and from the middle otherwise:
    // 480 + 100. The unknown anchor 9 acts like 1.
    const Vec2 byAnchor[] = {{580, 370}, {100, 50}, {100, 590}, {860, 590}, {860, 50},
                             {580, 590}, {580, 50}, {100, 370}, {860, 370}, {100, 50}};
    // JumpPos and jumpPos are different columns: the first gives skipPos, the second cityScroll.
    // Row 99 has positions without exactly two parts, which count as 0;0 and so land on anchor 3's
    // corner, 960;640. Row 98 has its own JumpAnchor, 1, so 90;40 stays as it is; where that
    // column is empty, the circle's anchor serves both.
    std::string rows =
        "ID,CircleAnchor,CirclePos,JumpPos,BackPos,jumpPos,JumpAnchor\n99,3,1;2;3,1\n98,3,1;2,90;40,,,1\n";
    for (size_t anchor = 0; anchor < std::size(byAnchor); ++anchor) {
        rows += std::to_string(anchor + 1) + "," + std::to_string(anchor) + ",100;50,100;50,100;50,7,\n";
    }
    WriteFile("newguide.csv", rows);
    ASSERT_TRUE(LoadClientTables());

    for (uint32_t anchor = 0; anchor < std::size(byAnchor); ++anchor) {
        const SGuideData& step = *ResFindGuide(anchor + 1);
        EXPECT_EQ(step.circlePos, byAnchor[anchor]) << anchor;
        EXPECT_EQ(step.skipPos, byAnchor[anchor]) << anchor;
        EXPECT_EQ(step.bubblePos, (Vec2{100, 50}));
        EXPECT_EQ(step.cityScroll, 7);
    }
    EXPECT_EQ(ResFindGuide(99)->circlePos, (Vec2{960, 640}));
    EXPECT_EQ(ResFindGuide(99)->skipPos, (Vec2{960, 640}));
    EXPECT_EQ(ResFindGuide(98)->skipPos, (Vec2{90, 40}));
}

// Its tap only closes it, so it must not also open what lies below.
TEST_F(ClientTables, GuideStepsThatCanBeTappedAnywhereKeepTheTap) {
    ASSERT_TRUE(LoadClientTables());
    // Without this an empty table would pass, as the loop would check nothing.
    ASSERT_FALSE(ResGetAllGuideData().empty());
    for (const SGuideData* step : ResGetAllGuideData()) {
        EXPECT_TRUE(step->touchSize.x > 0 || step->catchesTouches) << step->id;
    }
}

// Global, so that the listener can reach it without capturing anything.
std::vector<std::string> g_complaints;

TEST_F(ClientTables, AMistakeIsToldInOneLineWithItsPlace) {
    ASSERT_TRUE(LanStringTableAdd("message_table.csv", "table"));
    qo_lib::qoLog().SetListener([](const char* message) { g_complaints.emplace_back(message); });
    for (const std::string file : {"talent.csv", "texiao.csv", "newguide.csv", "openfunc.csv", "funcinto.csv",
                                   "activityBtn.csv", "pulldown.csv"}) {
        for (const SDamagedTable& damaged : CTableDamager(TOLVARNE_ASSETS "/" + file).All()) {
            g_complaints.clear();
            WriteFile(file, damaged.content);
            (void)LoadClientTables();
            CUIPullTable().Load("activityBtn.csv");
            CUIPullTable().Load("pulldown.csv");
            ExpectTold(g_complaints, damaged);
        }
        // Puts the good table back over the damaged one, so that the next round's complaints come
        // from its own file alone.
        std::filesystem::copy_file(TOLVARNE_ASSETS "/" + file, folder.Path("files/" + file),
                                   std::filesystem::copy_options::overwrite_existing);
    }
    qo_lib::qoLog().SetListener(nullptr);
    LanStringTableExit();
}

TEST_F(ClientTables, AnEffectsFileCanBeDropped) {
    // Nothing can be dropped before the tables are loaded, as the effect's name is looked up
    // there.
    EXPECT_FALSE(ReMoveTeXiao(1));
    ASSERT_TRUE(LoadClientTables());
    const STeXiao& effect = *ResFindTeXiao(1);
    ASSERT_TRUE(engine::LoadArmatureFile(GetTeXiaoName(effect.name)));
    EXPECT_TRUE(engine::create<engine::Armature>(effect.name)->Play(effect.action));
    EXPECT_TRUE(ReMoveTeXiao(1));
    // The file is gone, so no armature can be made from it, but the table's row stays: effect
    // still refers to it.
    EXPECT_FALSE(engine::create<engine::Armature>(effect.name));
}

TEST_F(ClientTables, TheLogNamesATableThatFails) {
    WriteFile("openfunc.csv", "no header\n");
    LogCapture log;
    EXPECT_FALSE(LoadClientTables());
    EXPECT_NE(log.Text().find("open openfunc.csv error"), std::string::npos);
    EXPECT_TRUE(ResAllFuncIntro().empty());
    // Unloading must also clear up after a load that failed.
    UnloadClientTables();
    EXPECT_TRUE(ResGetAllGuideData().empty());
}

TEST_F(ClientTables, AnAreaEndsNoEarlierThanItBegins) {
    // Equal bounds are allowed: the area then covers a single value.
    EXPECT_TRUE(CResTableArea().LoadById("+ID,startArea,endArea\n1,10,10\n"));
    EXPECT_FALSE(CResTableArea().LoadById("+ID,startArea,endArea\n1,10,9\n"));
}

}  // namespace
