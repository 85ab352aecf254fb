/*
 * Checks that reading pictures ahead of their use neither delays a picture wanted now nor leaves
 * the city unread. The first test fills a queue of its own and counts frames; the second runs the
 * app through the title, a fight's scene and a flood of other loads, and looks at the city's
 * sheets before and after.
 */
#include "client/core/pictures_ahead.h"

#include "client/core/client_events.h"
#include "client/scene/hub/main_city.h"
#include "client/scene/hub/play_scene.h"
#include "common/world/events.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"
#include "tests/client/client_test.h"

namespace {

constexpr const char* kPictures[] = {"res/plist/rims.png", "res/plist/missing.png", "res/plist/heads.png"};

using PicturesAheadTest = ClientTest;

// A texture can exist while its pixels are still to come, so having one is not enough.
bool IsRead(const std::string& picture) {
    const engine::Ref<engine::Texture> texture = engine::LoadTexture(picture);
    return texture && !texture->AwaitsPixels();
}

TEST_F(PicturesAheadTest, WhatIsReadLaterKeepsNobodyWaiting) {
    CPicturesAhead pictures;
    for (const char* picture : kPictures) pictures.ReadLater(picture);
    bool isFirst = false;
    // Asked for last, yet it must arrive while the queue still has work.
    engine::LoadTextureInBackground("res/plist/items.png", [&](engine::Texture*) { isFirst = !pictures.IsDone(); });
    host.Frames();
    EXPECT_TRUE(isFirst);

    pictures.Read(kPictures[2]);  // now it is wanted soon
    host.Frames();
    EXPECT_TRUE(IsRead(kPictures[2]));
    host.Frames(2);
    EXPECT_TRUE(pictures.IsDone() && IsRead(kPictures[0]));
}

// The player looks at the title meanwhile, and a fight's pictures do not drive them out.
TEST_F(PicturesAheadTest, TheCityIsReadBeforeItIsShown) {
    ASSERT_TRUE(StartApp());
    host.Frames(20);
    const auto expectRead = [] {
        for (const char* sheet : CGameMainCity::kSheets) EXPECT_TRUE(IsRead(engine::SheetTextureFile(sheet))) << sheet;
    };
    expectRead();
    ASSERT_TRUE(App()->SetCurStage("gs_game"));
    host.Frames(2);
    Broadcast(EV_HeroEnterMap);
    engine::ShowScene(engine::create<CGameBaseScene>());
    host.Frames(20);
    // None of these textures is kept here, so the city's sheets must survive through references
    // held elsewhere.
    for (const auto& file : std::filesystem::recursive_directory_iterator(TOLVARNE_ASSETS "/res/plist")) {
        if (file.path().extension() == ".png") engine::LoadTexture(file.path());  // removes pictures that nobody holds
    }
    expectRead();
}

}  // namespace
