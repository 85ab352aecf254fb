/*
 * Builds the panel that lists where an item is found, with its icon, its name and, for soul
 * stones, the number owned and needed. Create chooses one of two classes: items with stages list
 * these, and items without any list their other sources. Build fills the common part and then
 * calls FillList of the chosen class, which copies a sample row for each source. Tapping an open
 * row goes to FollowWay, while a locked stage is just stamped. ShowSouls can run again later,
 * because the panel remembers the item's id.
 */
#include "client/ui/item/detail/source_panel.h"

#include <algorithm>

#include "client/core/fonts.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/item/detail/follow_way.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // Tags repeat where the parents differ: kSoulsOwned is looked up within kSouls, and kStamp
    // within a row, so they don't clash with kList and kName.
    kIcon = 4, kName = 2,
    kSouls = 15, kSoulsCaption = 6, kSoulsOwned = 16, kSoulsNeeded = 17,
    kList = 16, kBack = 7, kBackCaption = 8,
    kStageSample = 20, kStagePicture = 21, kChapterName = 22, kStageName = 23, kStageState = 24, kEliteMark = 25,
    kWaySample = 30, kWayPicture = 31, kWayText = 32,
    kNoteHeading = 40,
    kStamp = 2,
};
// clang-format on

constexpr float kNameWidth = 232;
constexpr SPress kRowPress{0.96f};

const SNpc* HeroOfSoul(const CItemBaseClass& item) {
    const SCallHero* call = HeroSystem_Shared()->FindCalllHeroWithSoulId(item.id);
    return call ? ResFindNpc(call->id) : nullptr;
}

// Some items' names already contain the hero whose soul they hold. For the others the hero's name is added.
std::string GetDisName(const CItemBaseClass& item) {
    const SNpc* hero = item.GetBagType() == kBagSoulStones ? HeroOfSoul(item) : nullptr;
    if (!hero || item.name.find(hero->name) != std::string::npos) return item.name;
    return item.name + hero->name;
}

// To summon the hero, or for the next star. 0 when the hero has the last one.
int CountSoulsNeeded(const CGameUser& user, uint32_t soulId) {
    // An item that summons nobody needs 0. A hero the player lacks costs the soulCount of the
    // summons; one already owned costs what the next star does.
    const SCallHero* call = HeroSystem_Shared()->FindCalllHeroWithSoulId(soulId);
    if (!call) return 0;
    const CGameNpc* hero = user.GetHeroes().FindHeroByIndex(call->id);
    return hero ? HeroSystem_Shared()->CountSoulsForNextStar(*hero) : call->soulCount;
}

// All stages in needFinish must be finished. Ids of 0 or less are empty places and count as met,
// so a stage without conditions is open.
bool IsOpen(const UserBattle& record, const SNodeInfo& stage) {
    return std::all_of(stage.needFinish.begin(), stage.needFinish.end(),
                       [&record](int32_t id) { return id <= 0 || record.IsFinishSubBattle(id); });
}

// Asks the pull-down menu for its tasks entry; without a HUD there are no tasks to go to.
bool HasTasks() {
    return Hud() && Hud()->PullDown().GetPull(kFuncTasks);
}

// The stages that drop an item: those that can be played now, the played out, the locked; of each the last first.
class CGameItemSource : public CGameSource {
    void FillList(const CItemBaseClass& item) override;
    void AddStage(const CGameUser& user, const SNodeInfo& stage);

    const SheetHold m_stagePictures{"res/plist/new_selectbattle.plist"};
};

void CGameItemSource::FillList(const CItemBaseClass& item) {
    std::vector<const SNodeInfo*> stages;
    for (auto id = item.battleIds.rbegin(); id != item.battleIds.rend(); ++id) {
        const SNodeInfo* stage = BattleSystem_Shared() ? BattleSystem_Shared()->FindSubBattleInfo(*id) : nullptr;
        // Stages without a chapter are left out, because AddStage reads the chapter's name and
        // difficulty.
        if (stage && stage->chapter) stages.push_back(stage);
    }
    const auto rank = [](const SNodeInfo* stage) {
        UserBattle& record = GetUser()->GetBattle();
        const bool hasPlays = record.CheckSubBattlePlayCount(stage->id, stage->fightNum);  // its day may be over
        return !IsOpen(record, *stage) ? 2 : hasPlays ? 0 : 1;
    };
    // The sort must be stable to keep the reversed order within a rank. With stages 1, 2 and 3, of
    // which 2 is locked and 3 played out, the list starts as 3, 2, 1 and ends as 1, 3, 2.
    std::stable_sort(stages.begin(), stages.end(),
                     [&rank](const SNodeInfo* a, const SNodeInfo* b) { return rank(a) < rank(b); });
    for (const SNodeInfo* stage : stages) AddStage(*GetUser(), *stage);
}

void ShowPicture(Node& place, const std::string& frame, bool isBright) {
    const Ref<ImageView> picture = ImageView::FromFrame(frame);
    if (!picture) return;
    picture->SetBright(isBright);
    const Size size = picture->GetSize();
    // The smaller ratio makes the whole picture fit: one of 240 x 200 in a place of 120 x 80 is
    // scaled by 0.4, not 0.5.
    place.Add(picture, At(place.Middle()).Scale(std::min(place.Width() / size.width, place.Height() / size.height)));
}

// The name leaves room for the mark at the other end of its line.
void FitBeside(CWidgets& row, int name, int mark) {
    constexpr float kGap = 8;
    const Widget& right = row.Get(mark);
    // The mark's position is its right edge. At x = 400 with a width of 60, the name must end at
    // 332, so a name that starts at 100 may be 232 wide; beside a hidden mark it may reach 400.
    const float end = right.Position().x - (right.IsVisible() ? right.Width() + kGap : 0);
    FitWidth(row.Get(name), end - row.Get(name).Position().x);
}

void StampAsClosed(Node& row) {
    // Further taps are ignored while the stamp is there. It removes itself after 0.7 seconds, and
    // then a tap brings it back.
    if (row.Child(kStamp)) return;
    constexpr float kShown = 0.5f;
    constexpr float kFade = 0.2f;
    auto& stamp = row.Put<Sprite>(At(row.Middle()).Z(kStamp).Tag(kStamp), "font_295.png");
    stamp.Run(act::Sequence({act::Wait(kShown), act::FadeOut(kFade), act::Remove()}));
}

void CGameItemSource::AddStage(const CGameUser& user, const SNodeInfo& stage) {
    constexpr Color kClosedColor{170, 170, 170};
    const UserBattle& record = user.GetBattle();
    const bool isOpen = IsOpen(record, stage);
    const bool isElite = stage.chapter->diff == kDiffElite;

    CWidgets row = AddRow(kStageSample);
    ShowPicture(row.Get(kStagePicture), stage.curOpenPicture, isOpen);
    row.SetText(kChapterName, stage.chapter->name);
    row.SetText(kStageName, stage.name);
    row.Show(kEliteMark, isElite);
    if (!isOpen) {
        row.SetText(kStageState, LanStringFind("NOT_OPEN_BATTLE"));
        row.Get(kStageState).SetColor(kClosedColor);
    } else if (isElite && stage.fightNum > 0) {
        // With 3 plays a day and 1 used this reads "(2/3)". The lower bound keeps a count above
        // the limit from showing a negative number.
        const int left = std::max(0, stage.fightNum - record.GetPlayBattlCount(stage.id));
        row.SetText(kStageState, FormatText("(%d/%d)", left, stage.fightNum));
    }
    // The widths depend on the texts and on whether the marks are visible, so this has to follow
    // all of the above.
    FitBeside(row, kChapterName, kStageState);
    FitBeside(row, kStageName, kEliteMark);

    auto& plate = dynamic_cast<Widget&>(*row.Root());
    plate.SetBright(isOpen);
    // Locked stages are buttons too, so that a tap gets an answer. The reference to the plate
    // holds as long as the button, which is the plate itself; the stage's id is copied.
    MakeButton(
        plate,
        [this, &plate, isOpen, id = stage.id] {
            if (isOpen) {
                FollowWay(*this, kWayCampaign, id);
            } else {
                StampAsClosed(plate);
            }
        },
        kRowPress);
}

// All other sources of an item. Those that lead nowhere are at the bottom.
class CGameOtherSource : public CGameSource {
    void FillList(const CItemBaseClass& item) override;
    void AddWay(const CItemBaseClass& item, size_t index);
};

// Notes are put off by index and added after the loop, under a heading that appears only if there
// are some. Sources that are tasks are dropped while the player has no tasks entry.
void CGameOtherSource::FillList(const CItemBaseClass& item) {
    std::vector<size_t> notes;
    for (size_t i = 0; i < item.otherSources.size(); ++i) {
        if (item.otherSources[i] == kWayNote) {
            notes.push_back(i);
        } else if (item.otherSources[i] != kWayTasks || HasTasks()) {
            AddWay(item, i);
        }
    }
    if (!notes.empty()) AddRow(kNoteHeading);
    for (const size_t note : notes) AddWay(item, note);
}

// The index applies to three lists at once, the kinds, icons and texts, which must therefore have
// the same length and order.
void CGameOtherSource::AddWay(const CItemBaseClass& item, size_t index) {
    CWidgets row = AddRow(kWaySample);
    row.Get<ImageView>(kWayPicture).SetFrame(item.otherSourceIcons[index]);
    row.SetText(kWayText, item.otherSourceTexts[index]);
    const int way = item.otherSources[index];
    // A note stays a plain row without a button.
    if (way != kWayNote)
        MakeButton(
            *row.Root(), [this, way] { FollowWay(*this, way); }, kRowPress);
}

}  // namespace

// The middle is the anchor for a panel that stands alone in a window; CItemOrigin asks for the
// bottom left instead.
CGameSource::CGameSource() : m_sheet("res/plist/item_detail.plist"), m_words(GetFontPath() + "item_detail.plist") {
    SetAnchor(kMiddle);
}

Ref<CGameSource> CGameSource::Create(uint32_t itemId, std::function<void()> onBack, const char* backKey) {
    const CItemBaseClass* item = ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(itemId) : nullptr;
    if (!item || !GetUser()) return nullptr;
    Ref<CGameSource> panel;
    // An item with stages lists nothing else, even if it has other sources as well.
    if (item->battleIds.empty()) {
        panel = create<CGameOtherSource>();
    } else {
        panel = create<CGameItemSource>();
    }
    // Build runs on the finished object because it calls FillList, which is virtual and wouldn't
    // reach the derived class from the constructor.
    if (!panel->Build(*item)) return nullptr;
    panel->OnTap(kBack, std::move(onBack));
    panel->SetText(kBackCaption, LanStringFind(backKey));
    return panel;
}

bool CGameSource::Build(const CItemBaseClass& item) {
    SetRoot(Add(LoadGameLayout("res/getway.ExportJson")));
    if (!Root()) return false;
    SetSize(Root()->GetSize());
    Replace(kIcon, CGameItemIcon::CreateItemIcon(&item));
    SetText(kName, GetDisName(item));
    FitWidth(Get(kName), kNameWidth);
    // Has to be set before ShowSouls, which finds the item by this id.
    m_itemId = item.id;
    ShowSouls();
    FillList(item);
    return HasAllWidgets();
}

// Updates the soul line in place and leaves the list alone, so a window can call it whenever the
// player changes. Without the item or a user, nothing is touched.
void CGameSource::ShowSouls() {
    const CItemBaseClass* item = ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(m_itemId) : nullptr;
    if (!item || !GetUser()) return;
    const int needed = item->GetBagType() == kBagSoulStones ? CountSoulsNeeded(*GetUser(), m_itemId) : 0;
    Show(kSouls, needed > 0);
    // With no soul line below it, the name moves to the height of the icon's centre. That is so
    // for other kinds of items and for a hero with the last star.
    if (needed == 0) Get(kName).SetY(Get(kIcon).Position().y);
    const int owned = GetUser()->GetBags().GetItemCount(m_itemId);
    SetText({kSouls, kSoulsOwned}, FormatText("%'d", owned));
    Get({kSouls, kSoulsOwned}).SetColor(CountColor(owned, needed));
    SetText({kSouls, kSoulsNeeded}, FormatText("/%'d", needed));
    // The three texts are set in a row again, as their widths change with the numbers: widths of
    // 50 and 30 put the second at 50 and the third at 80.
    float x = 0;
    for (const int tag : {kSoulsCaption, kSoulsOwned, kSoulsNeeded}) {
        Widget& part = Get({kSouls, tag});
        part.SetX(x);
        x += part.Width();
    }
}

// Copies a sample to the end of the list. The result looks up tags within the new row, so the same
// tags work for each copy.
CWidgets CGameSource::AddRow(int sample) {
    const Ref<Widget> row = Get(sample).Clone();
    row->SetVisible(true);
    return CWidgets(Get<ListView>(kList).Append(row));
}
