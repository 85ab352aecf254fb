/*
 * Shows an opponent in a popup over the calling window. ShowRival creates it, so that init loads
 * the layout, and then hands the whole SRival to Fill, which sets the texts, the fighters and the
 * button. A touch closes the popup; the button closes it too and then runs the caller's action.
 */
#include "client/ui/modes/rival_popup.h"

#include <utility>

#include "client/ui/kit/head_marks.h"
#include "common/data/language.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kHead = 17, kName = 19, kFight = 20, kLevel = 22, kAside = 26 };

constexpr int kInFront = 20;
constexpr float kButtonRoom = 60;  // the button stands beside the panel
constexpr Vec2 kFirstFighter{73, 102};
constexpr float kFighterGap = 104;
constexpr float kFighterScale = 0.9f;
constexpr float kNameWidth = 240;
constexpr float kAsideGap = 12;

class CGameBabelEnemyUI : public CGameBaseLayer {
public:
    bool init() override;
    void Fill(SRival rival);

protected:
    void addListener() override {
        SwallowTouches().ended = [this](Touch&) { CloseUI(); };
    }
};

bool CGameBabelEnemyUI::init() {
    LoadPlist({"res/plist/lineup.plist", "res/plist/rival.plist"});
    if (!LoadLayout("res/babel_enemy.ExportJson")) return false;
    Root()->SetPosition(Middle() - Vec2{kButtonRoom, 0});
    return true;
}

void CGameBabelEnemyUI::Fill(SRival rival) {
    Get<ImageView>(kHead).SetFrame(rival.picture);
    SetText(kLevel, std::to_string(rival.level));
    SetText(kName, rival.name);
    FitWidth(Get(kName), kNameWidth);
    SetText(kAside, rival.aside);
    Get(kAside).SetColor(rival.asideColor);
    // The name must be fitted before this line, since the text behind it starts at the name's
    // right edge. That text then gets the width left on the panel, less the same gap of 12.
    Get(kAside).SetX(Get(kName).Box().Right() + kAsideGap);
    FitWidth(Get(kAside), Root()->Width() - Get(kAside).Position().x - kAsideGap);

    for (size_t place = 0; place < rival.fighters.size(); ++place) {
        const SRival::SFighter& fighter = rival.fighters[place];
        if (!fighter.head) continue;
        // The position depends on the index, so a place without a head stays open instead of being
        // filled by the next fighter. The third one stands at x = 73 + 2 * 104 = 281.
        const Vec2 position = kFirstFighter + Vec2{kFighterGap * static_cast<float>(place), 0};
        Node* head = Root()->Add(fighter.head, At(position).Scale(kFighterScale));
        // Without a state the head stays plain. A fallen fighter gets the mask in place of the
        // bars, not both.
        if (!fighter.state) continue;
        if (fighter.state->dead) {
            PutHeadMask(*head, "UI_BABEL_DEAD");
        } else {
            PutHeadBars(*head, fighter.state->hpRate, fighter.state->fury, kBarsBelow);
        }
    }

    // Has to come before the action is moved into the tap handler below, which may leave it empty.
    // Hiding the button also keeps an empty function from being called, which would throw.
    Show(kFight, rival.onFight != nullptr);
    Get<ImageView>(kFight).SetFrame(rival.buttonFrame);
    OnTap(kFight, [this, onFight = std::move(rival.onFight)] {
        CloseSoon();
        onFight();
    });
}

}  // namespace

void ShowRival(CGameBaseLayer& parent, SRival rival) {
    if (auto* popup = parent.Add(create<CGameBabelEnemyUI>(), kInFront)) popup->Fill(std::move(rival));
}
