/*
 * Evaluates parsed formulas by walking their chains of terms from left to right, without operator
 * precedence: 1+2*3 gives 9. Execute and GetString go through Evaluate, RunChain and RunTerm to
 * Call, which evaluates a call's arguments through RunChain again before it runs the function. A
 * function may evaluate and destroy formulas while it runs, so m_depth counts the calls of all
 * unfinished evaluations together. It selects each call's argument slots, limits the recursion and
 * decides when destroyed expressions may be freed.
 */
#include "qo_lib/expr.h"

#include <algorithm>
#include <cstring>

#include "qo_lib/expr_term.h"

namespace qo_lib {
namespace {

constexpr size_t kMaxArguments = 10;
// The number of nested calls, over all formulas that evaluate each other. A formula that calls itself forever fails
// before it has used up a phone's stack.
constexpr int kMaxDepth = 200;

}  // namespace

// The function that a bare parenthesis calls: "(a)" means "qodc(a)".
class CExpr_DefineKuohao : public QoExprFunc {
public:
    CExpr_DefineKuohao() : QoExprFunc("qodc", 1) {}

    bool OnCall(const QoExpr&, int count, const ExprValue* arguments, ExprValue& result) override {
        if (count > 0) result = arguments[0];
        return true;
    }
};

bool QoExprFunc::OnGetStr(char*, int, const QoExpr&, int, const ExprValue*) {
    return true;
}

// The text that GetString builds.
struct QoExprManager::TextBuffer {
    char* bytes;
    int size;
};

// One row of ten values for each depth, allocated once, so a call needs no allocation for its
// slots and the pointers given to functions stay valid.
QoExprManager::QoExprManager() : m_arguments(new ExprValue[kMaxArguments * kMaxDepth]) {
    static CExpr_DefineKuohao parenthesis;
    AddFunc(&parenthesis);
}

QoExprManager::~QoExprManager() = default;

bool QoExprManager::AddFunc(QoExprFunc* function) {
    m_error.clear();
    if (!function) return false;
    if (m_functions.emplace(function->GetName(), function).second) return true;
    m_error = "ExprFunc" + function->GetName() + "has Existed";
    return false;
}

QoExprFunc* QoExprManager::FindFunc(std::string_view name) const {
    const auto found = m_functions.find(name);
    return found == m_functions.end() ? nullptr : found->second;
}

QoExpr* QoExprManager::Analyse(const char* text) {
    m_error.clear();
    if (!text || !*text) return nullptr;

    auto expr = std::make_unique<QoExpr>();
    expr->m_text = text;
    if (!ParseExpr(text, *this, expr->m_chain)) {
        m_error = "The Expr String Is Error::::" + expr->m_text;
        return nullptr;
    }
    QoExpr* const parsed = expr.get();
    m_exprs.emplace(parsed, std::move(expr));
    return parsed;
}

void QoExprManager::DestroyExpr(QoExpr* expr) {
    if (!expr) return;
    const auto found = m_exprs.find(expr);
    if (found == m_exprs.end()) {
        m_error = "The Top Expr Not In Map!!!";
        return;
    }
    // A running call may still be walking this expression's chain, so it is kept until an
    // evaluation starts at depth 0.
    if (m_depth > 0) m_destroyed.push_back(std::move(found->second));
    m_exprs.erase(found);
}

const ExprValue* QoExprManager::Execute(QoExpr* expr) {
    return expr && Evaluate(*expr, nullptr) ? &expr->m_result : nullptr;
}

bool QoExprManager::GetString(QoExpr* expr, char* buffer, int size) {
    if (!buffer || size <= 0) return false;
    std::memset(buffer, 0, static_cast<size_t>(size));
    const TextBuffer output{buffer, size};
    const bool done = expr && Evaluate(*expr, &output);
    buffer[size - 1] = '\0';
    return done;
}

// The expression gets its result only at the end, because a function may evaluate the same expression on the way.
bool QoExprManager::Evaluate(QoExpr& expr, const TextBuffer* output) {
    if (m_depth == 0) m_destroyed.clear();
    ExprValue result;
    if (!RunChain(expr, expr.m_chain, output, result)) {
        m_error = "The Expr Execute Error:::::" + expr.m_text;
        return false;
    }
    expr.m_result = std::move(result);
    return true;
}

// Only the first term writes to the output. GetString on "f(1)+2" runs f through OnGetStr, which
// leaves the value at the int 0, and then adds 2 to that.
bool QoExprManager::RunChain(const QoExpr& expr, const std::vector<ExprTerm>& chain, const TextBuffer* output,
                             ExprValue& value) {
    if (!RunTerm(expr, chain.front(), output, value)) return false;
    for (auto term = chain.begin() + 1; term != chain.end(); ++term) {
        if (!JoinTerm(expr, *term, value)) return false;
    }
    return true;
}

bool QoExprManager::JoinTerm(const QoExpr& expr, const ExprTerm& term, ExprValue& value) {
    // A constant is read in place, because copying values takes a good part of an evaluation's time.
    if (!term.function && !term.negated) return CombineExprValues(term.link, value, term.constant);
    ExprValue right;
    return RunTerm(expr, term, nullptr, right) && CombineExprValues(term.link, value, right);
}

bool QoExprManager::RunTerm(const QoExpr& expr, const ExprTerm& term, const TextBuffer* output, ExprValue& value) {
    if (!term.function) {
        value = term.constant;
    } else if (!Call(expr, term, output, value)) {
        return false;
    }
    return !term.negated || NegateExprValue(value);
}

bool QoExprManager::Call(const QoExpr& expr, const ExprTerm& term, const TextBuffer* output, ExprValue& value) {
    if (m_depth >= kMaxDepth) return false;
    // Calls inside the arguments run one level deeper and get the next row, so they can't
    // overwrite this one: depth 0 uses slots 0 to 9, depth 1 uses 10 to 19.
    ExprValue* arguments = &m_arguments[static_cast<size_t>(m_depth++) * kMaxArguments];
    const int count = static_cast<int>(std::min(term.arguments.size(), kMaxArguments));
    bool done = true;
    for (int i = 0; done && i < count; ++i) {
        // The row still holds values of an earlier call, but a result has to start as the int 0.
        arguments[i] = ExprValue();
        done = RunChain(expr, term.arguments[i], nullptr, arguments[i]);
    }
    if (done) {
        done = output ? term.function->OnGetStr(output->bytes, output->size, expr, count, arguments)
                      : term.function->OnCall(expr, count, arguments, value);
    }
    // Reached after failures too. Otherwise the limit would shrink with each failure, and
    // m_destroyed would never be cleared again.
    --m_depth;
    return done;
}

}  // namespace qo_lib
