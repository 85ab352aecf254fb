#include <filesystem>

#include "common/data/columns.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "qo_lib/csv.h"
#include "tests/common/formula_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

// Parsing is the tables' business, and they log what fails.
TEST_F(AssetsTest, TheRulesStartWithoutAComplaint) {
    LogCapture log;
    {
        CRulesHost rules;
        EXPECT_TRUE(rules.Start());
    }
    EXPECT_EQ(log.Complaints(), "");
}

class FormulaSamplesTest : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        user = World()->CreateUser();
        user->OnEnterWorld();
        user->UpdateVipInfo();
        user->family.record = std::make_shared<FamilyInfo>();
        hero = HeroSystem_Shared()->CreateNpc(101);
        hero->ResumeInitState(true);
        hero->EnterMap(MapSystem_Shared()->CreateDefaultMap(), 100);
    }

    // With what the table's own code offers it.
    bool Runs(const std::string& table, uint32_t rowId, const std::string& column, qo_lib::QoExpr* formula) {
        const bool ofHeroes = table == "skill" || table == "effect" || table == "skillLevel" || table == "markAttr" ||
                              column == "npcValue";
        SExprContent content(ofHeroes ? static_cast<CGameCreature*>(hero) : user);
        if (table == "skill" || table == "skillLevel") content.skill = &skill;
        if (table == "effect") content.effect = &effect;
        const bool ofItems = table == "itemtalbe" || table == "equiptable";
        const std::unique_ptr<CItemInstance> item = ofItems ? ItemSystem_Shared()->CreateItem(rowId) : nullptr;
        content.item = item.get();
        if (GameExpr()->ExecuteExpr(formula, content)) return true;
        content.target = hero;
        return ofItems && GameExpr()->ExecuteExpr(formula, content);
    }

    CGameUser* user = nullptr;
    CGameNpc* hero = nullptr;
    CSkillInstance skill;
    CEffectInstance effect;
};

// Whatever reads as a formula counts as one, so that no new table or column is missed.
TEST_F(FormulaSamplesTest, EveryFormulaOfTheTablesEvaluates) {
    LogCapture log;
    std::set<std::filesystem::path> files(std::filesystem::directory_iterator(TOLVARNE_ASSETS), {});
    std::string failed;
    int calls = 0;
    for (const std::filesystem::path& file : files) {
        qo_lib::QoCsv table;
        if (file.extension() != ".csv" || !table.LoadFile(file.filename().c_str())) continue;
        const int titles = table.FindLineByStr("ID");
        if (titles < 0 || !table.SetTitleLine(titles)) continue;

        for (int line = titles + 1; line < table.Size(); ++line) {
            const qo_lib::QoCsvLine& row = table[line];
            for (int field = 0; field < std::min(row.Size(), table[titles].Size()); ++field) {
                for (const std::string& text : SplitList<std::string>(row[field].Str())) {
                    if (text.find_first_not_of("-.0123456789") == std::string::npos) continue;
                    qo_lib::QoExpr* formula = GameExpr()->Analyse(text.c_str());
                    if (!formula) continue;
                    ++calls;
                    if (Runs(file.stem(), row["ID"].Dword(), table[titles][field].Str(), formula)) continue;
                    failed += file.filename().string() + ", row " + row["ID"].Str() + ": " + text + "\n";
                }
            }
        }
    }
    user->GetFullBp();  // the only formula in the settings
    EXPECT_EQ(log.Complaints(), "");
    EXPECT_EQ(failed, "");
    EXPECT_GT(calls, 0);
}

}  // namespace
