// The players who have raided the player's mines, and how the player's heroes have fought.

#include <algorithm>
#include <ctime>

#include "client/core/reactions.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/head_marks.h"
#include "client/ui/kit/hero_head.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // The tags are unique only within one layout: 1 is the close button of a window but the title
    // of a row, and 32 is a stamp in both kinds of row.
    kClose = 1, kList = 29, kNobody = 30,
    kTitle = 1, kYield = 2, kDiamonds = 3, kStamp = 32, kFights = 34,
    kLeftSide = 31, kLeftStamp = 32, kRightSide = 122, kRightStamp = 124,
};
// clang-format on

constexpr int kInFront = 15;
constexpr float kTitleWidth = 580;
constexpr float kLineWidth = 340;
constexpr const char* kLost = "decorate_226.png";
constexpr const char* kWon = "decorate_227.png";

// The result points into the user's list, so it is good only until that list changes. Callers use
// it at once or copy the entry. It is null when the record is gone.
const CPlunderInfo* FindPlunder(uint32_t id) {
    if (!GetUser()) return nullptr;
    const auto& plunders = GetUser()->GetMining().plunders;
    const auto found = std::find_if(plunders.begin(), plunders.end(), [id](auto& entry) { return entry.id == id; });
    return found == plunders.end() ? nullptr : &*found;
}

// A list whose rows have their own layout.
CGridList& PutList(Node& panel, const char* rowLayout, CGridList::Filler fill) {
    // The list covers the whole panel. It gets its rows when the caller refills it with their
    // number.
    return panel.Put<CGridList>(At(0, 0), panel.GetSize(), LoadGameLayout(rowLayout), std::move(fill));
}

// The list of raids. It keeps ids and not entries, so a row is filled from the user's current
// data, and a record that has vanished in the meantime is passed over.
class CGamMiningPlunderList : public CGameBaseLayer {
public:
    bool init() override {
        addFontPlist({"mining.plist"});
        if (!GetUser() || !LoadLayout("res/mining_plunder.ExportJson")) return false;
        SetReturn(&Get(kClose));
        for (const CPlunderInfo& entry : GetUser()->GetMining().plunders) {
            // Entries without a time are left out, so a row's index is not an index into the
            // user's list. With the times 50, 0 and 70, row 1 stands for the third entry.
            if (entry.time != 0) m_plunders.push_back(entry.id);
        }
        PutList(Get(kList), "res/mining_plunder_one.ExportJson", [this](CWidgets& row, int index) {
            if (const CPlunderInfo* entry = FindPlunder(m_plunders[index])) Fill(row, *entry);
        }).Refill(m_plunders.size());
        Show(kNobody, m_plunders.empty());
        return HasAllWidgets();
    }

private:
    static void Fill(CWidgets& row, const CPlunderInfo& entry) {
        const time_t time = entry.time;
        // localtime returns a pointer to storage that later calls overwrite, so the result is
        // copied at once. The time is in the zone of the device.
        const tm at = *localtime(&time);
        const bool isGold = entry.mineKind == CGsMiningInfoOne::kGold;
        const char* yieldKey = isGold ? "UI_MINING_PLUNDER_CONTENT1" : "UI_MINING_PLUNDER_CONTENT3";
        // tm_mon counts from 0, so March is 2 and needs the 1 added.
        row.SetText(kTitle, FormatText(LanStringFind("UI_MINING_PLUNDER_TITLE"), entry.name, at.tm_mon + 1, at.tm_mday,
                                       at.tm_hour, at.tm_min, at.tm_sec));
        row.SetText(kYield, FormatText(LanStringFind(yieldKey), entry.name, entry.lostReward));
        row.SetText(kDiamonds,
                    FormatText(LanStringFind("UI_MINING_PLUNDER_CONTENT2"), entry.name, int{entry.lostDiamonds}));
        // Visibility is set both ways, so a row that is filled again does not keep the state of
        // its previous record.
        row.Show(kYield, entry.lostReward > 0);
        row.Show(kDiamonds, entry.lostDiamonds > 0);
        // The widths are fitted after the texts are set, since they depend on the names and
        // numbers in them.
        FitWidth(row.Get(kTitle), kTitleWidth);
        FitWidth(row.Get(kYield), kLineWidth);
        FitWidth(row.Get(kDiamonds), kLineWidth);
        // The stamp takes the player's side: a raid that was repelled is a win.
        row.Get<ImageView>(kStamp).SetFrame(entry.repelled ? kWon : kLost);
        // Only the request goes out here. The window with the fights opens on CEV_PLUNDER_FIGHTS,
        // which brings this id back.
        row.OnTap(kFights, [id = entry.id] { MiningSystem()->Send_GetPlunderFight(id); });
    }

    std::vector<uint32_t> m_plunders;
};

// The fights of one raid, a row for each, with the attackers on the left and the player's heroes
// on the right.
class CGamMiningPlunderOne : public CGameBaseLayer {
public:
    explicit CGamMiningPlunderOne(const CPlunderInfo& entry) : m_entry(entry) {}

    bool init() override {
        LoadPlist({"res/plist/lineup.plist"});  // the masks of the fallen
        addFontPlist({"mining.plist"});
        if (!LoadLayout("res/mining_plunder_1.ExportJson")) return false;
        StandBelowBars();
        SetReturn(&Get(kClose));
        PutList(Get(kList), "res/mining_plunder_one_1.ExportJson", [this](CWidgets& row, int index) {
            SetRole(row, index);
        }).Refill(m_entry.fights.size());
        return HasAllWidgets();
    }

private:
    void SetRole(CWidgets& row, int index) const {
        const CPlunderFightInfo& fight = m_entry.fights[index];
        // The defenders lose at most one fight, the last, and only if the raid was not repelled.
        // With three fights in a successful raid, rows 0 and 1 show the defenders as winners and
        // row 2 the attackers; in a repelled raid, all three rows go to the defenders.
        const bool isLost = !m_entry.repelled && index + 1 == static_cast<int>(m_entry.fights.size());
        row.Get<ImageView>(kLeftStamp).SetFrame(isLost ? kWon : kLost);
        row.Get<ImageView>(kRightStamp).SetFrame(isLost ? kLost : kWon);
        PutSide(row.Get(kLeftSide), fight.attackers);
        PutSide(row.Get(kRightSide), fight.defenders);
    }

    // Sets the heads in a line from x 112 in steps of 63, so the third is at 238.
    static void PutSide(Node& side, const std::vector<SPlunderHeroInfo>& heroes) {
        constexpr Vec2 kFirst{112, 54};
        constexpr float kNext = 63;
        for (size_t i = 0; i < heroes.size(); ++i) {
            const SPlunderHeroInfo& hero = heroes[i];
            CStarLvHead* shown =
                side.Add(CStarLvHead::CreateHead(hero.picture, hero.color, 0, hero.star, hero.level, false),
                         At(kFirst + Vec2{kNext * static_cast<float>(i), 0}));
            // The places follow the index, so a head that could not be made leaves a gap and the
            // others do not move up.
            if (!shown) continue;
            shown->Shrink(0.55f);
            // A fallen hero gets a mask instead of the bars for health and fury.
            if (hero.state.dead) {
                PutHeadMask(*shown, "UI_BABEL_DEAD");
            } else {
                PutHeadBars(*shown, hero.state.hpRate, hero.state.fury, kBarsBelow);
            }
        }
    }

    const CPlunderInfo m_entry;  // as it was at the time of the request
};

const RegisterReactions reactions("mining records", [](CReactions& on) {
    on.Event(CEV_PLUNDER_LIST, [] {
        // The list is laid over the hall. If the player has closed the hall before the answer
        // comes, nothing is shown.
        if (CGameBaseLayer* hall = FindWindow(kFuncMining)) hall->Add(create<CGamMiningPlunderList>(), kInFront);
    });
    on.Event(CEV_PLUNDER_FIGHTS, [](uint32_t id) {
        CGameBaseLayer* hall = FindWindow(kFuncMining);
        // The event carries only the id, so the record has to be in the user's list still. The
        // window then takes its own copy.
        const CPlunderInfo* entry = FindPlunder(id);
        if (hall && entry) hall->Add(create<CGamMiningPlunderOne>(*entry), kInFront);
    });
});

}  // namespace
