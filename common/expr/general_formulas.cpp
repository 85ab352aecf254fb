// Formulas about the server's calendar, arithmetic and the state of the screens, and calls of the game's script.

#include <cmath>

#include "common/expr/formula.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/creature.h"
#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

namespace {

// The member pointer picks the field, so one template serves month, day, hour and minute. The
// clock is the server's, read anew by each call.
template <int QoTime::*kField>
bool GetDate(const CFormulaCall& call) {
    return call.Answer(QoTime(GetServerTime()).*kField);
}

// The table guarantees only a minimum of two arguments, so the exact count is checked here and a
// third one fails the call. The result is a float even for whole numbers.
bool Min(const CFormulaCall& call) {
    return call.count == 2 && call.Answer(std::min(call.Float(0), call.Float(1)));
}

bool Max(const CFormulaCall& call) {
    return call.count == 2 && call.Answer(std::max(call.Float(0), call.Float(1)));
}

// Rounds toward zero, also for negative numbers. Tables rely on that.
bool Floor(const CFormulaCall& call) {
    // Reading the argument as an integer does the rounding, so -2.7 gives -2.
    return call.count == 1 && call.Answer(call.Int(0));
}

bool Ceil(const CFormulaCall& call) {
    // Rounds up, so 2.1 gives 3 and -2.7 gives -2.
    return call.count == 1 && call.Answer(Truncate(std::ceil(call.Float(0))));
}

// The template parameter is a reference to the variable, so each call reads its current value.
// Answer picks the result type from it: a bool for g_bExploreHaveNew, an integer for the page
// numbers.
template <auto& kState>
bool GetState(const CFormulaCall& call) {
    return call.Answer(kState);
}

bool GetIdleSeconds(const CFormulaCall& call) {
    return call.Answer(GetUntouchTime());
}

bool CanJoinFamily(const CFormulaCall& call) {
    // The comparison makes the result a bool instead of the stored number.
    return call.Answer(g_familyCanJoin != 0);
}

bool AskScript(const CGameCreature& self, const CFormulaCall& call) {
    if (!GameScript()) return false;
    const char* text = nullptr;
    // The script gets seven integers: the object id of self and six arguments. Those that the
    // formula leaves out arrive as 0, so the script can't tell them from a given 0.
    const char* error = GameScript()->Call("ExprFunc", "iiiiiii:s", self.GetObjId(), call.Int(0), call.Int(1),
                                           call.Int(2), call.Int(3), call.Int(4), call.Int(5), &text);
    // A text that is still null is what marks the failure, so an empty string is a valid answer.
    if (text) return call.Answer(text);  // empty when the script has run and returned no text
    qo_lib::qoLog().Error("Expr ScriptFunc script error: %s", error);
    return false;
}

// Accepts any arguments and leaves the result untouched.
bool DoNothing(const CFormulaCall&) {
    return true;
}

CFormula g_formulas[] = {
    {"GetMonth", "", GetDate<&QoTime::month>},
    {"GetDay", "", GetDate<&QoTime::day>},
    {"GetHour", "", GetDate<&QoTime::hour>},
    {"GetMinute", "", GetDate<&QoTime::minute>},
    {"Min", "a b", Min},
    {"Max", "a b", Max},
    {"Floor", "x", Floor},
    {"Ceil", "x", Ceil},
    {"GetUntouchTime", "", GetIdleSeconds},
    {"GetMarkPanelNum", "", GetState<g_MarkPanelNum>},
    {"GetRolePanelNum", "", GetState<g_RolePanelNum>},
    {"HaveExploreNew", "", GetState<g_bExploreHaveNew>},
    {"HaveCanJoinFamily", "", CanJoinFamily},
    {"ScriptFunc", "a [b c d e f]", OnSelf<AskScript>},
    {"test", "", DoNothing},
};

}  // namespace
