// The pictures that the game's tables name.

#include "common/data/head_table.h"
#include "common/data/npc_table.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"
#include "tests/client/online_test.h"

using TablePicturesTest = OnlineTest;

TEST_F(TablePicturesTest, EveryHeadAndIconIsLoadedInTheGame) {
    ASSERT_TRUE(EnterGame());
    for (const CItemBaseClass* item : ItemSystem_Shared()->AllItems())
        EXPECT_TRUE(engine::FindFrame(item->icon)) << item->icon;
    for (const SShowHead* head : *ResAllShowHead()) EXPECT_TRUE(engine::FindFrame(head->path)) << head->path;
    for (int id = 0; id <= UINT16_MAX; ++id) {  // no list holds the monsters too
        const SNpc* npc = ResFindNpc(id);
        EXPECT_TRUE(!npc || engine::FindFrame(npc->head)) << npc->head;
    }
}
