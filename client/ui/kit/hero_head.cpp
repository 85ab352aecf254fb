/*
 * Builds portraits in layers: the base head puts picture, rim and stars under tags that double as
 * their z, and the derived heads add a level badge and a name on top. Later calls such as Shrink
 * or SetColorMask find the parts again by tag and skip those that are absent. Each rebuild removes
 * all children and takes the picture's size, so plate, badge and name have to be added after it.
 * The free functions at the end turn job, quality and star numbers into icons, colours and rows of
 * stars.
 */
#include "client/ui/kit/hero_head.h"

#include <algorithm>

#include "client/ui/framework/widgets.h"
#include "client/ui/kit/rims.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

struct SJobIcons {
    const char* plain;
    const char* badge;
};

// Row 0 belongs to job 1, since both lookups subtract 1; the order of the rows is therefore fixed.
constexpr SJobIcons kJobIcons[] = {
    {"saber.png", "decorate_156.png"},     {"lancer.png", "decorate_160.png"}, {"archer.png", "decorate_161.png"},
    {"rider.png", "decorate_159.png"},     {"caster.png", "decorate_158.png"}, {"assassin.png", "decorate_155.png"},
    {"berserker.png", "decorate_157.png"},
};

constexpr Color kQualityColors[] = {{200, 194, 181}, {69, 220, 67}, {67, 239, 255}, {233, 67, 255}, {255, 195, 67}};

// Falls back to the first row for an index out of range, so job 0 or 8 gives the icons of job 1,
// and an unknown quality the first colour. The index has 64 bits so that subtracting 1 from the
// smallest int can't overflow.
template <class Row, size_t kCount>
const Row& RowOrFirst(const Row (&rows)[kCount], int64_t index) {
    return rows[index >= 0 && index < int64_t{kCount} ? index : 0];
}

Placement Layered(Vec2 position, int tag) {
    return At(position).Z(tag).Tag(tag);
}

}  // namespace

Ref<CHeroHead> CHeroHead::CreateHead(std::string_view picture, int colorLevel, int camp, bool plate) {
    // The int 0 selects the overload with stars; a bool here would make this function call itself
    // without end.
    const Ref<CHeroHead> head = CreateHead(picture, colorLevel, camp, 0);
    if (plate) head->AddBaseMap();
    return head;
}

Ref<CHeroHead> CHeroHead::CreateHead(std::string_view picture, int colorLevel, int camp, int stars) {
    const Ref<CHeroHead> head = create<CHeroHead>();
    head->Overloaded(picture, colorLevel, camp, stars);
    return head;
}

void CHeroHead::Overloaded(std::string_view picture, int colorLevel, int camp, int stars) {
    Frame frame = FindFrame(picture);
    if (!frame) frame = FindFrame("head1000.png");
    RemoveChildren();
    SetSize(frame.GetSize());
    Put<Sprite>(Layered(Middle(), kPictureTag), frame);
    Put<Sprite>(Layered(Middle(), kRimTag), FindFrame(GetHeadRim(colorLevel, camp)));
    if (const Ref<Node> row = CreateStartNode(stars, -6)) {
        Add(row, Layered({Width() / 2, row->Height() / 2 - 5}, kStarsTag));
    }
}

void CHeroHead::AddBaseMap() {
    if (!Child(kPlateTag)) Put<Sprite>(Layered({Width() / 2, 0}, kPlateTag).Scale(0.8333f), "decorate_17.png");
}

void CHeroHead::SetColorMask(Color color) {
    for (const int tag : {kPictureTag, kRimTag}) {
        if (Node* sprite = Child(tag)) sprite->SetColor(color);
    }
}

Ref<CStarLvHead> CStarLvHead::CreateHead(const CGameNpc& hero, bool plate) {
    const Ref<CStarLvHead> head = create<CStarLvHead>();
    head->Build(hero, plate);
    return head;
}

Ref<CStarLvHead> CStarLvHead::CreateHead(std::string_view picture, int colorLevel, int camp, int stars, int level,
                                         bool plate) {
    const Ref<CStarLvHead> head = create<CStarLvHead>();
    head->Build(picture, colorLevel, camp, stars, level, plate);
    return head;
}

void CStarLvHead::Build(const CGameNpc& hero, bool plate) {
    const SNpc* npc = hero.GetNpcInfo();
    Build(npc ? npc->head : "", hero.data.colorLevel, npc ? npc->campType : 0, hero.data.starLevel, hero.GetLevel(),
          plate);
}

void CStarLvHead::Build(std::string_view picture, int colorLevel, int camp, int stars, int level, bool plate) {
    CHeroHead::Overloaded(picture, colorLevel, camp, stars);
    if (plate) AddBaseMap();
    AddBadge(level, 8);
}

// The plate goes with the other children and isn't put back. The badge then sits right on the
// corner, where Build moves it in by 8.
void CStarLvHead::Overloaded(std::string_view picture, int colorLevel, int camp, int stars, int level) {
    CHeroHead::Overloaded(picture, colorLevel, camp, stars);
    AddBadge(level, 0);
}

void CStarLvHead::AddBadge(int level, float inset) {
    auto& badge = Put<Sprite>(Layered({Width() - inset, inset}, kBadgeTag), "ui_12.png");
    // The previous text is no longer a child after a rebuild, so the reference has to be set anew
    // before setLevel writes through it.
    m_levelText = &badge.Put<CGameUiText>(At(badge.Middle()), "", TextStyle(24).Outlined());
    setLevel(level);
    MakeRoomForBadge();
}

// The stars give way, or the badge would hide the last of them.
void CStarLvHead::MakeRoomForBadge() {
    // The row may reach from -4 to 4 past the badge's left edge. With that edge at 70, end is 74
    // and the row gets at most 78; at that width its middle moves to 35. A short row of 30 stays
    // centred in a head of 100, as 74 - 15 = 59 lies beyond 50.
    constexpr float kOverhang = 4;
    Node* row = Child(kStarsTag);
    if (!row) return;
    const float end = Child(kBadgeTag)->Box().x + kOverhang;
    FitWidth(*row, end + kOverhang);
    row->SetX(std::min(row->Position().x, end - row->Box().width / 2));
}

void CStarLvHead::Shrink(float scale) {
    constexpr float kReadable = 0.7f;
    SetScale(scale);
    Node* badge = Child(kBadgeTag);
    if (!badge || scale >= kReadable) return;
    // Undoes part of the head's scale: at 0.5 the badge gets 1.4, which makes 0.7 in total. The
    // stars are fitted afterwards because the larger badge reaches further left.
    badge->SetScale(kReadable / scale);
    MakeRoomForBadge();
}

void CStarLvHead::HideLevel() {
    if (Node* badge = Child(kBadgeTag)) badge->SetVisible(false);
    if (Node* row = Child(kStarsTag)) {
        FitWidth(*row, Width());
        row->SetX(Width() / 2);
    }
}

void CStarLvHead::SetName(std::string name, Vec2 position, float fontSize) {
    Put<CGameUiText>(At(position).Z(kBadgeTag), std::move(name), TextStyle(fontSize, {214, 186, 161}));
}

void CStarLvHead::setLevel(int level) {
    constexpr float kRoomInBadge = 28;
    // Leaves m_level alone too, so getLevel answers 0 until a badge has been built.
    if (!m_levelText) return;
    m_level = level;
    m_levelText->SetText(std::to_string(level));
    FitWidth(*m_levelText, kRoomInBadge);
}

Ref<CLineUpHead> CLineUpHead::CreateHead(const CGameNpc& hero, bool plate) {
    const Ref<CLineUpHead> head = create<CLineUpHead>();
    head->Build(hero, plate);
    if (hero.GetNpcInfo()) head->Show(*hero.GetNpcInfo());
    return head;
}

Ref<CLineUpHead> CLineUpHead::CreateHead(const SNpc& npc, std::string_view picture, int colorLevel, int camp, int stars,
                                         int level, bool plate) {
    const Ref<CLineUpHead> head = create<CLineUpHead>();
    head->Build(picture, colorLevel, camp, stars, level, plate);
    head->Show(npc);
    return head;
}

void CLineUpHead::Show(const SNpc& npc) {
    const Placement top = At(Width() / 2, Height() - 5).Anchor(kTop).Z(1000);
    FitWidth(Put<CGameUiText>(top, npc.name, TextStyle(22).Outlined()), Width());
}

Ref<Node> CreateNameNode(const CGameNpc& hero, float fontSize) {
    int step = 0;
    // GetColor also fills step, so it has to run before step is tested below.
    const Color color = NpcColorToColor(hero.GetColor(&step));
    const auto text = [fontSize](std::string words, Color letters) -> Ref<Text> {
        return create<CGameUiText>(std::move(words), TextStyle(fontSize, letters).Outlined());
    };
    const SNpc* npc = hero.GetNpcInfo();
    return CreateSecLabel(text(npc ? npc->name : "", kWhite),
                          step > 0 ? text(FormatText(" +%d", step), color) : nullptr);
}

Ref<Node> CreateStartNode(int stars, float gap) {
    if (stars <= 0) return nullptr;
    const Frame star = FindFrame("decorate_96.png");
    const float step = star.area.width + gap;
    // The gap follows each star but the last: 3 stars of width 30 with gap -6 stand 24 apart and
    // take 3 * 24 + 6 = 78. A negative gap makes them overlap.
    const Ref<Node> row = create<Node>(Size{stars * step - gap, star.area.height});
    row->SetAnchor(kMiddle);
    for (int i = 0; i < stars; ++i) row->Put<Sprite>(At(i * step, 0).Anchor(kBottomLeft), star);
    return row;
}

const char* GetJobIcon(int job) {
    return RowOrFirst(kJobIcons, int64_t{job} - 1).plain;
}

const char* GetRoleJobIcon(int job) {
    return RowOrFirst(kJobIcons, int64_t{job} - 1).badge;
}

Color NpcColorToColor(int color) {
    return RowOrFirst(kQualityColors, color);
}
