#pragma once

#include <string>
#include <vector>

#include "common/expr/damage_data.h"
#include "common/world/game_object.h"
#include "qo_lib/expr.h"
#include "qo_lib/vertex.h"

class CEffectInstance;
class CGameCreature;
class CItemInstance;
class CReleaseAction;
class CSkillInstance;
struct SReward;

enum EExprType { kExprPlain = 0 };

// The creatures and values that a formula works with. It owns nothing.
struct SExprContent {
    SExprContent() = default;
    explicit SExprContent(CGameCreature* creature) : target(creature), self(creature) {}

    CGameCreature* target = nullptr;
    CGameCreature* self = nullptr;  // who acts; for formulas about the account, the player
    CReleaseAction* release = nullptr;
    CItemInstance* item = nullptr;
    mutable CSkillInstance* skill = nullptr;  // an evaluation fills these two from the release
    mutable CEffectInstance* effect = nullptr;
    qo_lib::QoVertex3 position;
    int32_t multiplier = 0;  // factor for rewarded items; values below 1 count as 1
    // Receives everything that the formulas would give to the player, who then gets nothing from them.
    std::vector<SReward>* rewards = nullptr;
};

// The functions that formulas can call. Each is a static object that adds itself while the program loads.
std::vector<qo_lib::QoExprFunc*>& g_listStaticExprFunc();

// Parses the formulas of tables and settings, owns them, and evaluates them for a context.
//
// In reverse, a function with a lasting effect undoes what it does otherwise. A function may evaluate other formulas.
// An evaluation allocates nothing.
class CGameExpression : public CGameObject, public qo_lib::QoExprManager {
    QO_CLASS(CGameExpression)

public:
    using ExprList = std::vector<qo_lib::QoExpr*>;

    static constexpr size_t kMaxDamages = 5000;

    bool Init();

    qo_lib::QoExpr* AnalyseExpr(const char* text);          // null for no text, and with a log line for a wrong one
    void AnalyseExprList(const char* text, ExprList& out);  // appends the formulas that ";" separates

    // The result is valid until this formula is evaluated again. Null when it has failed.
    const ExprValue* ExecuteExpr(qo_lib::QoExpr* expr, const SExprContent& content, bool reverse = false,
                                 EExprType type = kExprPlain);
    void ExecuteExprList(const ExprList& list, const SExprContent& content, bool reverse = false,
                         EExprType type = kExprPlain);

    // A failure is logged and gives 0 or false. A missing formula gives 0, but true.
    int32_t GetExprInteger(qo_lib::QoExpr* expr, const SExprContent& content, bool reverse = false,
                           EExprType type = kExprPlain);
    float GetExprFloat(qo_lib::QoExpr* expr, const SExprContent& content, bool reverse = false,
                       EExprType type = kExprPlain);
    bool GetExprBool(qo_lib::QoExpr* expr, const SExprContent& content, bool reverse = false,
                     EExprType type = kExprPlain);
    bool GetExprListBool(const ExprList& list, const SExprContent& content, int* firstFalse = nullptr);
    bool GetStringEx(qo_lib::QoExpr* expr, char* buffer, int size, const SExprContent& content);

    // For the functions: the context of the innermost evaluation, or null when none is running.
    SExprContent* GetContent() const { return m_content; }
    bool IsReverse() const { return m_reverse; }
    EExprType GetExprType() const { return m_type; }

    // A new record, which keeps its address until the list is cleared. Null when the list is full.
    SDamageData* AddDamage();
    // Clear it before running the statements of a hit, and copy the records afterwards.
    std::vector<SDamageData>& DamageList() { return m_damages; }

    std::string& BeginGetDesc();
    const std::string& EndGetDesc();
    bool IsGettingDesc() const { return m_describing; }

private:
    class Evaluation;

    const ExprValue* Query(qo_lib::QoExpr* expr, const SExprContent& content, bool reverse, EExprType type);

    EExprType m_type = kExprPlain;
    bool m_reverse = false;
    bool m_describing = false;
    std::string m_description;
    std::vector<SDamageData> m_damages;
    SExprContent* m_content = nullptr;
};

CGameExpression* GameExpr();  // created by the first call
void DeleteGameExpr();        // frees all formulas: release the tables first
