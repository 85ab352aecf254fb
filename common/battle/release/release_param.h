#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoCsvLine;
class QoExpr;
class QoPacket;
}  // namespace qo_lib

class CGameCreature;

using ExprList = std::vector<qo_lib::QoExpr*>;

// The targets that a row can ask for, and what a target contains.
enum ETargetType : int {
    kTargetNone = 0,
    kTargetPosition = 1,
    kTargetCreature = 2,
    kTargetCorpse = 3,
    kTargetCreator = 4,  // the one who summoned the caster
    kTargetChild = 5,    // the first creature that the caster has summoned
};

// Which target is preferred. The AI knows more values.
enum ETargetOrder : uint8_t { kOrderMostHp = 1, kOrderLeastHp = 2, kOrderFarthest = 3, kOrderNearest = 4 };

enum ETargetBenefit : int { kBenefitHostile = 0, kBenefitFriendly = 1 };  // any other value accepts anybody
enum EReleaseMode : int { kModeLaunch = 1, kModePreActLaunch = 2, kModeLoading = 3 };
enum EBreakType : int { kBreakNone = 0, kBreakPushBack = 1, kBreakInterrupt = 2 };
enum EDamageType : int { kDamageNone = 0, kDamagePhysical = 1, kDamageMagic = 2, kDamageBoth = 3 };
enum EMissileType : uint8_t { kMissileNone = 0, kMissileStraight = 1, kMissileToPoint = 2 };

// The statement lists. Those for Self run once on the caster, the others on each target. The effects of a Tmp list are
// taken back when its step is over.
enum EReleaseParam_Action {
    kBeforeLoadingSelf,
    kBeforeLoadingTarget,
    kBeforeLoadingTmpSelf,
    kBeforeLoadingTmpTarget,
    kLoadingSelf,
    kLoadingTarget,
    kLoadingTmpSelf,
    kLoadingTmpTarget,
    kLaunchSelf,
    kLaunchTarget,
    kLaunchTmpSelf,
    kLaunchTmpTarget,
    kStatementListCount
};

// What the display shows during one phase.
struct SPhaseLook {
    std::string pose;
    std::string effect;
    std::string link;  // the bone that carries the effect
    std::string music;
};

struct SMissileParam {
    EMissileType type = kMissileNone;
    float speed = 0;  // units a second
    int count = 0;    // how many it may hit
    std::string name;
    std::string effect;
};

// How a skill or an effect is released: the columns that both tables share. Times are milliseconds.
//
// GameExpr() owns the formulas. Read them through CReleaseAction, which adds the bonuses.
struct SReleaseParam {
    void Reset() { *this = {}; }
    void LoadFromLine(const qo_lib::QoCsvLine& line);

    const char* GetReleaseConditionDesc(int index) const;
    const char* GetTargetConditionDesc(int index) const;
    ETargetBenefit GetTargetBenefit() const { return benefit; }
    int32_t GetDamagePhy(CGameCreature* creature) const;
    int32_t GetDamageMagic(CGameCreature* creature) const;
    int32_t ScaleForPvp(int32_t coolDown) const;
    bool HasMissile() const { return missile.type != kMissileNone; }

    uint32_t id = 0;
    ETargetType targetType = kTargetNone;
    uint8_t targetSubType = 0;  // an ETargetOrder
    int subCon = 0;
    int releaseType = 0;     // an EReleaseMode
    int releaseTypePvP = 0;  // used instead in a server's fight
    bool onlyAhead = false;
    bool noDamage = false;
    std::array<ExprList, kStatementListCount> statements;

    qo_lib::QoExpr* preTime = nullptr;
    qo_lib::QoExpr* loadingTime = nullptr;  // 0 means that it never ends
    qo_lib::QoExpr* loadingPeriod = nullptr;
    qo_lib::QoExpr* publicCdTime = nullptr;
    qo_lib::QoExpr* cdTime = nullptr;
    std::vector<int> loadingPeriods;  // the times of the duties, if there is no period
    float pvpCdRate = 0;
    int forbiddenTime = 0;  // after using it, the caster can neither move nor attack for this time
    int poseTime = 0;
    int poseTimePvP = 0;
    qo_lib::QoExpr* useFury = nullptr;

    ETargetBenefit benefit = kBenefitHostile;
    ExprList releaseConditions;
    ExprList targetConditions;
    std::vector<std::string> releaseConditionDescs;
    std::vector<std::string> targetConditionDescs;
    int special = 0;  // an effect's group

    qo_lib::QoExpr* targetCount = nullptr;
    qo_lib::QoExpr* minRange = nullptr;
    qo_lib::QoExpr* maxRange = nullptr;
    qo_lib::QoExpr* targetRadius = nullptr;
    qo_lib::QoExpr* damagePhy = nullptr;
    qo_lib::QoExpr* damageMagic = nullptr;
    qo_lib::QoExpr* missRate = nullptr;       // the chance that the statements of a step don't run
    qo_lib::QoExpr* breakMissRate = nullptr;  // the chance that a hit doesn't interrupt the caster
    EBreakType breakTypePre = kBreakPushBack;
    EBreakType breakTypeLoading = kBreakInterrupt;
    EDamageType damageType = kDamageNone;

    SPhaseLook startLook;
    SPhaseLook playLook;
    SPhaseLook launchLookPvP;
    SPhaseLook launchLook;
    SPhaseLook hitLook;  // without a pose
    std::string sceneEffect;
    bool sceneEffectDown = false;
    SMissileParam missile;
};

// What talents, equipment and effects add to the values of one skill.
struct SReleaseUltra {
    void Reset() { *this = {}; }
    bool IsEmpty() const;
    bool Serialize(qo_lib::QoPacket& packet);
    SReleaseUltra& operator+=(const SReleaseUltra& other);
    SReleaseUltra operator+(const SReleaseUltra& other) const { return SReleaseUltra(*this) += other; }

    int32_t cdTime = 0;
    int32_t preTime = 0;
    int32_t loadingTime = 0;
    int32_t loadingPeriod = 0;
    int16_t useFury = 0;
    int16_t targetCount = 0;
    int16_t maxRange = 0;
    int16_t minRange = 0;
    int16_t targetRadius = 0;
    int32_t damagePhy = 0;
    int32_t damageMagic = 0;
    float missRate = 0;
    float breakMissRate = 0;
    uint8_t releaseMode = 0;  // replaces the row's value, unless it is 0
};
