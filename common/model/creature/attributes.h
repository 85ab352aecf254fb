#pragma once

#include <array>
#include <cstdint>

#include "common/model/arithmetic.h"
#include "qo_lib/lua_object.h"

namespace qo_lib {
class QoLuaScript;
}

class CGameCreature;

// The first six are the primary attributes. A is attack, D defence, Chit the chance of a critical hit.
enum EAttr {
    kAttrStr,
    kAttrLif,
    kAttrDex,
    kAttrWit,
    kAttrLucky,
    kAttrOrvik,
    kAttrMaxHp,
    kAttrPhyA,
    kAttrMagicA,
    kAttrOrvikA,
    kAttrPhyD,
    kAttrMagicD,
    kAttrOrvikD,
    kAttrPhyChit,
    kAttrMagicChit,
    kAttrHit,
    kAttrDodge,
    kAttrMoveSpeed,
    kAttrSuckBloodRate,
    kAttrChitRate,
    kAttrHpRecovery,
    kAttrMpRecovery,
    kAttrTreatRate,
    kAttrIgnorePhy,
    kAttrIgnoreMagic,
    kAttrPhyRate,
    kAttrMagicRate,
    kAttrCount
};

const char* GetAttrName(EAttr attr);  // the name that scripts use

// One attribute. Every addition is later taken back with the same amount, so values aren't limited.
struct SAttrValue : qo_lib::QoLuaObject<SAttrValue> {
    static constexpr const char* kLuaClass = "SAttrValue";
    static void StaticInitScript(qo_lib::QoLuaScript& script);

    int32_t GetValue() const { return WrapAdd(GetTemp(), PercentOfBase(rate)); }
    int32_t GetTemp() const { return WrapAdd(computed, additions); }
    int32_t GetRateValue() const { return PercentOfBase(rate - 100); }
    int32_t GetBase() const { return base; }

    void SetBase(int32_t value) { base = value; }
    void AddATemp(int32_t value) { additions = WrapAdd(additions, value); }
    void SubATemp(int32_t value) { additions = WrapSub(additions, value); }
    void AddRate(int32_t percent) { rate = static_cast<int16_t>(WrapAdd(rate, percent)); }

    int32_t computed = 0;   // from the additions to the primary attributes
    int16_t rate = 100;     // percent of the base
    int32_t additions = 0;  // of equipment, effects and fight bonuses
    int32_t base = 0;

private:
    int32_t PercentOfBase(int percent) const {
        return Truncate(static_cast<float>(percent) / 100.0f * static_cast<float>(base));
    }
};

// The values of one creature, which owns them.
struct SCreData : qo_lib::QoLuaObject<SCreData> {
    static constexpr const char* kLuaClass = "SCreData";
    static void StaticInitScript(qo_lib::QoLuaScript& script);

    SAttrValue& operator[](EAttr attr) { return attrs[attr]; }
    const SAttrValue& operator[](EAttr attr) const { return attrs[attr]; }
    int32_t Value(EAttr attr) const { return attrs[attr].GetValue(); }

    SAttrValue* GetStr() { return &attrs[kAttrStr]; }
    SAttrValue* GetLif() { return &attrs[kAttrLif]; }
    SAttrValue* GetDex() { return &attrs[kAttrDex]; }
    SAttrValue* GetWit() { return &attrs[kAttrWit]; }
    SAttrValue* GetLucky() { return &attrs[kAttrLucky]; }
    SAttrValue* GetOrvik() { return &attrs[kAttrOrvik]; }
    SAttrValue* GetMaxHp() { return &attrs[kAttrMaxHp]; }
    SAttrValue* GetPhyA() { return &attrs[kAttrPhyA]; }
    SAttrValue* GetMagicA() { return &attrs[kAttrMagicA]; }
    SAttrValue* GetOrvikA() { return &attrs[kAttrOrvikA]; }
    SAttrValue* GetPhyD() { return &attrs[kAttrPhyD]; }
    SAttrValue* GetMagicD() { return &attrs[kAttrMagicD]; }
    SAttrValue* GetOrvikD() { return &attrs[kAttrOrvikD]; }
    SAttrValue* GetPhyChit() { return &attrs[kAttrPhyChit]; }
    SAttrValue* GetMagicChit() { return &attrs[kAttrMagicChit]; }
    SAttrValue* GetHit() { return &attrs[kAttrHit]; }
    SAttrValue* GetDodge() { return &attrs[kAttrDodge]; }
    SAttrValue* GetMoveSpeed() { return &attrs[kAttrMoveSpeed]; }
    SAttrValue* GetSuckBloodRate() { return &attrs[kAttrSuckBloodRate]; }
    SAttrValue* GetChitRate() { return &attrs[kAttrChitRate]; }
    SAttrValue* GetHpRecovery() { return &attrs[kAttrHpRecovery]; }
    SAttrValue* GetMpRecovery() { return &attrs[kAttrMpRecovery]; }
    SAttrValue* GetTreatRate() { return &attrs[kAttrTreatRate]; }
    SAttrValue* GetIgnorePhy() { return &attrs[kAttrIgnorePhy]; }
    SAttrValue* GetIgnoreMagic() { return &attrs[kAttrIgnoreMagic]; }
    SAttrValue* GetPhyRate() { return &attrs[kAttrPhyRate]; }
    SAttrValue* GetMagicRate() { return &attrs[kAttrMagicRate]; }

    uint16_t GetEffectiveLevel() const { return fixedLevel ? fixedLevel : level; }

    float GetNowHpRate() const;
    void SetNowHpRate(float rate);
    void Recover();  // full hit points, no fury

    // These ask the script for the base values of a hero or monster, and for the computed parts. The hit points stay.
    void RecomputeAttrBase(double multiplier = 1.0);
    void RecomputeAttrTemp();
    void Recompute(double multiplier = 1.0);  // both

    uint16_t fixedLevel = 0;  // when set, the attributes are those of this level
    std::array<SAttrValue, kAttrCount> attrs;
    CGameCreature* owner = nullptr;
    uint16_t level = 1;
    int32_t hp = 0;
    int32_t fury = 0;
    int32_t exp = 0;  // within the level
    int32_t money = 0;
    int32_t diamonds = 0;
    uint8_t colorLevel = 1;
    uint8_t starLevel = 1;
};
