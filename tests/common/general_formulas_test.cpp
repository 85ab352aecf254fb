/*
 * Evaluates formula texts and compares the answers, where an empty expectation stands for a
 * formula that fails. The cases cover the calendar and arithmetic, the global state of the
 * screens, and the call from a formula into a Lua function and back.
 */
#include "common/expr/interface_state.h"
#include "tests/common/formula_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using GeneralFormulasTest = FormulaTest;

TEST_F(GeneralFormulasTest, CalendarAndArithmetic) {
    Pass((24 * 60 + 7) * 60'000, 3'600'000);
    ExpectAnswers({}, {{"GetMonth", 3}, {"GetDay", 4}, {"GetHour", 12}, {"GetMinute", 7}, {"test(1,2)", 0}});
    ExpectAnswers({}, {{"Min(2,3.5)", 2}, {"Max(2,3.5)", 3.5f}, {"Min(1,2,3)", {}}, {"Max(1,2,3)", {}}});
    // Floor cuts towards zero, so -2.7 gives -2 and not -3. A wrong number of arguments fails the
    // formula, and a Ceil beyond the int range stops at two to the 31st.
    ExpectAnswers({}, {{"Floor(2.7)", 2}, {"Floor(-2.7)", -2}, {"Floor(1,2)", {}}});
    ExpectAnswers({}, {{"Ceil(2.1)", 3}, {"Ceil(-2.1)", -2}, {"Ceil(1,2)", {}}, {"Ceil(9000000000.0)", 0x1p31f}});
}

TEST_F(GeneralFormulasTest, TheScreensStateLastsUntilTheNextStart) {
    clock.Pass(9000);
    g_MarkPanelNum = 2, g_RolePanelNum = 3, g_familyCanJoin = 5;
    ExpectAnswers({}, {{"GetUntouchTime", 0}, {"GetMarkPanelNum", 2}, {"GetRolePanelNum", 3}});
    ExpectAnswers({}, {{"HaveExploreNew", false}, {"HaveCanJoinFamily", true}});
    clock.Pass(5000);
    g_bExploreHaveNew = true;
    ExpectAnswers({}, {{"GetUntouchTime", 4}, {"HaveExploreNew", true}});

    ResetInterfaceState();
    // One sum checks five answers: a single one left over from above would make it more than 0.
    ExpectAnswers({}, {{"GetUntouchTime+GetMarkPanelNum+GetRolePanelNum+HaveExploreNew+HaveCanJoinFamily", 0}});
}

TEST_F(GeneralFormulasTest, TheScriptGetsSixNumbersAndAnswersWithAText) {
    // The script gets the object id and six whole numbers: a seventh is dropped, 1.5 becomes 1 and
    // absent ones become 0. From 9 on it returns nothing, which is an empty text and no failure,
    // while 0 trips the assert.
    RunScript("function ExprFunc(id, a, ...) assert(a > 0) if a < 9 then return table.concat({id, a, ...}) end end");
    const auto ask = [&](const char* formula) {
        const qo_lib::ExprValue* value = Evaluate(formula, content);
        return std::string(value ? value->GetString() : "failed");
    };
    const std::string id = std::to_string(self->GetObjId());
    EXPECT_EQ(ask("ScriptFunc(1,2,3,4,5,6,7)"), id + "123456");
    EXPECT_EQ(ask("ScriptFunc(1.5)"), id + "100000");
    EXPECT_EQ(ask("ScriptFunc(9)"), "");

    LogCapture log;
    EXPECT_EQ(ask("ScriptFunc(0)"), "failed");
    EXPECT_NE(log.Text().find("Expr ScriptFunc script error: "), std::string::npos);
}

}  // namespace
