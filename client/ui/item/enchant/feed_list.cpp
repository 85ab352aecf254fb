/*
 * Sorts the grids of the bag whose items give feed experience into two groups, those that the
 * enchant settings name and the rest, and joins them into one list. The bag is only read, so the
 * list holds grid numbers that are right until the bag changes.
 */
#include "client/ui/item/enchant/feed_list.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "common/data/columns.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"

std::vector<int> FeedList(const CGameUser& user) {
    const std::string& setting = App()->Config().game["enchant"]["enchantitem"].value;
    const std::vector<int> favourites = SplitList<int>(setting, "|");
    std::vector<int> first;
    std::vector<int> others;
    for (int grid = 0; grid < CBag::kGridCount; ++grid) {
        const CItemInstance* item = user.GetBags().GetItemWithGrid(grid);
        if (!item || !item->itemClass || item->itemClass->feedExp <= 0) continue;
        const bool isFavourite =
            std::find(favourites.begin(), favourites.end(), static_cast<int>(item->itemId)) != favourites.end();
        // A favourite is listed even if its class has canFeed unset.
        if (isFavourite) {
            first.push_back(grid);
        } else if (item->itemClass->canFeed) {
            others.push_back(grid);
        }
    }
    // Favourites in grids 2, 5 and 9 with others in 3 and 4 give 9, 5, 2, 3, 4.
    std::reverse(first.begin(), first.end());
    first.insert(first.end(), others.begin(), others.end());
    return first;
}
