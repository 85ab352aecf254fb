/*
 * Checks that pictures are ready before a fight needs them, by looking after each frame for shown
 * textures that still await their pixels. Undecoded() gathers them from the fighters' sheets and
 * from the sprites in the scene's tree. What is pending when the watch begins is tolerated; a name
 * that turns up later fails the test. Six fights with changing fighters cover many avatars,
 * including those of summoned creatures.
 */
#include <set>

#include "client/data/file_names.h"
#include "common/data/npc_table.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "tests/client/fight_on_screen.h"

namespace {

class FightPicturesTest : public FightOnScreenTest {
protected:
    // What a frame of the fight shows and would have to decode, by names that a reader knows.
    std::set<std::string> Undecoded() const {
        std::set<std::string> found;
        scene->ForEachFigure([&found](CDisplayNpc& figure) {
            const std::string& name = figure.GetNpc()->GetNpcInfo()->avatar;
            std::string skeleton;
            std::string atlas;
            GetNpcFileNames(name, skeleton, atlas);
            // The figures' sheets are found through their atlas file and reported by avatar; the
            // walk over the scene's nodes below covers plain sprites.
            if (engine::LoadTexture(engine::SheetTextureFile(atlas))->AwaitsPixels()) found.insert(name);
        });
        for (const auto& child : scene->Children()) AddUndecoded(*child, found);
        return found;
    }

private:
    // Walks down the whole tree. A sprite without a frame is passed over, and a texture is named
    // by its size, such as "512 x 256", so two of equal size count as one.
    static void AddUndecoded(const engine::Node& node, std::set<std::string>& found) {
        if (const auto* sprite = dynamic_cast<const engine::Sprite*>(&node)) {
            const engine::Frame& frame = sprite->GetFrame();
            if (frame && frame.texture->AwaitsPixels()) {
                found.insert(std::to_string(static_cast<int>(frame.texture->GetSize().width)) + " x " +
                             std::to_string(static_cast<int>(frame.texture->GetSize().height)));
            }
        }
        for (const auto& child : node.Children()) AddUndecoded(*child, found);
    }
};

// Heroes and monsters of all kinds fight, and the bosses call for help.
TEST_F(FightPicturesTest, NothingIsDecodedInTheMiddleOfAFight) {
    constexpr int kFights = 6;
    constexpr int kFrames = 800;
    std::set<std::string> summoned;
    for (int fight = 0; fight < kFights; ++fight) {
        ShowFight(1 + fight);
        for (int i = 0; i < 5; ++i) {
            // The first foe is the boss, 301 to 306. The others stay within 201 to 220: fight 4
            // with i = 4 gives 20 % 20 = 0, thus 201. The heroes run from 101 to 130 without a
            // repeat.
            const int foe = i == 0 ? 301 + fight : 201 + (fight * 4 + i) % 20;
            EnterFighting(kOwnSide, static_cast<uint16_t>(101 + fight * 5 + i), 340.f - 60 * i)->AddFury(1000);
            EnterFighting(kEnemySide, static_cast<uint16_t>(foe), 620.f + 60 * i, i == 0)->AddFury(1000);
        }
        Pass(500);
        std::set<std::string> shown = Undecoded();  // from the first frame on
        for (int frame = 0; frame < kFrames; ++frame) {
            Frame();
            for (const std::string& name : Undecoded()) {
                // insert() reports true for a name not seen before in this fight. The name is then
                // kept, so one late picture fails once and not in each following frame.
                EXPECT_FALSE(shown.insert(name).second) << "fight " << fight << ", frame " << frame << ": " << name;
            }
            scene->ForEachFigure([&summoned](CDisplayNpc& figure) {
                const CGameNpc& npc = *figure.GetNpc();
                // A creature with a creator was called during the fight, not placed by the test.
                if (npc.creatorId) summoned.insert(npc.GetNpcInfo()->avatar);
            });
        }
        LeaveFight();
    }
    // Without enough kinds of summoned creatures the fights would prove little about late
    // arrivals.
    EXPECT_GT(summoned.size(), 2u);
}

}  // namespace
