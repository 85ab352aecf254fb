/*
 * Works out a creature's attributes with the help of scripts and lets scripts read them. Recompute
 * first asks GetProValue for the base values of an npc, then has Calc2ndValue derive the secondary
 * values from what was added to the six primary ones. Both steps store their results in attrs,
 * which is indexed by EAttr. Neither touches hp, so a new maximum changes the health rate until
 * SetNowHpRate or Recover sets hp again.
 */
#include "common/model/creature/attributes.h"

#include "common/model/creature/npc.h"
#include "common/script/call_script.h"
#include "qo_lib/lua_binder.h"

using qo_lib::QoLuaClassBinder;
using qo_lib::QoLuaMethod;

namespace {

// Indexed by EAttr, so the order must match the enum. The names are also the keys under which
// RecomputeAttrBase looks up the script's results, so a changed spelling here would leave that
// attribute's base as it was.
constexpr const char* kNames[kAttrCount] = {
    "Str",        "Lif",       "Dex",       "Wit",         "Lucky",         "Orvik",    "MaxHp",
    "PhyA",       "MagicA",    "OrvikA",    "PhyD",        "MagicD",        "OrvikD",   "PhyChit",
    "MagicChit",  "Hit",       "Dodge",     "MoveSpeed",   "SuckBloodRate", "ChitRate", "HpRecovery",
    "MpRecovery", "TreatRate", "IgnorePhy", "IgnoreMagic", "PhyRate",       "MagicRate"};

const QoLuaMethod<SAttrValue> kValueMethods[] = {
    {"GetBase", &SAttrValue::GetBase},
    {"SetBase", &SAttrValue::SetBase},
    {"GetValue", &SAttrValue::GetValue},
};

// Scripts get only getters here; a base is set through SAttrValue.
const QoLuaMethod<SCreData> kDataMethods[] = {
    {"GetStr", &SCreData::GetStr},
    {"GetLif", &SCreData::GetLif},
    {"GetDex", &SCreData::GetDex},
    {"GetWit", &SCreData::GetWit},
    {"GetLucky", &SCreData::GetLucky},
    {"GetOrvik", &SCreData::GetOrvik},
    {"GetMaxHp", &SCreData::GetMaxHp},
    {"GetPhyA", &SCreData::GetPhyA},
    {"GetMagicA", &SCreData::GetMagicA},
    {"GetOrvikA", &SCreData::GetOrvikA},
    {"GetPhyD", &SCreData::GetPhyD},
    {"GetMagicD", &SCreData::GetMagicD},
    {"GetOrvikD", &SCreData::GetOrvikD},
    {"GetPhyChit", &SCreData::GetPhyChit},
    {"GetMagicChit", &SCreData::GetMagicChit},
    {"GetHit", &SCreData::GetHit},
    {"GetDodge", &SCreData::GetDodge},
    {"GetMoveSpeed", &SCreData::GetMoveSpeed},
    {"GetSuckBloodRate", &SCreData::GetSuckBloodRate},
    {"GetChitRate", &SCreData::GetChitRate},
    {"GetHpRecovery", &SCreData::GetHpRecovery},
    {"GetMpRecovery", &SCreData::GetMpRecovery},
    {"GetTreatRate", &SCreData::GetTreatRate},
    {"GetIgnorePhy", &SCreData::GetIgnorePhy},
    {"GetIgnoreMagic", &SCreData::GetIgnoreMagic},
    {"GetPhyRate", &SCreData::GetPhyRate},
    {"GetMagicRate", &SCreData::GetMagicRate},
};

}  // namespace

// There is no range check: attr must be below kAttrCount.
const char* GetAttrName(EAttr attr) {
    return kNames[attr];
}

void SAttrValue::StaticInitScript(qo_lib::QoLuaScript& script) {
    QoLuaClassBinder<SAttrValue>::Init(script, kValueMethods);
}

void SCreData::StaticInitScript(qo_lib::QoLuaScript& script) {
    QoLuaClassBinder<SCreData>::Init(script, kDataMethods);
}

// Divides as double because a float can't hold every 32-bit number: 16777217 would become
// 16777216. A maximum of 0 or less gives a rate of 0 instead of a division by zero.
float SCreData::GetNowHpRate() const {
    const int32_t maxHp = Value(kAttrMaxHp);
    return maxHp > 0 ? static_cast<float>(static_cast<double>(hp) / maxHp) : 0;
}

// Fractions are dropped, so half of 101 gives 50. The rate isn't limited to 1 here: 1.5 of 100
// gives 150.
void SCreData::SetNowHpRate(float rate) {
    hp = Truncate(rate * static_cast<float>(Value(kAttrMaxHp)));
}

void SCreData::Recover() {
    hp = Value(kAttrMaxHp);
    fury = 0;
}

// Does nothing for an owner that isn't an npc. In the format, the letters before the colon are the
// arguments, five integers and a float, and the one after it is the table that comes back.
void SCreData::RecomputeAttrBase(double multiplier) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(owner);
    if (!npc) return;

    qo_lib::QoLuaTable bases;
    CallScript("RecomputeAttrBase error: %s", "GetProValue", "iiiiif:t", npc->GetNpcId(), GetEffectiveLevel(),
               starLevel, colorLevel, npc->GetNpcJob(), multiplier, &bases);
    // Built once and kept, so that later calls don't have to make the keys again.
    static const std::vector<qo_lib::QoLuaVar> kKeys(std::begin(kNames), std::end(kNames));
    for (int attr = 0; attr < kAttrCount; ++attr) {
        const auto found = bases.find(kKeys[attr]);
        // An attribute that the script leaves out keeps its former base.
        if (found != bases.end()) attrs[attr].SetBase(found->second.ToInt());
    }
}

// Passes six additions in and gets eleven values back, matched by position, so the order here must
// be that of the script. Taking a result's address also sets it to 0 first, so a value that the
// script doesn't deliver ends as 0 and not as the old number.
void SCreData::RecomputeAttrTemp() {
    const auto added = [this](EAttr attr) { return attrs[attr].additions; };
    const auto result = [this](EAttr attr) { return &(attrs[attr].computed = 0); };
    CallScript("Calc2ndValue error: %s", "Calc2ndValue", "iiiiii:iiiiiiiiiii", added(kAttrStr), added(kAttrLif),
               added(kAttrDex), added(kAttrWit), added(kAttrLucky), added(kAttrOrvik), result(kAttrMaxHp),
               result(kAttrPhyA), result(kAttrMagicA), result(kAttrOrvikA), result(kAttrPhyD), result(kAttrMagicD),
               result(kAttrOrvikD), result(kAttrPhyChit), result(kAttrMagicChit), result(kAttrHit), result(kAttrDodge));
}

// The second step reads only additions, so when just those change, RecomputeAttrTemp alone is
// enough.
void SCreData::Recompute(double multiplier) {
    RecomputeAttrBase(multiplier);
    RecomputeAttrTemp();
}
