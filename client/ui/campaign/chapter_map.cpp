/*
 * Runs the window in which the player pages through chapters, enters stages and opens star chests.
 * Tabs, page buttons and ShowStageOnMap settle a difficulty and a chapter; LoadSelectMap then
 * loads that chapter's land, and UpDataNow paints the player's progress on it. When the user's
 * data change, UpDataNow alone runs, on the land already loaded, so it has to be repeatable. A tap
 * on a chest sends a request, and the grant comes back later as an event.
 */
#include "client/ui/campaign/chapter_map.h"

#include <algorithm>
#include <array>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/systems/family_client.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/campaign/star_box.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/kit/ui_text.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kPrevious = 1, kNext = 2, kGeneralTab = 3, kEliteTab = 4,
    kLand = 91, kTitle = 92, kTabs = 93, kMarker = 95,
    // kFirstStage has the same value as kPrevious, so these tags must be looked up from the land's
    // root and not from the window. Slot 2 has its image at tag 3 and its trail at 10003.
    kFirstStage = 1, kFirstTrail = 10001,  // on a chapter's land
    kArrow = 321,
};
// clang-format on

constexpr int kDifficulties = 2;
constexpr float kTitleWidth = 200;
constexpr float kPlateEnds = 28;
constexpr Color kOtherTab{130, 130, 130};

int ClientSetting(const char* section, const char* key) {
    return App()->Config().game[section][key];
}

// Empty when the chapter has no such chest, its reward has no row, or the battle system is
// missing; AddGetStarItemLayer then shows no popup.
std::vector<SReward> ContentOf(const SSection& chapter, unsigned chest) {
    const SStarGet* row = chest < chapter.starGet.size() && BattleSystem()
                              ? BattleSystem()->FindStarItemGetInfo(chapter.starGet[chest].rewardId)
                              : nullptr;
    return row ? row->Rewards() : std::vector<SReward>();
}

// The campaign's map: a land for each chapter, with its stages along a road, and three chests for its stars.
class CGameBattleSelect : public CGameBaseLayer {
public:
    bool init() override;

    void JumpTOIdx(int32_t stageId, bool withArrow);
    void OpenChest(uint32_t chapterId, unsigned chest);  // the server has granted it
    void UpDataNow();

private:
    const SSection* Chapter() const;
    const SSection* Neighbour(int step) const;  // null when the player cannot go there
    void SetCurDiff(int difficulty);
    void ClickPageButton(int step);
    void LoadSelectMap();
    void ShowStage(const SSection& chapter, int slot, int32_t current);
    void TouchEvent_ClikBuild(int32_t stageId);
    void AddArrows(int32_t stageId);
    void UpDataPageButton(int tag, bool turns, float degrees);
    void UpDataStarBox(int openedChest);
    void ClickStarBox(unsigned chest);
    void AddGetStarItemLayer(unsigned chest, const std::string& title);

    // Starts one past the last real difficulty, as none is shown until SetCurDiff has found a
    // chapter.
    int m_difficulty = kDifficulties;
    std::array<int, kDifficulties> m_numbers{};  // of the chapter shown last, by difficulty
    uint32_t m_chapterId = 0;
    CTabs m_tabs;
    SheetHold m_landSheet;
    CWidgets m_land;
    std::array<CStarBox*, SSection::kChests> m_chests{};
};

const RegisterWindow<CGameBattleSelect> window(kFuncCampaign, kBelowBars);

// Does nothing while the window is closed; init reads the progress afresh when it opens.
void Refresh() {
    if (auto* map = FindWindow<CGameBattleSelect>(kFuncCampaign)) map->UpDataNow();
}

const RegisterReactions reactions("campaign", [](CReactions& on) {
    on.Event(CEV_USER_UPDATED, Refresh);
    on.Event(CEV_BATTLE_CHEST, [](int chapterId, int chest) {
        if (auto* map = FindWindow<CGameBattleSelect>(kFuncCampaign)) map->OpenChest(chapterId, chest);
    });
});

bool CGameBattleSelect::init() {
    LoadPlist({"res/plist/new_selectbattle.plist"});
    if (!GetUser() || !BattleSystem() || !LoadLayout("res/ChapterMap.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    const UserBattle& progress = GetUser()->GetBattle();
    // Each difficulty starts at the chapter of the player's next stage. Where that stage isn't
    // found, the number stays 0.
    for (const uint32_t next : {progress.nextGeneral, progress.nextElite}) {
        const SNodeInfo* stage = BattleSystem()->FindSubBattleInfo(static_cast<int32_t>(next));
        if (stage && stage->chapter && stage->diff < kDifficulties) m_numbers[stage->diff] = stage->chapter->number;
    }
    const SPress onlyTaps{0.9f, 16, true};  // also on the word below
    OnTap(
        kPrevious, [this] { ClickPageButton(-1); }, onlyTaps);
    OnTap(
        kNext, [this] { ClickPageButton(1); }, onlyTaps);
    for (unsigned chest = 0; chest < m_chests.size(); ++chest) {
        // The chests stand 155 apart: at x 20, 175 and 330.
        const Placement place = At(20 + 155.f * static_cast<float>(chest), 15).Anchor(kBottomLeft);
        m_chests[chest] =
            &Root()->Put<CStarBox>(place, static_cast<int>(chest), [this, chest] { ClickStarBox(chest); });
    }

    // The choice of difficulty stays hidden until the stage named in the client's settings is
    // finished.
    Show(kTabs, progress.IsFinishSubBattle(ClientSetting("pve", "openEli")));
    m_tabs.onlyTaps = true;
    // Tabs are chosen by difficulty, here and in JumpTOIdx, so they must be added in the order of
    // the difficulties' values.
    m_tabs.Add(Get<ImageView>(kGeneralTab), {"battlebutton.png", "battlebutton.png"},
               [this] { SetCurDiff(kDiffGeneral); });
    m_tabs.Add(Get<ImageView>(kEliteTab), {"herobattlebutton.png", "herobattlebutton.png"},
               [this] { SetCurDiff(kDiffElite); });
    // The first chapter is drawn through this choice, so the chests must already exist:
    // UpDataStarBox uses their pointers without a test.
    m_tabs.Choose(kDiffGeneral);
    if (FamilyMgrSystem()) FamilyMgrSystem()->Send_OpenFamily();  // whose heroes can be hired
    return HasAllWidgets();
}

const SSection* CGameBattleSelect::Chapter() const {
    return BattleSystem() ? BattleSystem()->FindBattleInfo(m_chapterId) : nullptr;
}

void CGameBattleSelect::JumpTOIdx(int32_t stageId, bool withArrow) {
    const SNodeInfo* stage = BattleSystem() ? BattleSystem()->FindSubBattleInfo(stageId) : nullptr;
    // The difficulty is used as an index into m_numbers, so a stage outside the two known ones is
    // refused.
    if (!stage || !stage->chapter || stage->diff < 0 || stage->diff >= kDifficulties) return;
    // Must be set before the tab is chosen, because SetCurDiff takes the chapter's number from
    // here.
    m_numbers[stage->diff] = stage->chapter->number;
    m_tabs.Choose(stage->diff);
    // Comes after the land is drawn, since UpDataNow puts the arrow at the player's current stage.
    // This moves it to the wanted one.
    if (withArrow) AddArrows(stageId);
}

void CGameBattleSelect::SetCurDiff(int difficulty) {
    const SSection* chapter = BattleSystem()->GetBattleInfo(static_cast<EDIFF>(difficulty), m_numbers[difficulty]);
    // If there is no such chapter, the difficulty, chapter and land shown before all stay.
    if (!chapter) return;
    m_difficulty = difficulty;
    m_chapterId = chapter->id;
    const int chosen = difficulty == kDiffElite ? kEliteTab : kGeneralTab;
    for (const int tab : {kGeneralTab, kEliteTab}) Get(tab).SetColor(tab == chosen ? kWhite : kOtherTab);
    Get(kMarker).SetX(Get(chosen).Position().x);
    LoadSelectMap();
}

const SSection* CGameBattleSelect::Neighbour(int step) const {
    const SSection* chapter = Chapter();
    // The -1 for a missing chapter fails the range test below, just as a step back from chapter 0
    // does.
    const int number = chapter ? chapter->number + step : -1;
    if (number < 0 || number >= CGsBattleMgr::kChapterSlots || !GetUser()) return nullptr;
    const SSection* neighbour = BattleSystem()->GetBattleInfo(static_cast<EDIFF>(m_difficulty), number);
    // Going back needs no more than that the chapter exists. Going forward also takes the
    // neighbour's level and a win in the final battle of the chapter now shown.
    if (!neighbour || step < 0) return neighbour;
    const bool isOpen = GetUser()->GetLevel() >= neighbour->needLevel &&
                        GetUser()->GetBattle().IsFinishSubBattle(chapter->GetFinalBattleId());
    return isOpen ? neighbour : nullptr;
}

void CGameBattleSelect::ClickPageButton(int step) {
    App()->Sound().PlayEffectMusic(kSoundPage);
    const SSection* chapter = Neighbour(step);
    if (!chapter) return;
    m_chapterId = chapter->id;
    // Remembered so that a return to this difficulty's tab shows the same chapter again.
    m_numbers[m_difficulty] = chapter->number;
    LoadSelectMap();
}

void CGameBattleSelect::LoadSelectMap() {
    const SSection* chapter = Chapter();
    if (!chapter) return;
    Node& place = Get(kLand);
    place.RemoveChildren();
    // The old land is gone by now, and the new sheet is in place before the layout is loaded.
    m_landSheet = chapter->plistName.empty() ? SheetHold() : SheetHold("res/plist/" + chapter->plistName);
    const Ref<Widget> land = LoadGameLayout("res/map/" + chapter->mapName);
    if (land) place.Add(land, At(place.Middle()).Anchor(kMiddle));
    // If the layout failed to load, the root is null, and UpDataNow and AddArrows stop at their
    // test for it.
    m_land = CWidgets(land.Get());
    UpDataNow();
}

void CGameBattleSelect::UpDataNow() {
    const SSection* chapter = Chapter();
    if (!chapter || !GetUser() || !m_land.Root()) return;
    SetText(kTitle, chapter->name);
    FitWidth(Get(kTitle), kTitleWidth);
    // Removed here because AddArrows returns early for a stage of another chapter and would leave
    // the old arrow standing.
    Root()->RemoveChild(kArrow);

    const UserBattle& progress = GetUser()->GetBattle();
    const bool isElite = chapter->diff == kDiffElite;
    const auto current = static_cast<int32_t>(isElite ? progress.nextElite : progress.nextGeneral);
    const size_t stages = chapter->Stages().size();
    for (size_t slot = 0; slot < stages; ++slot) ShowStage(*chapter, static_cast<int>(slot), current);
    // Stages come first, as the arrow is placed only over a visible image. A next stage of 0 is
    // replaced by the first one from the client's settings.
    AddArrows(current != 0 ? current : ClientSetting("pve", isElite ? "genFirstEliId" : "genFirstId"));

    // The -1 matches no chest, so a plain update shows none as just opened.
    UpDataStarBox(-1);
    UpDataPageButton(kPrevious, Neighbour(-1) != nullptr, -360);
    UpDataPageButton(kNext, Neighbour(1) != nullptr, 360);
}

// Paints one stage from the player's progress. Stages with stars or open to play are visible, and
// the trail shows only with stars. An image missing from the land is passed over.
void CGameBattleSelect::ShowStage(const SSection& chapter, int slot, int32_t current) {
    const SNodeInfo& stage = *chapter.stages[slot];
    auto* image = m_land.Root()->Child<ImageView>(kFirstStage + slot);
    if (!image) return;
    const UserBattle& progress = GetUser()->GetBattle();
    const int stars = progress.GetBattleStar(stage.id);
    const auto isWon = [&progress](int32_t id) { return id <= 0 || progress.IsFinishSubBattle(id); };
    // Ids of zero or less are empty entries and count as won, so a stage that needs nothing is
    // open.
    const bool isOpen = stage.id == current || std::all_of(stage.needFinish.begin(), stage.needFinish.end(), isWon);
    // A kStageBoss stage may be played again, while a kStageOnce stage is closed by its first
    // star.
    const bool isPlayable = isOpen && (stage.type == kStageBoss || (stage.type == kStageOnce && stars == 0));

    // Takes off the stars and name plate of the last update, which would otherwise pile up.
    image->RemoveChildren();
    image->SetVisible(stars > 0 || isPlayable);
    if (Node* trail = m_land.Root()->Child(kFirstTrail + slot)) trail->SetVisible(stars > 0);
    if (isOpen) image->SetFrame(stage.curOpenPicture);
    // Has to follow the open picture, which it replaces once the stage has stars. The chapter's
    // final battle keeps its own picture.
    if (stars > 0 && !chapter.isFinalBattleId(stage.id)) image->SetFrame("build_02.png");
    const auto enter = [this, id = stage.id] { TouchEvent_ClikBuild(id); };
    MakeButton(*image, enter);
    image->SetTouchable(isPlayable || (stage.type == kStageOnce && stage.id == current));
    if (!image->IsVisible()) return;

    if (stage.type == kStageBoss) {
        for (int star = 0; star < stars; ++star) {
            // Centres the row of stars 26 apart: three stand at -26, 0 and 26 from the middle, two
            // at -13 and 13. Of three, the middle one is raised to 14 above the image instead of
            // 8.
            const float x = image->Width() / 2 + 26.f * (static_cast<float>(star) - static_cast<float>(stars - 1) / 2);
            image->Put<Sprite>(At(x, image->Height() + (stars == 3 && star == 1 ? 14.f : 8.f)).Scale(0.85f),
                               "decorate_12.png");
        }
    }
    Node& plate = image->Put<Sprite>(At(image->Width() / 2, -1).Anchor(kTop), "battlename_01.png");
    FitWidth(plate.Put<CGameUiText>(At(plate.Middle()), stage.name, TextStyle(20, {255, 243, 210}).Outlined()),
             plate.Width() - kPlateEnds);
    if (image->IsTouchable()) MakeButton(plate, enter);
}

// Checks the level first and then the needed stages, and explains only the first obstacle it
// meets.
void CGameBattleSelect::TouchEvent_ClikBuild(int32_t stageId) {
    const SNodeInfo* stage = BattleSystem() ? BattleSystem()->FindSubBattleInfo(stageId) : nullptr;
    if (!stage || !GetUser()) return;
    if (GetUser()->GetLevel() < stage->needLevel) {
        Confirm(this, FormatText(LanStringFind("UI_CLICK_BATTLE_BUILD_LV"), stage->needLevel));
        return;
    }
    for (const int32_t needed : stage->needFinish) {
        if (needed <= 0 || GetUser()->GetBattle().IsFinishSubBattle(needed)) continue;
        const SNodeInfo* before = BattleSystem()->FindSubBattleInfo(needed);
        if (before && before->chapter) {
            Confirm(this, FormatText(LanStringFind("UI_CLICK_BATTLE_BUILD_FINISH"), before->chapter->name));
        }
        // Stops here even if the needed stage's chapter isn't known and no message was shown.
        return;
    }
    ShowStageInfo(stageId);
}

void CGameBattleSelect::AddArrows(int32_t stageId) {
    const SNodeInfo* stage = BattleSystem()->FindSubBattleInfo(stageId);
    if (!stage || !stage->chapter || stage->chapter->id != m_chapterId || !m_land.Root()) return;
    // The stage's sort must equal its slot in the chapter, because ShowStage finds images by slot.
    const Node* image = m_land.Root()->Child(kFirstStage + stage->sort);
    if (!image || !image->IsVisible()) return;
    g_guideEffectPos = image->ToWorld(image->Middle());
    Root()->RemoveChild(kArrow);
    const Vec2 above = image->ToWorld({image->Width() / 2, image->Height() + 38});
    // The image lies inside the land while the arrow belongs to the root, so the point goes
    // through world coordinates.
    auto& arrow = Root()->Put<Sprite>(At(Root()->ToLocal(above)).Z(10).Tag(kArrow), "guide_03.png");
    // Up 10 and down 10 within a second; the two moves cancel out, so the arrow doesn't drift.
    arrow.Run(act::Forever(act::Sequence({act::MoveBy(0.5f, {0, 10}), act::MoveBy(0.5f, {0, -10})})));
}

void CGameBattleSelect::UpDataPageButton(int tag, bool turns, float degrees) {
    constexpr float kRound = 3;
    auto& button = Get<ImageView>(tag);
    // Updates repeat, so the former turning is stopped and the angle reset; otherwise turns would
    // add up or leave a still button tilted.
    button.StopActions();
    button.SetRotation(0);
    button.SetFrame(turns ? "button_53.png" : "button_53_s.png");
    if (turns) button.Run(act::Forever(act::RotateBy(kRound, degrees)));
}

void CGameBattleSelect::OpenChest(uint32_t chapterId, unsigned chest) {
    // A grant for a chapter that is no longer shown is passed over, since the chests now stand for
    // another one.
    if (chapterId == m_chapterId) UpDataStarBox(static_cast<int>(chest));
}

void CGameBattleSelect::UpDataStarBox(int openedChest) {
    const SSection* chapter = Chapter();
    if (!chapter || !GetUser()) return;
    const int stars = BattleSystem()->CountStars(*GetUser(), *chapter);
    for (unsigned chest = 0; chest < m_chests.size() && chest < chapter->starGet.size(); ++chest) {
        const int need = chapter->starGet[chest].stars;
        const bool taken = GetUser()->GetBattle().CheckStarGet(chapter->id, chest) == kStarChestTaken;
        // The count is capped at the need, so 25 stars for a chest of 10 read as 10 of 10. The
        // callback keeps the chapter's id and does nothing if the map has turned to another
        // chapter meanwhile.
        m_chests[chest]->UpDataStar(std::min(stars, need), need, taken, openedChest == static_cast<int>(chest),
                                    [this, chest, id = m_chapterId] {
                                        if (id != m_chapterId) return;
                                        AddGetStarItemLayer(chest, LanStringFind("STAR_ITEM_GET_TITLE"));
                                    });
    }
}

void CGameBattleSelect::ClickStarBox(unsigned chest) {
    const SSection* chapter = Chapter();
    // The request is sent on each tap. Only the answer that stars are lacking shows the content
    // here; a grant arrives through OpenChest.
    if (!chapter || BattleSystem()->SenderStarItemGet(m_chapterId, chest) != kStarChestLacksStars) return;
    AddGetStarItemLayer(chest, FormatText(LanStringFind("STAR_ITEM_NEED_TITLE"), chapter->starGet[chest].stars));
}

void CGameBattleSelect::AddGetStarItemLayer(unsigned chest, const std::string& title) {
    const SSection* chapter = Chapter();
    const std::vector<SReward> content = chapter ? ContentOf(*chapter, chest) : std::vector<SReward>();
    if (content.empty() || !Parent()) return;
    // Added to the parent, so the popup is this window's sibling and not part of its layout.
    if (auto* popup = Parent()->Add(create<CGameCardTypeReward>(), CGameCardTypeReward::kZ)) {
        popup->SetInfo(content, title);
    }
}

}  // namespace

void ShowStageOnMap(int32_t stageId, bool withArrow) {
    auto* map = FindWindow<CGameBattleSelect>(kFuncCampaign);
    // A map that is already open is used again. A new one first draws the player's own chapter in
    // init and then jumps to the stage.
    if (!map) map = OpenWindow<CGameBattleSelect>(kFuncCampaign);
    if (map) map->JumpTOIdx(stageId, withArrow);
}
