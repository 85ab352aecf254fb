/*
 * Lists rewards in a popup and presents the heroes among them one at a time. ShowItem merges the
 * rewards by code, turns duplicate heroes into soul stones if setShowHero came before it, and
 * keeps the resulting rows, from which FillCell fills the grid's cells by index. The presentations
 * then run as a chain of callbacks that doesn't touch the window.
 */
#include "client/ui/kit/show_item.h"

#include <algorithm>
#include <deque>
#include <map>

#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_icon.h"
#include "common/data/npc_table.h"
#include "common/systems/hero/hero_system.h"

using namespace engine;

namespace {

enum WidgetTag { kTitle = 1, kList = 2, kCell = 3, kIcon = 4, kName = 5, kCount = 6, kOk = 7 };

constexpr float kTitleWidth = 330;
constexpr float kNameWidth = 226;
constexpr int kMostOfOneHero = 100;  // each has a cell of its own, and counts come from outside

const RegisterWindow<CGameShowItem> window(kFuncShowItem);

struct SArrival {
    int32_t npcId;
    bool asFragments;
};

// It keeps the rest itself: the list may be closed before the last one has been seen.
void ShowHeroes(std::deque<SArrival> arrivals) {
    if (arrivals.empty()) return;
    const SArrival first = arrivals.front();
    arrivals.pop_front();
    // Each callback owns a copy of the heroes still to come, and the chain ends when that copy is
    // empty.
    RevealHero(first.npcId, first.asFragments, [arrivals] { ShowHeroes(arrivals); });
}

// By their codes, the lowest first. Each hero stands alone.
std::vector<SReward> MergeShow(const std::vector<SReward>& rewards) {
    // The sums have 64 bits, so two large counts can't overflow while they are added.
    std::map<int32_t, int64_t> counts;
    for (const SReward& reward : rewards) counts[reward.code] += reward.count;
    std::vector<SReward> merged;
    for (const auto& [code, count] : counts) {
        if (SReward{code}.Kind() == ERewardKind::Hero) {
            // A count of 3 becomes three rows of 1, a count of 250 is cut to 100 rows, and zero or
            // less gives none.
            merged.insert(merged.end(), std::clamp<int64_t>(count, 0, kMostOfOneHero), {code, 1});
        } else {
            // Two rewards of 2,000,000,000 show as 2,147,483,647, the most that a reward's count
            // can hold.
            merged.push_back({code, static_cast<int32_t>(std::min<int64_t>(count, INT32_MAX))});
        }
    }
    return merged;
}

}  // namespace

bool CGameShowItem::init() {
    if (!LoadLayout("res/showitem.ExportJson")) return false;
    // The list exists only once the layout has loaded, and ShowItem uses it unchecked, so init
    // must have succeeded first.
    m_list = CGridList::InPlaceOf(Get(kList), Get(kCell), [this](CWidgets& cell, int index) { FillCell(cell, index); });
    OnTap(kOk, [this] { CloseSoon(); }, {1.1f});
    return HasAllWidgets();
}

void CGameShowItem::setTitle(const std::string& title) {
    SetText(kTitle, title);
    FitWidth(Get(kTitle), kTitleWidth);
}

void CGameShowItem::setShowHero(std::vector<int32_t> newHeroes) {
    m_newHeroes = std::move(newHeroes);
    m_presentsHeroes = true;
}

void CGameShowItem::ShowItem(const std::vector<SReward>& rewards) {
    std::deque<SArrival> arrivals;
    m_rewards.clear();
    for (SReward reward : MergeShow(rewards)) {
        const int32_t npcId = reward.HeroId();
        if (m_presentsHeroes && npcId != 0 && ResFindNpc(npcId)) {
            // The list holds reward codes, not npc ids.
            const auto asNew = std::find(m_newHeroes.begin(), m_newHeroes.end(), reward.code);
            const bool isNew = asNew != m_newHeroes.end();
            arrivals.push_back({npcId, !isNew});
            if (isNew) {
                // Each entry counts once: with one new code and two of that hero, the first
                // arrives as a hero and the second as fragments.
                m_newHeroes.erase(asNew);
            } else {
                reward = HeroSystem_Shared() ? HeroSystem_Shared()->StonesForDuplicate(npcId) : SReward();
                // Without stones to show, the duplicate gets no row, but it is already queued and
                // is still presented.
                if (reward.code == 0) continue;
            }
        }
        m_rewards.push_back(reward);
    }
    // The rows must be complete by now, since the cells read them by index.
    m_list->Refill(m_rewards.size());
    ShowHeroes(std::move(arrivals));
}

// A code that no table knows leaves its cell empty.
void CGameShowItem::FillCell(CWidgets& cell, int index) const {
    const SReward& reward = m_rewards[index];
    const ERewardTip tip = CurrencyPicture(reward.code) ? ERewardTip::kNone : ERewardTip::kOnHold;
    // The icon is made for a single piece, because the cell shows the count in a text of its own.
    const bool isKnown = cell.Replace(kIcon, CreateRewardIcon({reward.code, 1}, tip)) != nullptr;
    cell.SetText(kName, RewardName(reward.code));
    FitWidth(cell.Get(kName), kNameWidth);
    cell.Format(kCount, reward.count);
    cell.Show(kCount, isKnown);
}
