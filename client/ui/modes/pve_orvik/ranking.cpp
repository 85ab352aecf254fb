// The best players of the ladder, with their defences.

#include <algorithm>

#include "client/systems/pve_orvik_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/rank_medal.h"
#include "client/ui/kit/team_preview.h"
#include "client/ui/modes/pve_orvik/popups.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 9, kTitle = 10, kList = 1067 };
enum RowTag { kMedal = 107, kName = 108, kLevel = 109, kTeam = 222, kTeamCaption = 223 };

constexpr float kNameWidth = 250;

class CGamePveOrvikTopUI : public CGameBaseLayer {
public:
    bool init() override {
        LoadPlist({"res/plist/top.plist"});
        // The row is loaded once, as the pattern for the list's cells. It is checked together with
        // the user, the system and the main layout, so a failure of any of them ends init before a
        // widget is touched.
        const Ref<Widget> row = LoadGameLayout("res/pveorvik_top_one.ExportJson");
        if (!GetUser() || !PveOrvikSystem() || !row || !LoadLayout("res/Orvik_top.ExportJson")) return false;
        SetReturn(&Get(kClose));
        SetText(kTitle, LanStringFind("pve_orvik_ranking"));
        const auto& ranking = PveOrvikSystem()->GetRanking();
        // Entries without a name are unused places and get no row. Rows are numbered from 0, so
        // the named entries must stand at the front: with 7 of them, rows 0 to 6 read the first
        // seven entries.
        const auto count = std::count_if(ranking.begin(), ranking.end(),
                                         [](const PveOrvikTopInfo& player) { return !player.name.empty(); });
        CGridList::InPlaceOf(Get(kList), *row, Fill)->Refill(static_cast<size_t>(count));
        return HasAllWidgets();
    }

private:
    // Reads the ranking anew for each row instead of keeping a copy, hence the check that the
    // system still exists.
    static void Fill(CWidgets& row, int index) {
        if (!PveOrvikSystem()) return;
        const PveOrvikTopInfo& player = PveOrvikSystem()->GetRanking()[index];
        // The medal follows from the place in the list, not from the rank stored with the player:
        // row 0 gets 1.
        ShowRankMedal(row.Get<ImageView>(kMedal), index + 1);
        row.SetText(kName, player.name);
        FitWidth(row.Get(kName), kNameWidth);
        row.SetText(kLevel, FormatText(LanStringFind("pve_orvik_level"), int{player.level}));
        row.SetText(kTeamCaption, LanStringFind("pve_orvik_xiangqing"));
        ShowTeamOnHold(row.Get(kTeam), {player.name, player.powerText, player.team});
    }
};

}  // namespace

Ref<CGameBaseLayer> CreateLadderRanking() {
    return create<CGamePveOrvikTopUI>();
}
