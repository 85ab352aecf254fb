/*
 * Builds a popup with a player's name, power and row of hero heads when a finger rests on a node.
 * The team is moved into the callback, so it outlives the caller's data and serves later holds
 * too.
 */
#include "client/ui/kit/team_preview.h"

#include <charconv>
#include <utility>

#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/npc_table.h"
#include "engine/host/screen.h"

using namespace engine;

namespace {

enum WidgetTag { kPower = 68, kPlayer = 69 };

constexpr Vec2 kFirstHead{65, 114};
constexpr float kStep = 105;
constexpr float kHeadScale = 0.9f;
constexpr Vec2 kAboveTheMiddle{0, 50};

// The servers send the power as a text.
std::string WithSeparators(const std::string& power) {
    uint64_t number = 0;
    const char* end = power.data() + power.size();
    // The whole text must be a number: "12345" becomes "12,345", while an empty text, "12k" or a
    // number beyond 64 bits is shown as it came.
    const auto [rest, error] = std::from_chars(power.data(), end, number);
    return error == std::errc() && rest == end ? numToThreeString(number) : power;
}

Ref<Node> MakeTeam(const SPlayerTeam& team) {
    const Ref<Widget> popup = LoadGameLayout("res/pveorvik_show.ExportJson");
    if (!popup) return nullptr;
    CWidgets widgets(popup.Get());
    widgets.SetText(kPlayer, team.player);
    widgets.Format(kPower, WithSeparators(team.power));
    Vec2 place = kFirstHead;
    for (const auto& [npcId, level, color, stars] : team.heroes) {
        const SNpc* npc = ResFindNpc(npcId);
        if (npcId != 0) {
            // A hero that the table doesn't know still gets a head, with the default picture and
            // camp 0.
            popup->Add(CStarLvHead::CreateHead(npc ? npc->head : "head1000.png", color, npc ? npc->campType : 0, stars,
                                               level, false),
                       At(place).Scale(kHeadScale));
        }
        // An empty place takes its step too, so the third head stands at x 65 + 2 * 105 = 275 even
        // when the second is missing.
        place.x += kStep;
    }
    popup->SetPosition(ScreenSize().Middle() + kAboveTheMiddle);
    return popup;
}

}  // namespace

void ShowTeamOnHold(Node& node, SPlayerTeam team) {
    ShowTipOnHold(
        node, [team = std::move(team)] { return MakeTeam(team); }, ETipPlace::kAsMade);
}
