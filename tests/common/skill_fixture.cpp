/*
 * Builds a battlefield from short text rows, so that a test can state its skills and effects in
 * place. MakeTable turns the rows into CSV, WriteTables stores them and registers the probes, and
 * Begin then starts the battlefield that reads them. When a formula calls a probe, OnCall gathers
 * the current target, argument and direction into a Call and hands it to the probe's function.
 * That function changes the creature, answers with a number or writes to SkillTest::notes.
 */
#include "tests/common/skill_fixture.h"

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "common/expr/game_expression.h"

namespace {

struct Call {
    CGameNpc* target;
    const SExprContent& content;
    int argument;
    int sign;  // -1 in reverse
};

// A function for the rows' formulas that either acts or answers. Its constructors differ only in
// the return type of the function, so a lambda that answers must return exactly int.
class Probe : public qo_lib::QoExprFunc {
public:
    Probe(const char* name, void (*act)(const Call&)) : QoExprFunc(name), m_act(act) {}
    Probe(const char* name, int (*ask)(const Call&)) : QoExprFunc(name), m_ask(ask) {}

    bool OnCall(const qo_lib::QoExpr&, int count, const qo_lib::ExprValue* arguments,
                qo_lib::ExprValue& result) override {
        const SExprContent& content = *GameExpr()->GetContent();
        // Only the first argument is used, and a missing one counts as 0.
        const Call call{ObjectCast<CGameNpc>(content.target), content, count ? arguments[0].GetInteger() : 0,
                        GameExpr()->IsReverse() ? -1 : 1};
        // Without a CGameNpc as its target the call fails and neither function runs.
        if (!call.target) return false;
        if (m_act) m_act(call);
        if (m_ask) result.SetInteger(m_ask(call));
        return true;
    }

private:
    void (*m_act)(const Call&) = nullptr;
    int (*m_ask)(const Call&) = nullptr;
};

void Hurt(const Call& call) {
    SDamageData* record = GameExpr()->AddDamage();
    if (record) record->creatureId = call.target->GetObjId();
    if (record) record->value = call.argument;
    // ReceiveDamage gets a variable of its own, so the record keeps the number from the formula.
    int32_t damage = call.argument;
    call.target->ReceiveDamage(damage, call.content.self, 0);
}

// Note, Empower and Stun heed the sign, so undoing Empower(5) takes the 5 away again. The others
// do the same thing in both directions and belong in formulas that are not undone, unless a test
// wants just that.
Probe g_probes[] = {
    {"Note", [](const Call& c) { SkillTest::notes.push_back(c.argument * c.sign); }},
    {"Empower", [](const Call& c) { c.target->data[kAttrPhyA].AddATemp(c.argument * c.sign); }},
    {"Stun", [](const Call& c) { c.target->State_Set(kStateRelease, c.sign < 0, true); }},
    {"Hurt", Hurt},
    {"Slay", [](const Call& c) { c.target->Die(nullptr, 0); }},
    {"Banish", [](const Call& c) { c.target->LeaveMap(); }},
    {"Dismiss", [](const Call& c) { CMap::Dismiss(*c.target); }},
    {"Raze",
     [](const Call& c) {
         if (CMap* map = c.target->GetMap()) MapSystem_Shared()->DestroyMap(map);
     }},
    {"Erase", [](const Call& c) { World()->DestroyObject(c.target->IsDestroyed() ? nullptr : c.target); }},
    {"Vanish", [](const Call& c) { World()->DestroyObject(c.target->IsDestroyed() ? nullptr : c.target, true); }},
    {"Give",
     [](const Call& c) { c.target->Effects().AddEffect(c.argument, c.content.self, 0, 0, 0, kDamageBySkill, true); }},
    {"Take", [](const Call& c) { c.target->Effects().RemoveEffect(c.argument, kResultCancelled, true); }},
    {"Health", [](const Call& c) -> int { return c.target->data.hp; }},
    {"Rank", [](const Call& c) -> int { return c.content.skill->level; }},
    {"Suffered", [](const Call& c) { return ObjectCast<CGameNpc>(c.content.self)->Effects().GetTriggerValue(); }},
};

// The columns are the union of those in the rows, in sorted order: "ID=1 A=2" and "ID=2 B=3" give
// the titles A, B and ID, and a row's missing cell stays empty. ID is there from the start, so a
// table without rows still has a title.
std::string MakeTable(const std::vector<std::string>& rows) {
    std::set<std::string> columns{"ID"};
    std::vector<std::map<std::string, std::string>> cells;
    for (const std::string& row : rows) {
        std::istringstream words(row);
        cells.emplace_back();
        for (std::string word; words >> word;) {
            const size_t sign = word.find('=');
            // Only the first equals sign parts name and value, so a formula may contain more of
            // them.
            cells.back()[*columns.insert(word.substr(0, sign)).first] = word.substr(sign + 1);
        }
    }
    std::string table;
    for (const std::string& column : columns) table += column + ",";
    for (auto& row : cells) {
        table += "\n";
        // The quotes keep a formula's commas inside its cell.
        for (const std::string& column : columns) table += '"' + row[column] + "\",";
    }
    return table + "\n";
}

}  // namespace

void SkillTest::WriteTables(const Rows& skills, const Rows& effects) {
    WriteFile("skill.csv", MakeTable(skills));
    WriteFile("effect.csv", MakeTable(effects));
    for (Probe& probe : g_probes) GameExpr()->AddFunc(&probe);
    // The notes are static and would otherwise carry over from the test before.
    notes.clear();
}

void SkillTest::Begin(const Rows& skills, const Rows& effects) {
    WriteTables(skills, effects);
    std::ifstream settings(std::string(TOLVARNE_ASSETS) + "/game_special.ini");
    const std::string text(std::istreambuf_iterator<char>(settings), {});
    WriteFile("game_special.ini", text + "\n[pvp]\nhitRate = 0.3\n[user]\nfuryRate = 0.5\n");
    // SkillTest::SetUp does nothing, so that the battlefield starts only here, when the tables and
    // settings are written.
    BattlefieldTest::SetUp();
    RunScript(
        "function OnHit(attack) return true, false, attack end "
        "function OnBeatenDown() return false, 0 end");
}

CGameNpc& SkillTest::Fighter(int side, float x) {
    CGameNpc& npc = MakeNpc();
    npc.side = static_cast<int8_t>(side);
    npc.direction.x = side ? -1 : 1;
    // Color 0 gets skill 1, and so on. This comes before EnterMap so that the skills' bonuses for
    // entering a battle take effect.
    for (int color = 0; color < kColorCount; ++color) npc.Skills().SetColorSkill(color, color + 1);
    npc.EnterMap(map, x);
    return npc;
}

bool SkillTest::Cast(CGameNpc& caster, uint32_t id, const CGameCreature* target) {
    // Without a target the aim is empty, and finding one is left to the skill.
    const SGameTarget aim = target ? SGameTarget::Of(target) : SGameTarget();
    return Operator().UseSkill(&caster, caster.Skills().FindSkill(id), aim, false);
}

bool SkillTest::Give(CGameNpc& holder, uint32_t effectId, CGameCreature* caster) {
    return holder.Effects().AddEffect(effectId, caster, 0, 0, 0, kDamageBySkill, true);
}

SkillTest::Numbers SkillTest::EffectIds(const CGameNpc& npc) {
    Numbers ids;
    for (const auto& effect : npc.Effects().GetEffects()) ids.push_back(effect->id);
    return ids;
}
