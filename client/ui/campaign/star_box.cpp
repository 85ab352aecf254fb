/*
 * Draws a chest either as a still picture or as an armature, and picks between them by the stars.
 * UpDataStar turns the numbers into a state, and compares it with the former one to tell a chest
 * that has just been opened from one that was open before. ShowPicture and PlayArmature each hide
 * the other's figure and drop the callback that an earlier movement left.
 */
#include "client/ui/campaign/star_box.h"

#include "client/ui/framework/press.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"

using namespace engine;

namespace {

constexpr Size kBoxSize{145, 80};
constexpr Vec2 kChestPlace{32, 44};

}  // namespace

CStarBox::CStarBox(int index, std::function<void()> onTap)
    : Node(kBoxSize),
      m_index(index),
      m_picture(Put<Sprite>(At(kChestPlace).Scale(0.74f).Z(1), FormatText("decorate_17%d_r.png", index + 1))),
      m_count(Put<Sprite>(At(0, 0).Anchor(kBottomLeft), "decorate_164.png")
                  .Put<CGameUiText>(At(86, 18), "0/0", TextStyle(22, {255, 243, 210}).Outlined())) {
    Put<Sprite>(At(kBoxSize.width - 18, 19).Scale(0.8f), "decorate_12.png");
    MakeButton(*this, std::move(onTap), {0.95f, 10, true});
}

void CStarBox::UpDataStar(int have, int need, bool taken, bool opens, const std::function<void()>& onOpened) {
    m_count.SetText(FormatText("%d/%d", have, need));
    const EState former = m_state;
    // A need of 0 locks the chest whatever else is given. With 3 of 5 stars it is locked, with 5
    // of 5 ready, and once taken it is opened.
    m_state = need == 0 ? kLocked : taken ? kOpened : have >= need ? kReady : kLocked;
    if (m_state == kOpened && opens && former == kReady) {
        if (!PlayArmature("baoxiangdakai")) {
            ShowPicture("s");
            return onOpened();
        }
        // Only after PlayArmature, which clears the callback.
        m_armature->OnMilestone([this, onOpened](Armature::Milestone) {
            ShowPicture("s");
            onOpened();
        });
    } else if (m_state != kReady || !PlayArmature("baoxiangyaohuang")) {
        if (m_state == kOpened && former == kOpened && !m_picture.IsVisible()) return;  // it is still opening
        ShowPicture(m_state == kOpened ? "s" : "r");
    }
}

void CStarBox::ShowPicture(const char* suffix) {
    m_picture.SetFrame(FormatText("decorate_17%d_%s.png", m_index + 1, suffix));
    m_picture.SetVisible(true);
    if (!m_armature) return;
    m_armature->OnMilestone({});
    m_armature->SetVisible(false);
}

bool CStarBox::PlayArmature(const char* movement) {
    if (!m_armature) {
        m_armature = Add(Armature::FromFile(FormatText("res/texiao/baoxiang0%d.ExportJson", m_index + 1)),
                         At(kChestPlace).Scale(0.7f).Z(1));
    }
    if (!m_armature) return false;
    m_picture.SetVisible(false);
    m_armature->SetVisible(true);
    m_armature->OnMilestone({});
    return m_armature->Play(movement);
}
