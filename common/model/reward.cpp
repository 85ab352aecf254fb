#include "common/model/reward.h"

ERewardKind SReward::Kind() const {
    switch (code) {
        case kRewardDiamonds:
            return ERewardKind::Diamonds;
        case kRewardGold:
            return ERewardKind::Gold;
        case kRewardExp:
            return ERewardKind::Exp;
        case kRewardStamina:
            return ERewardKind::Stamina;
        case kRewardVipPoints:
            return ERewardKind::VipPoints;
    }
    if (code <= 0) return ERewardKind::None;
    return code > kHeroRewardFactor ? ERewardKind::Hero : ERewardKind::Item;
}

int32_t SReward::ItemId() const {
    return Kind() == ERewardKind::Item ? code : 0;
}

int32_t SReward::HeroId() const {
    return Kind() == ERewardKind::Hero ? code / kHeroRewardFactor : 0;
}
