#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "qo_lib/event.h"

class CGameCreature;

namespace desktop {

// Whether the player could know what a touch costs. The gold or the diamonds that are taken after it must have stood on
// the screen when the finger came down, on a label or in a question: piece by piece, as their sum, or as what is left.
class Charges : public qo_lib::QoObject {
public:
    Charges();

    void Touch();                           // a finger is about to come down
    std::vector<std::string> FindFaults();  // since the last touch; each is reported once

private:
    struct Purse {
        void Book(int change, int balance, const std::set<int64_t>& shown);

        const char* coin;
        int64_t taken = 0;
        int64_t left = 0;
        bool isEachShown = true;
    };

    void OnGold(CGameCreature* payer, int change);
    void OnDiamonds(CGameCreature* payer, int change);

    std::set<int64_t> m_shown;  // all numbers on the screen
    Purse m_gold{"gold"};
    Purse m_diamonds{"diamonds"};
};

}  // namespace desktop
