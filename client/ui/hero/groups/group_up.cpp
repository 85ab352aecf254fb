/*
 * Lets the player stake soul stones on a bond's next level and shows the outcome. A tap on a
 * member's card sends three stones flying to the first free place, and a tap on that place sends
 * them back; the counts, chance and button are worked out again after each. The bag itself isn't
 * touched: the stones are only reserved on screen until the request names them. Events bring the
 * results back, and all but the luck event reload the window with empty places. Member cards are
 * rebuilt on reload, so their indices hold only until then.
 */
#include "client/ui/hero/groups/group_up.h"

#include <algorithm>
#include <array>

#include "client/core/reactions.h"
#include "client/systems/group_client.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/groups/group_texts.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/rims.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/group_table.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kTitle = 2, kBonusNow = 29, kBonusNext = 30, kNeedColor = 32, kNeed = 43,
    kFirstPlace = 33,  // each third place is two tags further
    kRules = 40, kChance = 45, kLuckBar = 48, kLuck = 49, kRaise = 50, kMembers = 51, kCircle = 52, kMessage = 53, kMessageText = 60,
};
// These are looked up inside a member's card, not in the window.
enum MemberTag { kChoose = 54, kStone = 55, kOwned = 57, kRate = 59, kTooFew = 80 };
// clang-format on

constexpr int kPlaceCount = 3;
constexpr int kStonesInAPlace = 3;
constexpr float kFullLuck = 100;
constexpr double kSurely = 100;
constexpr float kTitleWidth = 320;
constexpr float kBonusWidth = 216;
constexpr float kOwnedWidth = 72;

// The player puts soul stones of a group's heroes into three places, three in each: the more they are worth, the
// likelier the group reaches its next level. Failures add to its luck, and full luck makes any attempt succeed.
class CGameGroupUpUI : public CGameBaseLayer {
public:
    bool init() override;

    void ShowGroup(uint16_t groupId);
    void OnPlayerChanged() override { ReloadNum(); }
    void Reload();  // with empty places
    void ReloadLuck();
    void ShowResult(uint16_t groupId, bool success);

private:
    // One for each card shown. The index in m_members is what the card's tap passes to Choose.
    struct SMember {
        uint32_t soulId = 0;
        double rate = 0;  // what one stone adds, in percent
        Ref<Node> card;
    };
    // A place has three states: empty without id and icon, filled with both, and being emptied
    // with an icon but no id. In the last its stones already count as returned, but the place
    // can't be chosen until the icon has landed.
    struct SPlace {
        uint32_t soulId = 0;  // 0 for an empty one
        Ref<Node> icon;
    };

    // Searched at each use instead of being stored, because the groups may change while the window
    // is open. Null without a user or when the group is gone.
    const GroupUserInfo* Group() const { return GetUser() ? CGsGroupMgr::FindGroup(*GetUser(), m_groupId) : nullptr; }
    // The places 0, 1 and 2 have the tags 33, 35 and 37.
    Node& PlaceNode(int place) { return Get(kFirstPlace + 2 * place); }

    void ShowMembers(const GroupUserInfo& group);
    void ShowLevel(const GroupUserInfo& group);
    void ReloadNum();
    double Total() const;
    Vec2 StonePosition(const SMember& member);
    void Choose(int member);
    void Unchoose(int place);
    void Fly(Node& icon, Vec2 target, std::function<void()> then);
    void EmptyPlaces();
    void TouchEvent_Button_UpLevel();

    uint16_t m_groupId = 0;
    std::vector<SMember> m_members;
    std::array<SPlace, kPlaceCount> m_places;
    // True while an icon moves; Choose and Unchoose then ignore taps, so only one icon flies at a
    // time.
    bool m_isFlying = false;
};

// One layer above the list of bonds, from which it can be opened.
const RegisterWindow<CGameGroupUpUI> window(kFuncGroupUp, kAboveBars + 2);

CGameGroupUpUI* Opened() {
    return FindWindow<CGameGroupUpUI>(kFuncGroupUp);
}

const RegisterReactions reactions("group_up", [](CReactions& on) {
    // Only the luck is redrawn, so that the stones the player has placed stay where they are.
    on.Event(CEV_GROUP_LUCK, [] {
        if (Opened()) Opened()->ReloadLuck();
    });
    on.Event(CEV_GROUP_LEVEL, [](int groupId, bool success) {
        if (Opened()) Opened()->ShowResult(static_cast<uint16_t>(groupId), success);
    });
    const auto reload = [] {
        if (Opened()) Opened()->Reload();
    };
    on.Event(CEV_GROUPS_TOLD, reload);
    on.Event(EV_UserCrossDay, reload);  // a new day may take the luck
});

bool CGameGroupUpUI::init() {
    LoadPlist({"res/plist/group.plist"});
    if (!GetUser() || !LoadLayout("res/group_up.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // Makes the message's text fade together with its box.
    Get(kMessage).CascadeOpacity(true);
    Show(kMessage, false);
    // One slow turn in 40 seconds, repeated without end.
    Get(kCircle).Run(act::Forever(act::RotateBy(40, 360)));
    for (int place = 0; place < kPlaceCount; ++place) {
        MakeButton(PlaceNode(place), [this, place] { Unchoose(place); });
    }
    OnTap(kRaise, [this] { TouchEvent_Button_UpLevel(); });

    auto& rules = Get<ScrollView>(kRules);
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setText(LanStringFind("UI_GROUP_TIP_7"), {214, 220, 240}, MyFont, 18, rules.Width(), 4);
    // At least as high as the view, so that a short text stays at the top instead of at the
    // bottom, from where heights are counted.
    rules.SetContentSize({rules.Width(), std::max(rules.Height(), label->Height())});
    rules.Add(label, At(0, rules.ContentSize().height).Anchor(kTopLeft));
    rules.JumpToTop();
    return HasAllWidgets();
}

void CGameGroupUpUI::ShowGroup(uint16_t groupId) {
    m_groupId = groupId;
    Reload();
}

void CGameGroupUpUI::Reload() {
    const GroupUserInfo* group = Group();
    // A group that is gone closes the window, and nothing below may run without it.
    if (!group || !group->row) return CloseUI();
    // Comes first: the numbers below subtract what the places hold, and icons of the previous
    // group would otherwise remain.
    EmptyPlaces();
    SetText(kTitle, LevelText(group->level) + " " + group->row->name);
    FitWidth(Get(kTitle), kTitleWidth);
    ShowLevel(*group);
    ShowMembers(*group);
    ReloadNum();
    ReloadLuck();
}

void CGameGroupUpUI::ShowLevel(const GroupUserInfo& group) {
    // At the max level there is no next value, so both texts show the present one.
    const int next = group.topLevel ? group.attributeValue : CGsGroupMgr::GetGroupAttrAttr(group.id, group.level + 1);
    SetText(kBonusNow, GroupBonusText(group.attributeCode, group.attributeValue));
    SetText(kBonusNext, GroupBonusText(group.attributeCode, next));
    for (const int tag : {kBonusNow, kBonusNext}) FitWidth(Get(tag), kBonusWidth);

    const bool isMet = GroupSystem()->CheckUpLevel(*GetUser(), group) == kGroupOk;
    SetText(kNeed, group.topLevel ? LanStringFind("GROUP_MAX_LEVEL") : GroupNeedText(group.needColor));
    Get(kNeed).SetColor(isMet ? Color{120, 255, 120} : Color{255, 212, 166});
    // The rim appears only below the max level and only if its picture could be set.
    Show(kNeedColor, !group.topLevel && Get<ImageView>(kNeedColor).SetFrame(GetHeadRim(group.needColor, 0)));
}

void CGameGroupUpUI::ShowMembers(const GroupUserInfo& group) {
    Widget& room = Get(kMembers);
    room.RemoveChildren();
    m_members.clear();
    const Ref<Widget> sample = LoadGameLayout("res/group_hero.ExportJson");
    if (!sample) return;

    const float step = sample->Width() + 6;
    // Centres the row. In a room 400 wide, three heroes at a step of 106 leave 41 on the left, and
    // the cards' middles are at 94, 200 and 306.
    const float left = (room.Width() - step * static_cast<float>(group.row->heroIds.size())) / 2;
    for (const int npcId : group.row->heroIds) {
        const SCallHero* call = HeroSystem_Shared()->FindCallHero(npcId);
        // A hero without call data has no soul stone to offer and gets no card; the index counts
        // the cards made, so it still matches m_members.
        if (!call) continue;
        const int index = static_cast<int>(m_members.size());
        const Vec2 middle{left + (index + 0.5f) * step, room.Height() / 2};
        const double rate = CGsGroupMgr::GetGroupSuccessRate(call->soulId, group.level);
        m_members.push_back({call->soulId, rate, sample->Clone()});

        CWidgets card(room.Add(m_members.back().card, At(middle).Anchor(kMiddle)));
        card.Replace(kStone, CGameItemIcon::CreateItemIcon(ItemSystem_Shared()->GetItemBaseClass(call->soulId)));
        // The card shows what a whole place adds: a rate of 4 for one stone appears as 12.
        card.Format(kRate, rate * kStonesInAPlace);
        // Holds an index and not a reference, because m_members may move its elements as it grows.
        card.OnTap(kChoose, [this, index] { Choose(index); });
    }
}

// What the places hold is no longer the bag's to the player's eye.
void CGameGroupUpUI::ReloadNum() {
    const GroupUserInfo* group = Group();
    if (!group) return;
    for (const SMember& member : m_members) {
        const auto holds = [&member](const SPlace& place) { return place.soulId == member.soulId; };
        // The same stone may lie in several places. With 7 in the bag and two places filled, 6 are
        // placed and 1 is left, so the card is marked as short and can't be chosen.
        const int placed = kStonesInAPlace * static_cast<int>(std::count_if(m_places.begin(), m_places.end(), holds));
        const int left = GetUser()->GetBags().GetItemCount(member.soulId) - placed;
        CWidgets card(member.card.Get());
        // The bag may shrink below what is placed, for instance 2 owned with 3 placed; the card
        // then shows 0 instead of -1.
        card.SetText(kOwned, FormatText(LanStringFind("UI_GROUP_TIP_4"), std::max(left, 0)));
        FitWidth(card.Get(kOwned), kOwnedWidth);
        card.Show(kTooFew, left < kStonesInAPlace);
        card.Allow(kChoose, left >= kStonesInAPlace);
    }

    const double total = Total();
    // Full luck makes success certain only once some stones are placed; with empty places the
    // chance is still worked out from a total of 0.
    const bool isSure = group->luck >= kFullLuck && total > 0;
    SetText(kChance, FormatText("%.2f%%", isSure ? kSurely : CGsGroupMgr::GetGroupSuccessRatio(total)));
    auto& raise = Get<ImageView>(kRaise);
    raise.SetFrame(group->topLevel ? "button_82.png" : total > 0 ? "button_79.png" : "button_79_s.png");
    raise.SetEnabled(total > 0 && !group->topLevel);
}

// Adds three stones' worth for each filled place: rates of 4, 4 and 10 give 12 + 12 + 30 = 54. A
// place being emptied has lost its id and no longer counts.
double CGameGroupUpUI::Total() const {
    double total = 0;
    for (const SPlace& place : m_places) {
        for (const SMember& member : m_members) {
            if (place.soulId == member.soulId) total += member.rate * kStonesInAPlace;
        }
    }
    return total;
}

// The cards lie deeper in the tree than the flying icons, which are children of the root, so the
// point goes through world coordinates.
Vec2 CGameGroupUpUI::StonePosition(const SMember& member) {
    const Node& button = CWidgets(member.card.Get()).Get(kChoose);
    return Root()->ToLocal(button.ToWorld(button.Middle()));
}

void CGameGroupUpUI::Choose(int member) {
    const GroupUserInfo* group = Group();
    // Looks for a missing icon and not for id 0, as a place whose stones are still flying back
    // isn't free yet.
    const auto free = std::find_if(m_places.begin(), m_places.end(), [](const SPlace& place) { return !place.icon; });
    // Once the total exceeds 100, further stones are refused; at 96 one more place can still be
    // filled. The count in the bag isn't tested here: ReloadNum has disabled the cards that lack
    // stones.
    if (m_isFlying || !group || group->topLevel || Total() > kSurely || free == m_places.end()) return;

    const SMember& chosen = m_members[member];
    const Ref<CGameItemIcon> icon =
        CGameItemIcon::CreateItemIcon(ItemSystem_Shared()->GetItemBaseClass(chosen.soulId), kStonesInAPlace, true);
    if (!icon) return;
    Root()->Add(icon, At(StonePosition(chosen)).Scale(0.85f).Z(10));
    *free = {chosen.soulId, icon};
    // The place is already filled when the flight starts, so the numbers below include the stones
    // at once.
    Fly(*icon, PlaceNode(static_cast<int>(free - m_places.begin())).Position(), {});
    ReloadNum();
}

void CGameGroupUpUI::Unchoose(int place) {
    SPlace& emptied = m_places[place];
    // Must be found before the id is cleared. An empty place has id 0, which belongs to no member,
    // so its tap ends here.
    const auto owner = std::find_if(m_members.begin(), m_members.end(),
                                    [&emptied](const SMember& member) { return member.soulId == emptied.soulId; });
    if (m_isFlying || owner == m_members.end()) return;
    // Gives the stones back to the counts now, while the icon stays in the place until it has
    // landed.
    emptied.soulId = 0;
    // The reference to the place stays valid during the flight, because m_places is a fixed array
    // inside the window.
    Fly(*emptied.icon, StonePosition(*owner), [&emptied] {
        emptied.icon->Remove();
        emptied = {};
    });
    ReloadNum();
}

void CGameGroupUpUI::Fly(Node& icon, Vec2 target, std::function<void()> then) {
    constexpr float kSeconds = 0.25f;
    m_isFlying = true;
    // The flag is lowered before the callback, and also when there is no callback, as in Choose.
    const auto land = [this, then] {
        m_isFlying = false;
        if (then) then();
    };
    icon.Run(act::Sequence({act::EaseOut(act::MoveTo(kSeconds, target)), act::Call(land)}));
}

void CGameGroupUpUI::EmptyPlaces() {
    for (SPlace& place : m_places) {
        if (place.icon) place.icon->Remove();
        place = {};
    }
    // A removed icon may never land, and without this line no stone could be chosen afterwards.
    m_isFlying = false;
}

void CGameGroupUpUI::ReloadLuck() {
    const GroupUserInfo* group = Group();
    if (!group) return;
    SetText(kLuck, FormatText("%.2f%%", group->luck));
    // Luck runs up to 100, so it serves directly as the bar's percentage.
    Get<LoadingBar>(kLuckBar).SetPercent(group->luck);
}

void CGameGroupUpUI::TouchEvent_Button_UpLevel() {
    const GroupUserInfo* group = Group();
    if (!group || Total() <= 0) return;
    // Success is zero among the results, so the branch is taken only for a refusal, such as a hero
    // below the needed colour.
    if (const EGroupError error = GroupSystem()->CheckUpLevel(*GetUser(), *group)) {
        return ShowGroupError(error, CGsGroupMgr::GetGroupNeedColor(group->id, group->level));
    }
    // Starts with zeros, and an empty place sends 0 in its position.
    std::array<int32_t, kPlaceCount> stones{};
    int64_t price = 0;
    for (int place = 0; place < kPlaceCount; ++place) {
        stones[place] = static_cast<int32_t>(m_places[place].soulId);
        // The price counts stones, not coins: two filled places cost 6.
        if (stones[place] != 0) price += kStonesInAPlace;
    }
    // Copies the group and stones, so what is sent is what was placed at the tap, even if the
    // window changes before the purchase goes through.
    const auto send = [groupId = m_groupId, stones] { GroupSystem()->Send_GroupUpLevel(groupId, stones); };
    Spend(this, {{ECoin::kOther, price}, [price](const CGameUser&) { return price; }, send});
}

void CGameGroupUpUI::ShowResult(uint16_t groupId, bool success) {
    // A result for another group must not empty the places of the one on show.
    if (groupId != m_groupId) return;
    const Ref<Node> alive(this);  // it closes when its group is gone
    Reload();
    SetText(kMessageText, LanStringFind(success ? "UI_GROUP_TIP_14" : "UI_GROUP_TIP_15"));
    Get(kMessageText).SetColor(success ? Color{255, 226, 110} : Color{170, 205, 255});
    Widget& message = Get(kMessage);
    // A second result may arrive while the first message is still running, for 1.75 seconds in
    // all; its old fade and hide would otherwise take the new message away. The fade also leaves
    // the opacity at 0, so it is restored below.
    message.StopActions();
    message.SetVisible(true);
    message.SetOpacity(255);
    message.SetScale(0.3f);
    message.Run(act::Sequence(
        {act::ScaleTo(0.15f, 1.15f), act::ScaleTo(0.1f, 1), act::Wait(1), act::FadeOut(0.5f), act::Hide()}));
    if (!success) return;

    const Node& circle = Get(kCircle);
    // Lies under the stone icons, which have Z 10, and removes itself after 1.1 seconds.
    Sprite& burst = Root()->Put<Sprite>(At(circle.Position()).Z(9).Scale(0.2f), "group_burst.png");
    burst.Run(act::Sequence(
        {act::ScaleTo(0.3f, 1.3f), act::Together({act::RotateBy(0.8f, 60), act::FadeOut(0.8f)}), act::Remove()}));
}

}  // namespace

void ShowGroupUp(uint16_t groupId) {
    // Asks for the group's luck before the window opens. The window starts with the luck known so
    // far, and CEV_GROUP_LUCK redraws it.
    if (GroupSystem()) GroupSystem()->Send_GroupGetLuck(groupId);
    if (auto* opened = OpenWindow<CGameGroupUpUI>(kFuncGroupUp)) opened->ShowGroup(groupId);
}
