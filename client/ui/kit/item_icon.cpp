/*
 * Assembles an item's icon from a picture and a rim found in the loaded sheets, with an optional
 * count. Build does the work for both factories and both updates; it clears the icon first, so a
 * failed update leaves it empty. Whatever lies over the icon, such as a count, has to be added
 * after Build, and setItemCount makes a count on demand when there is none.
 */
#include "client/ui/kit/item_icon.h"

#include <algorithm>
#include <array>

#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/rims.h"
#include "client/ui/kit/ui_text.h"
#include "common/model/item/item_tables.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr int kPlainColor = 1;
// Kept free at both sides: a rim 100 wide leaves 92, so a picture of 115 is scaled by 0.8 and one
// of 80 keeps its size.
constexpr float kRimOverhang = 4;
constexpr float kCountMargin = 5;

// A picture without its top right and bottom left corners. It is drawn as a hexagon, because a shader would cost a
// draw call for each fragment in the bag.
class CBevelledPicture : public Sprite {
public:
    using Sprite::Sprite;

private:
    void draw(Canvas& canvas, const Paint& paint) const override {
        constexpr float kKept = 0.69f;  // of each side
        // The points go round the outline in order, and the shape is convex, as a fan from its
        // first corner needs. At 100 a side the top right cut runs from (100, 69) to (69, 100).
        constexpr std::array<Vec2, 6> kOutline{
            {{0, 1}, {0, 1 - kKept}, {1 - kKept, 0}, {1, 0}, {1, kKept}, {kKept, 1}}};
        const Rect uv = GetFrame().Uv();
        std::array<Corner, kOutline.size()> corners;
        for (size_t i = 0; i < corners.size(); ++i) {
            // Heights grow upwards in the node but downwards in the texture, hence 1 - y.
            corners[i] = {GetSize().At(kOutline[i]), uv.At({kOutline[i].x, 1 - kOutline[i].y})};
        }
        canvas.Fan(paint, GetFrame().texture.Get(), corners.data(), corners.size());
    }
};

bool IsFragment(const CItemBaseClass& item) {
    const EITEM_BAG_TYPE page = item.GetBagType();
    return page == kBagSoulStones || page == kBagScrollChips || page == kBagEquipmentChips;
}

}  // namespace

Ref<CGameItemIcon> CGameItemIcon::CreateItemIcon(const CItemBaseClass* item, int count, bool countInside) {
    const Ref<CGameItemIcon> icon = create<CGameItemIcon>();
    return icon->upDateIcon(item, count, countInside) ? icon : nullptr;
}

Ref<CGameItemIcon> CGameItemIcon::CreateItemDefault(const CItemBaseClass* item) {
    const Ref<CGameItemIcon> icon = create<CGameItemIcon>();
    return icon->upDateDefaultIcon(item) ? icon : nullptr;
}

bool CGameItemIcon::upDateIcon(const CItemBaseClass* item, int count, bool countInside) {
    if (!Build(item, true)) return false;
    if (count <= 1) return true;
    if (countInside) {
        m_count = &PutIconCount(*this, count);
    } else {
        const Placement beside = At(Width() + kCountMargin, 14).Anchor(kLeft);
        m_count = &Put<CGameUiText>(beside, FormatText("x%'d", count), TextStyle(30).Outlined());
    }
    return true;
}

bool CGameItemIcon::upDateDefaultIcon(const CItemBaseClass* item) {
    return Build(item, false);
}

bool CGameItemIcon::Build(const CItemBaseClass* item, bool owned) {
    RemoveChildren();
    // The old text is no longer a child; with null here, setItemCount makes a new one instead of
    // writing to it.
    m_count = nullptr;
    if (!item) return false;

    const Frame picture = FindFrame(item->icon);
    // A fragment keeps the rim of its own colour either way; a whole item that isn't owned gets
    // the plain one.
    const Frame rim =
        FindFrame(IsFragment(*item) ? GetBevelItemRim(item->defaultColor, item->campType)
                                    : GetItemRim(owned ? item->defaultColor : kPlainColor, item->campType));
    if (!picture || !rim) return false;

    SetSize(rim.GetSize());
    // A soul stone shows its hero's head, which is larger than an item's picture.
    const Placement inRim = At(Middle()).Scale(std::min(1.f, (Width() - 2 * kRimOverhang) / picture.area.width));
    if (IsFragment(*item)) {
        Put<CBevelledPicture>(inRim, picture);
    } else {
        Put<ImageView>(inRim.Tag(kPictureTag), picture).SetBright(owned);
    }
    Put<Sprite>(At(Middle()), rim);
    return true;
}

void CGameItemIcon::setItemCount(int owned, int chosen) {
    constexpr Color kChosenColor{50, 255, 50};
    constexpr int kChosenZ = 101;  // over a window's mark of choice
    if (!m_count) m_count = &PutIconCount(*this, owned);
    if (chosen > owned) return;

    // With 10 owned, 3 chosen gives a green "3/10" and 0 chosen a white "10". A single item that
    // isn't chosen shows no number.
    m_count->SetVisible(chosen > 0 || owned > 1);
    m_count->SetText(chosen > 0 ? FormatText("%d/%d", chosen, owned) : FormatText("%'d", owned));
    m_count->SetColor(chosen > 0 ? kChosenColor : kWhite);
    if (chosen > 0) m_count->SetZ(kChosenZ);
    FitWidth(*m_count, Width() - 2 * kCountMargin);
}

void CGameItemIcon::showUnlook(bool shown) {
    SetRedDot(*this, shown);
}

Text& PutIconCount(Node& icon, int count) {
    // Anchored at its right, so longer numbers grow to the left, up to the same margin there: 90
    // of an icon 100 wide.
    const Placement corner = At(icon.Width() - kCountMargin, 10).Anchor(kBottomRight);
    Text& text = icon.Put<CGameUiText>(corner, FormatText("%'d", count), TextStyle(26).Outlined());
    FitWidth(text, icon.Width() - 2 * kCountMargin);
    return text;
}
