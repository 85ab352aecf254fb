/*
 * Lets the player pick one of four pictures and sends the camp it stands for to the server. A tap
 * on a picture only moves the frame and notes the choice; the OK button sends it. The panel is
 * added to the map under a fixed tag, by which a second one is prevented and the first is found
 * again for closing.
 */
#include "client/ui/camp_war/join.h"

#include "client/systems/camp_war_client.h"
#include "client/ui/framework/base_layer.h"

using namespace engine;

namespace {

enum WidgetTag { kOk = 5, kFirstPicture = 8, kLastPicture = 11, kFrame = 159 };

constexpr int kPanelTag = 179900;
constexpr int kBehindReturn = 50;

class CJoinPanel : public CGameBaseLayer {
public:
    CJoinPanel() : CGameBaseLayer(150) {}
    bool init() override;

private:
    void TouchEvent_ChooseCamp(int tag);
    void TouchEvent_SendChooseCamp() const;

    int m_chosen = kFirstPicture;
};

bool CJoinPanel::init() {
    if (!LoadLayout("res/herosWar_selectCountry.ExportJson")) return false;
    for (int tag = kFirstPicture; tag <= kLastPicture; ++tag) {
        OnTap(tag, [this, tag] { TouchEvent_ChooseCamp(tag); });
    }
    OnTap(kOk, [this] { TouchEvent_SendChooseCamp(); });
    TouchEvent_ChooseCamp(m_chosen);
    return HasAllWidgets();
}

void CJoinPanel::TouchEvent_ChooseCamp(int tag) {
    m_chosen = tag;
    Get(kFrame).SetX(Get(tag).Position().x - Get(kFrame).Width() / 2);
}

// The last picture means any camp, which is 0.
void CJoinPanel::TouchEvent_SendChooseCamp() const {
    constexpr int kChoices = kCamps + 1;
    if (CampWarSystem()) {
        // Pictures 8, 9 and 10 give camps 1, 2 and 3; picture 11 gives 4 % 4 = 0.
        CampWarSystem()->Send_JoinCamp(static_cast<uint8_t>((m_chosen - kFirstPicture + 1) % kChoices));
    }
}

}  // namespace

void OpenJoinPanel(Node& map) {
    if (!map.Child(kPanelTag)) map.Add(create<CJoinPanel>(), kBehindReturn, kPanelTag);
}

void CloseJoinPanel(Node& map) {
    map.RemoveChild(kPanelTag);
}
