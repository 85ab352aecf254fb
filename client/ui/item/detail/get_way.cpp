/*
 * Puts a source panel in the middle of a window and closes the window if there is no panel for the
 * item. ShowGetWay and the bookmark both fill it through setItemSource, which first clears the old
 * contents, so the item's id is all that a return needs.
 */
#include "client/ui/framework/windows.h"
#include "client/ui/item/detail/source_panel.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

// Where an item is found, as a window of its own.
class CGameGetWay : public CGameBaseLayer {
public:
    bool init() override {
        CloseUnlessFilled();
        return true;
    }
    bool setItemSource(uint32_t itemId);  // or it closes
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;
    // Only the soul count is brought up to date; the list of sources stays as it was built.
    void OnPlayerChanged() override {
        if (m_panel) m_panel->ShowSouls();
    }

private:
    uint32_t m_itemId = 0;
    CGameSource* m_panel = nullptr;
};

const RegisterWindow<CGameGetWay> window(kFuncGetWay);

bool CGameGetWay::setItemSource(uint32_t itemId) {
    RemoveChildren();
    m_itemId = itemId;
    // The panel's back button closes the window, as there is no earlier item to return to.
    m_panel = Add(CGameSource::Create(itemId, [this] { CloseSoon(); }), At(Middle()));
    if (!m_panel) {
        CloseUI();
        return false;
    }
    SetReturn(&m_panel->Put<Sprite>(At(m_panel->Width() - 14, m_panel->Height() - 14), "button_23.png"));
    return true;
}

std::function<bool(CGameBaseLayer&)> CGameGetWay::Bookmark() const {
    return [itemId = m_itemId](CGameBaseLayer& opened) {
        return dynamic_cast<CGameGetWay&>(opened).setItemSource(itemId);
    };
}

}  // namespace

void ShowGetWay(uint32_t itemId) {
    if (auto* opened = OpenWindow<CGameGetWay>(kFuncGetWay)) opened->setItemSource(itemId);
}
