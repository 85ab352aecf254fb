/*
 * Keeps one shared evaluator that parses formula text, runs formulas against a context and
 * collects what they leave behind. GameExpr creates it on first use and registers the functions
 * listed by then. Each run places an Evaluation object on the stack, which publishes a copy of the
 * context for the functions and brings back the outer one at its end. The typed getters go through
 * Query to ExecuteExpr and turn a failure into a default value. Damage records and the description
 * text are shared by nested runs.
 */
#include "common/expr/game_expression.h"

#include <memory>

#include "common/battle/release/release_action.h"
#include "common/data/columns.h"
#include "common/expr/interface_state.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/log.h"

using qo_lib::QoExpr;
using qo_lib::qoLog;

QO_DEFINE_CLASS(CGameExpression, CGameObject, 0)

namespace {

std::unique_ptr<CGameExpression> g_evaluator;

// Writes into the caller's own object, whose two slots are mutable, and returns it to be copied. A
// skill or effect that the caller has already set is kept.
const SExprContent& FillFromRelease(const SExprContent& content) {
    const EReleaseType kind = content.release ? content.release->GetKind() : kReleaseNone;
    const bool ofSkill = kind == kReleaseSkill || kind == kReleaseMissile;
    if (ofSkill && !content.skill) content.skill = content.release->GetSkill();
    if (kind == kReleaseEffect && !content.effect) content.effect = content.release->GetEffect();
    return content;
}

}  // namespace

// While this object exists, its copy of the context is the innermost one.
class CGameExpression::Evaluation {
public:
    // The outer context and direction are saved by the initializers, before the body replaces
    // them.
    Evaluation(CGameExpression& evaluator, const SExprContent& content, bool reverse)
        : m_evaluator(evaluator),
          m_outerContent(evaluator.m_content),
          m_outerReverse(evaluator.m_reverse),
          m_content(FillFromRelease(content)) {
        evaluator.m_content = &m_content;
        evaluator.m_reverse = reverse;
    }
    // The evaluator points into this object, and a copy would restore the outer context a second
    // time.
    Evaluation(const Evaluation&) = delete;
    Evaluation& operator=(const Evaluation&) = delete;
    // Runs on every way out of the scope, so nested evaluations unwind in the right order.
    ~Evaluation() {
        m_evaluator.m_content = m_outerContent;
        m_evaluator.m_reverse = m_outerReverse;
    }

private:
    CGameExpression& m_evaluator;
    SExprContent* const m_outerContent;
    const bool m_outerReverse;
    // Functions get this copy through GetContent and can change its slots without touching the
    // caller's context.
    SExprContent m_content;
};

// A local static is built by the first call, so the list exists for whichever static table is
// constructed first.
std::vector<qo_lib::QoExprFunc*>& g_listStaticExprFunc() {
    static std::vector<qo_lib::QoExprFunc*> functions;
    return functions;
}

CGameExpression* GameExpr() {
    if (!g_evaluator) {
        // The pointer is set before Init runs, so a GameExpr call during Init would get this
        // object and not create a second one.
        g_evaluator = std::make_unique<CGameExpression>();
        g_evaluator->Init();
    }
    return g_evaluator.get();
}

void DeleteGameExpr() {
    g_evaluator.reset();
}

bool CGameExpression::Init() {
    for (qo_lib::QoExprFunc* function : g_listStaticExprFunc()) AddFunc(function);
    // Reserving the full size at once means that adding a record never moves the earlier ones,
    // whose addresses may be in use.
    m_damages.reserve(kMaxDamages);
    ResetInterfaceState();
    return true;
}

// Empty text is a normal empty cell and gives null without a log line.
QoExpr* CGameExpression::AnalyseExpr(const char* text) {
    if (!text || !*text) return nullptr;
    QoExpr* expr = Analyse(text);
    if (!expr) qo_lib::LogCellMistake(text, "AnalyseExpr Error !!! %s", GetError());
    return expr;
}

// Wrong pieces are left out, so the list can be shorter than the text: if the second of three
// fails, the third lands at index 1.
void CGameExpression::AnalyseExprList(const char* text, ExprList& out) {
    if (!text) return;
    for (const std::string& piece : SplitList<std::string>(text)) {
        if (QoExpr* expr = AnalyseExpr(piece.c_str())) out.push_back(expr);
    }
}

const qo_lib::ExprValue* CGameExpression::ExecuteExpr(QoExpr* expr, const SExprContent& content, bool reverse,
                                                      EExprType type) {
    m_type = type;
    if (!expr) return nullptr;
    // It must be a named variable. An unnamed temporary would end at once, and the formula would
    // run in the outer context.
    const Evaluation evaluation(*this, content, reverse);
    return Execute(expr);
}

void CGameExpression::ExecuteExprList(const ExprList& list, const SExprContent& content, bool reverse, EExprType type) {
    m_type = type;
    // One copy of the context serves the whole list, so later formulas see what earlier ones have
    // changed in it.
    const Evaluation evaluation(*this, content, reverse);
    for (QoExpr* expr : list) {
        // A failed formula is logged and the rest still run.
        if (!Execute(expr)) qoLog().Error("Execute Expr Error !!!!%s", GetError());
    }
}

const qo_lib::ExprValue* CGameExpression::Query(QoExpr* expr, const SExprContent& content, bool reverse,
                                                EExprType type) {
    // A missing formula gives null without a log line, and GetExprBool tells it from a failure by
    // looking at expr.
    if (!expr) return nullptr;
    const ExprValue* value = ExecuteExpr(expr, content, reverse, type);
    if (!value) qoLog().Error("[CGameExpression::GetExprInteger] execute expr[%s] error!", expr->GetText());
    return value;
}

int32_t CGameExpression::GetExprInteger(QoExpr* expr, const SExprContent& content, bool reverse, EExprType type) {
    const ExprValue* value = Query(expr, content, reverse, type);
    return value ? value->GetInteger() : 0;
}

float CGameExpression::GetExprFloat(QoExpr* expr, const SExprContent& content, bool reverse, EExprType type) {
    const ExprValue* value = Query(expr, content, reverse, type);
    return value ? value->GetFloat() : 0;
}

bool CGameExpression::GetExprBool(QoExpr* expr, const SExprContent& content, bool reverse, EExprType type) {
    const ExprValue* value = Query(expr, content, reverse, type);
    return value ? value->GetBool() : !expr;
}

// Stops at the first formula that is false or fails. An empty list is true, and firstFalse is
// written only when the result is false.
bool CGameExpression::GetExprListBool(const ExprList& list, const SExprContent& content, int* firstFalse) {
    for (size_t i = 0; i < list.size(); ++i) {
        if (GetExprBool(list[i], content)) continue;
        if (firstFalse) *firstFalse = static_cast<int>(i);
        return false;
    }
    return true;
}

bool CGameExpression::GetStringEx(QoExpr* expr, char* buffer, int size, const SExprContent& content) {
    if (!expr) return false;
    // Text takes over the direction of the evaluation around it, as this call has no parameter for
    // it.
    const Evaluation evaluation(*this, content, m_reverse);
    return GetString(expr, buffer, size);
}

SDamageData* CGameExpression::AddDamage() {
    if (m_damages.size() >= kMaxDamages) return nullptr;
    m_damages.reserve(kMaxDamages);  // once more, in case somebody has moved the records away
    return &m_damages.emplace_back();
}

// Both calls return the same string, so what is written through this reference is what EndGetDesc
// returns. The next call clears it.
std::string& CGameExpression::BeginGetDesc() {
    m_description.clear();
    m_describing = true;
    return m_description;
}

const std::string& CGameExpression::EndGetDesc() {
    m_describing = false;
    return m_description;
}
