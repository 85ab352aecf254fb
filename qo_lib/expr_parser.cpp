/*
 * Turns the text of a formula into a chain of terms by recursive descent. ReadChain alternates
 * between ReadTerm and ReadOperator until no operator follows. ReadTerm hands plain operands to
 * ReadOperand and calls with parentheses to ReadArguments, which runs ReadChain again for each
 * argument. They share the position m_at, which only moves forward. Functions are looked up while
 * parsing, so they must be registered before a formula that uses them is analysed.
 */
#include <charconv>
#include <climits>
#include <cstdlib>
#include <cstring>

#include "qo_lib/csv_place.h"
#include "qo_lib/expr_term.h"

namespace qo_lib {
namespace {

struct OperatorText {
    std::string_view text;
    ExprOperator code;
};

// The first match wins, so the operators of two characters come first. Otherwise ">=5" would be
// read as ">", and the operand before the "=" would be empty.
constexpr OperatorText kOperators[] = {
    {"!=", ExprOperator::kNotEqual}, {">=", ExprOperator::kGreaterEqual}, {"<=", ExprOperator::kLessEqual},
    {"+", ExprOperator::kAdd},       {"-", ExprOperator::kSubtract},      {"*", ExprOperator::kMultiply},
    {"/", ExprOperator::kDivide},    {"=", ExprOperator::kEqual},         {">", ExprOperator::kGreater},
    {"<", ExprOperator::kLess},
};

constexpr const char* kBlanks = " \t";
// The characters that end an operand. A comma only ends one between arguments: the formula "1,5" is the number 1.
constexpr const char* kDelimiters = "+-*/=!<>()";
constexpr const char* kArgumentDelimiters = "+-*/=!<>(),";
constexpr const char* kParenthesis = "qodc";  // the function that a bare parenthesis calls

// The limit for nested calls and parentheses: more than any formula needs, and safe for the stack.
constexpr int kMaxNesting = 100;

bool IsDigit(char character) {
    return character >= '0' && character <= '9';
}

bool IsLetter(char character) {
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z');
}

// A text of blanks only becomes empty: npos + 1 wraps around to 0.
std::string_view TrimEnd(std::string_view text) {
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

// Reads a formula in one pass. Quotes protect nothing: operators, commas and parentheses count inside them too. There
// must be no space between a name and the operator behind it ("Level+1", not "Level +1").
class Parser {
public:
    Parser(const char* text, const QoExprManager& functions) : m_at(text), m_functions(functions) {}

    bool ReadChain(std::vector<ExprTerm>& chain, int depth);

private:
    bool ReadTerm(ExprTerm& term, int depth);
    bool ReadArguments(ExprTerm& term, int depth);
    bool ReadOperand(std::string_view text, ExprTerm& term) const;
    ExprOperator ReadOperator();
    void SkipBlanks() { m_at += std::strspn(m_at, kBlanks); }
    // Depth 0 is the formula itself, and each parenthesis adds one. So "(1" fails at the missing
    // parenthesis, and "1)" at the surplus one.
    bool IsAtEnd(int depth) const { return depth == 0 ? *m_at == '\0' : *m_at == ',' || *m_at == ')'; }

    const char* m_at;
    const QoExprManager& m_functions;
};

bool Parser::ReadChain(std::vector<ExprTerm>& chain, int depth) {
    ExprOperator link = ExprOperator::kNone;
    do {
        // The reference stays valid, because ReadTerm adds only to the term's own arguments and
        // not to this chain.
        ExprTerm& term = chain.emplace_back();
        term.link = link;
        if (!ReadTerm(term, depth)) return false;
        link = ReadOperator();
    } while (link != ExprOperator::kNone);
    return IsAtEnd(depth);
}

bool Parser::ReadTerm(ExprTerm& term, int depth) {
    SkipBlanks();
    // One sign only: "2--3" subtracts -3, but "--3" fails because the second minus leaves an empty
    // operand.
    if (*m_at == '-') {
        term.negated = true;
        ++m_at;
        SkipBlanks();
    }

    const char* start = m_at;
    m_at += std::strcspn(m_at, depth == 0 ? kDelimiters : kArgumentDelimiters);
    const std::string_view text(start, static_cast<size_t>(m_at - start));
    if (*m_at != '(') return ReadOperand(IsAtEnd(depth) ? TrimEnd(text) : text, term);

    term.function = m_functions.FindFunc(text.empty() ? kParenthesis : TrimEnd(text));
    return term.function && ReadArguments(term, depth + 1);
}

bool Parser::ReadArguments(ExprTerm& term, int depth) {
    if (depth > kMaxNesting) return false;
    ++m_at;
    if (*m_at == ')') {
        ++m_at;
    } else {
        do {
            // Inside parentheses, a successful chain stops at a comma or ")", and the loop
            // condition steps over either.
            if (!ReadChain(term.arguments.emplace_back(), depth)) return false;
        } while (*m_at++ == ',');
    }
    SkipBlanks();
    return true;
}

bool Parser::ReadOperand(std::string_view text, ExprTerm& term) const {
    if (text.empty()) return false;

    // The order of the tests matters: 1.5 in quotes is a text, and a number with a point must not
    // reach the integer branch, which would stop at the point.
    if (text.find('"') != std::string_view::npos) {
        text = TrimEnd(text);
        if (text.front() != '"' || text.size() < 2) return false;
        term.constant.SetString(std::string(text.substr(1, text.size() - 2)).c_str());
    } else if (text.find('.') != std::string_view::npos) {
        // The copy ends where the operand ends. On the view's own characters, strtod would read on
        // past it and take "1.5e+3" as 1500.
        const std::string number(text);
        char* end = nullptr;
        term.constant.SetFloat(static_cast<float>(std::strtod(number.c_str(), &end)));
        CheckNumber(number.c_str(), end);
    } else if (IsDigit(text.front())) {
        const std::string digits(text);
        int number = INT_MAX;  // stays for a number beyond the range
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        CheckNumber(digits.c_str(), end, error == std::errc());
        term.constant.SetInteger(number);
    } else {
        // A name without parentheses is a call without arguments.
        term.function = IsLetter(text.front()) ? m_functions.FindFunc(text) : nullptr;
        return term.function != nullptr;
    }
    return true;
}

ExprOperator Parser::ReadOperator() {
    for (const OperatorText& candidate : kOperators) {
        if (std::strncmp(m_at, candidate.text.data(), candidate.text.size()) != 0) continue;
        m_at += candidate.text.size();
        return candidate.code;
    }
    return ExprOperator::kNone;
}

}  // namespace

bool ParseExpr(const char* text, const QoExprManager& functions, std::vector<ExprTerm>& chain) {
    return Parser(text, functions).ReadChain(chain, 0);
}

}  // namespace qo_lib
