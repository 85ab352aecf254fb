/*
 * Builds and runs the picture of one battle. init() loads the sheets and lays the layers; after
 * that, creatures come and go by object id, and skills add missiles and area effects. Tick()
 * counts the times that a pause stops, while SelfTick() moves effects and figures and then lets
 * the held events go on. The map is looked up by its id each time, as it may be gone before the
 * scene. Pauses and speed reach beyond the scene, so they are given back when it ends.
 */
#include "client/scene/battle/map_scene.h"

#include <algorithm>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/data/file_names.h"
#include "client/scene/battle/big_skills.h"
#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/event_proxy.h"
#include "client/scene/battle/fight_pictures.h"
#include "client/scene/battle/held_events.h"
#include "client/scene/battle/screen/battle_screen.h"
#include "client/scene/battle/track_missile.h"
#include "client/ui/framework/function_ids.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/marks.h"
#include "client/ui/guide/guide_layer.h"
#include "common/battle/skill/skill.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/map_table.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "engine/figures/armature.h"
#include "engine/host/screen.h"
#include "engine/pictures/textures.h"
#include "engine/tree/clock.h"

using namespace engine;

namespace {

constexpr int kBackTag = 1;
constexpr int kTempBackTag = 2;
constexpr int kQuestionTag = 3;
constexpr int kQuestionZ = 100000;  // before everything else

// Creatures that are summoned or belong to another one are placed by their camp type, not in the order of their side.
constexpr int kLastFreeCampType = 90;
constexpr int kBesideMaster = 98;
constexpr int kOnTheLine = 99;

// Tells whether a creature takes a row in the order of its side. One without a creator does in any
// case, a created one up to camp type 90; types 98 and 99 are placed on their own.
bool CanSelfY(const CGameNpc& npc) {
    return !npc.creatorId || npc.GetNpcInfo()->campType <= kLastFreeCampType;
}

// A line on the ground. Its bright end is as far as the hero can reach with the normal attack.
void ShowReach(const CGameNpc& npc, CDisplayNpc& figure) {
    // A child's position is multiplied by its figure's scale, so the range is divided by it first:
    // 300 on a figure of scale 1.5 becomes -200 here and is 300 again on the map. Z -1 puts the
    // line behind the figure.
    const auto range = static_cast<float>(npc.Skills().UseSkill_MaxRange(npc.Skills().GetDefaultSkill()));
    figure.Add(Sprite::FromFrame("range.png"), At(-range / figure.Scale().y, 0).Anchor(kLeft).Z(-1));
}

// Ends the pause of the question whether to leave the game when the player stays. A touch ends it too: it can only
// arrive once the question is gone, which some channels don't tell.
class CQuestionPause : public Layer {
public:
    explicit CQuestionPause(CMapScene& scene) : m_ear(*this, scene) {
        SwallowTouches().ended = [this](Touch&) { m_ear.GoOn(); };
        Listen(CEV_STAYS_IN_GAME, &m_ear, &SEar::GoOn);
    }

private:
    struct SEar : qo_lib::QoObject {
        SEar(Node& pause, CMapScene& fight) : layer(pause), scene(fight) {}
        void GoOn() {
            scene.SetPaused(false, CMapScene::kPauseOfQuestion);
            // The ear is a member of this layer and may die with it, so the removal comes last.
            layer.Remove();
        }
        Node& layer;
        CMapScene& scene;
    };
    SEar m_ear;
};

}  // namespace

// The big skills are made here and not in init(), because the destructor cancels them even when
// init() has failed. A screen 640 high and a middle of -40 put the ground at 280.
CMapScene::CMapScene(CMap& map)
    : m_mapInstanceId(map.GetInstanceId()),
      m_groundY(static_cast<int>(ScreenSize().height / 2 + static_cast<float>(map.GetInfo().middle))),
      m_held(std::make_unique<CHeldEvents>(*this)),
      m_bigSkills(std::make_unique<CBigSkills>(*this)) {
}

CMapScene::~CMapScene() {
    // A scene whose init() failed gets no onExit(), so the pauses are ended here too. The time
    // scale is left alone, since the next scene may already have set its own.
    GiveBackTime();
    if (App()) Broadcast(CEV_ASK_SERVER_TIME);
}

bool CMapScene::init() {
    CMap* map = GetMap();
    if (!map || !CGameBaseScene::init()) return false;
    App()->Panels().ClearPanel();
    App()->Panels().OpenPanel(kPanelBattle);
    m_events = std::make_unique<CMapSceneEventProxy>(*this);
    m_pictures = std::make_unique<CFightPictures>();
    if (map->encounter) m_pictures->Prepare(*map->encounter);

    m_sheets.emplace_back("res/plist/battle_scene.plist");
    m_sheets.emplace_back(GetFontPath() + "battle_scene.plist");
    const SMapInfo& info = map->GetInfo();
    if (!info.plistPath.empty()) m_sheets.emplace_back(info.plistPath);
    auto& back = Put<Sprite>(At(ScreenMiddle()).Z(-100).Tag(kBackTag));
    ChangeMapBackWithFrame(info.background);
    // The battlefield is the same for players with different screens, so it is centred on each of them.
    const float left = map->IsServerWar() ? (Width() - static_cast<float>(map->GetWidth())) / 2 : 0;
    // The three layers share one offset, so a place on the map is the same spot in each: a
    // server's map 960 wide on a screen 1136 wide moves by 88.
    m_groundEffects = &Put<Layer>(At(left, 0).Z(0));
    m_creatureLayer = &Put<Layer>(At(left, 0).Z(1));
    m_topEffects = &Put<Layer>(At(left, 0).Z(100));
    for (const SMapInfo::SEffect& row : info.effects) {
        const Ref<CSpriteEffect> effect = CSpriteEffect::CreateInstance(row.name);
        if (!effect) continue;
        effect->Play(true);
        back.Add(effect, At(static_cast<float>(row.x), static_cast<float>(row.y)).Z(row.top ? 2 : 0));
        m_backEffects.push_back(effect);
    }
    g_guideEffectPos.reset();
    Add(CreateBattleScreen(*map), 99);
    Add(create<CGameGuideLayer>(), CGameGuideLayer::kBattleZ);
    return true;
}

void CMapScene::onEnter() {
    CGameBaseScene::onEnter();
    SetTimeScale(m_speed);
}

void CMapScene::onExit() {
    GiveBackTime();
    SetTimeScale(1);
    CGameBaseScene::onExit();
}

void CMapScene::GiveBackTime() {
    // Both reasons have to be cleared, because one that is left would keep the battle clock
    // stopped after this scene.
    m_bigSkills->Cancel();
    SetPaused(false);
    SetPaused(false, kPauseOfQuestion);
}

CMap* CMapScene::GetMap() const {
    return MapSystem_Shared() ? MapSystem_Shared()->FindMap(m_mapInstanceId) : nullptr;
}

void CMapScene::Tick(float seconds) {
    CGameBaseScene::Tick(seconds);
    if (!App() || IsPaused() || App()->Clocks().IsBattlePaused()) return;
    const auto ms = static_cast<uint32_t>(seconds * 1000);
    m_bigSkills->Tick(ms);
    // Only a positive time runs down: with 40 ms left, a step of 50 gives -10 and the backdrop
    // goes. In a pause the return above keeps it.
    if (m_tempBackLeft > 0 && (m_tempBackLeft -= static_cast<int32_t>(ms)) <= 0) _RemoveBack();
}

void CMapScene::SelfTick(float seconds) {
    TickEffects(seconds);
    const auto ms = static_cast<uint32_t>(seconds * 1000 + 0.5f);
    ForEachFigure([ms](CDisplayNpc& figure) { figure.Tick(ms); });
    m_held->_CacheTick();
}

// The stage that makes the connection again stands still in a pause, and a mask would hide the button that ends it.
bool CMapScene::TakesReconnectMask() const {
    return !IsPaused();
}

void CMapScene::SetPaused(bool on, EPause why) {
    const bool wasPaused = IsPaused();
    // Each reason has its own bit. With both set the value is 3; taking away 2 leaves 1, so the
    // fight stays paused and the clock and the figures hear nothing of it.
    m_pauses = on ? m_pauses | why : m_pauses & ~why;
    const bool paused = IsPaused();
    if (paused == wasPaused) return;
    if (App()) App()->Clocks().SetBattlePause(paused);
    if (paused) CloseLoadingAction(this);
    ForEachFigure([paused](CDisplayNpc& figure) { figure.SetHalt(CDisplayNpc::kHaltPause, paused); });
}

void CMapScene::onKeyReleased(Key key) {
    // A fight of the server's isn't paused by this key. In others a second press finds the bit set
    // and replaces the old layer, so there is one question pause at a time.
    if (key == Key::kBack && GetMap() && !GetMap()->IsServerWar()) {
        SetPaused(true, kPauseOfQuestion);
        RemoveChild(kQuestionTag);
        Add(create<CQuestionPause>(*this), kQuestionZ, kQuestionTag);
    }
    CGameBaseScene::onKeyReleased(key);
}

void CMapScene::SetGameSpeed(float speed) {
    m_speed = speed;
    if (IsRunning()) SetTimeScale(speed);
}

// Figures.

void CMapScene::AddCreature(CGameNpc& npc, bool boss) {
    const uint32_t id = npc.GetObjId();
    std::string skeleton;
    std::string atlas;
    GetNpcFileNames(npc.GetNpcInfo() ? npc.GetNpcInfo()->avatar : "", skeleton, atlas);
    const Ref<CDisplayNpc> figure = create<CDisplayNpc>(skeleton, atlas);
    // This return comes before the old figure of the same id is removed, so that one stays when
    // the new one can't be made.
    if (!figure || !figure->Init(*this, npc, boss)) return;
    RemoveCreature(id, npc.side);
    m_figures[id] = figure;
    m_pictures->Prepare(npc);

    const bool isControlled = npc.IsInServerWar() && &npc == GetOrvikHero();
    if ((isControlled || boss) && !npc.IsInLBSWar()) {
        if (const Ref<Armature> ring = Armature::FromFile(GetTeXiaoName("jingyingguangquan"))) {
            ring->Play("guangquan", Armature::Loop::kForever);
            figure->Add(ring, -1);
        }
        if (isControlled) ShowReach(npc, *figure);
    }
    // SetPaused() reaches only the figures that exist when the pause changes, so one that enters
    // during a pause or a big skill has to be halted here.
    if (IsPaused()) figure->SetHalt(CDisplayNpc::kHaltPause, true);
    if (m_bigSkills->IsShowing()) figure->SetHalt(CDisplayNpc::kHaltBigSkill, true);

    m_creatureLayer->Add(figure, 1, static_cast<int>(id));
    _UpdateAllY(npc.side);
    figure->PlaceOffsetY(figure->GetTargetOffsetY());
    figure->UpdatePos(0);
    figure->PlayPose("idle", true, 1);
}

void CMapScene::RemoveCreature(uint32_t creatureId, int side) {
    const auto found = m_figures.find(creatureId);
    if (found == m_figures.end()) return;
    // This reference keeps the figure alive after the erase. It leaves the table first, so that a
    // search during UnInit() no longer finds it.
    const Ref<CDisplayNpc> figure = found->second;
    m_figures.erase(found);
    figure->UnInit();
    figure->Remove();
    _UpdateAllY(side);
}

// The front-most of a side gets the first row of the settings, the next the second, and so on.
void CMapScene::_UpdateAllY(int side) const {
    std::vector<std::pair<const CGameNpc*, CDisplayNpc*>> line;
    std::vector<std::pair<const CGameNpc*, CDisplayNpc*>> others;
    for (const auto& [id, figure] : m_figures) {
        const CGameNpc* npc = figure->GetNpc();
        if (npc && npc->side == side) (CanSelfY(*npc) ? line : others).emplace_back(npc, figure.Get());
    }
    std::sort(line.begin(), line.end(), [side](const auto& a, const auto& b) {
        // On side 0 the larger x is ahead, on the other side the smaller one. With rows 0, 30,
        // -30, fighters of side 0 at x 300, 200 and 250 get 0, -30 and 30. At the same x the
        // higher id goes first, so the order is definite.
        const float ahead = (a.first->position.x - b.first->position.x) * (side == 0 ? 1.0f : -1.0f);
        return ahead != 0 ? ahead > 0 : a.first->GetObjId() > b.first->GetObjId();
    });
    const auto& rows = CGsCfg::CrePosOffsetY;
    for (size_t i = 0; i < std::min(line.size(), rows.size()); ++i) {
        line[i].second->SetOffsetY(static_cast<float>(rows[i]));
    }
    // These come after the line, because they may read the master's target, which has just been
    // set. Camp types other than 98 and 99 keep their offset.
    for (const auto& [npc, figure] : others) {
        const int campType = npc->GetNpcInfo()->campType;
        const CDisplayNpc* master = FindCreature(npc->creatorId);
        if (campType == kOnTheLine) figure->PlaceOffsetY(0);
        if (campType == kBesideMaster) {
            figure->PlaceOffsetY(master ? master->GetTargetOffsetY() : static_cast<float>(rows[0]));
        }
    }
}

CDisplayNpc* CMapScene::FindCreature(uint32_t creatureId) const {
    const auto found = m_figures.find(creatureId);
    return found != m_figures.end() ? found->second.Get() : nullptr;
}

CDisplayNpc* CMapScene::FindCreature(Vec2 point) const {
    CDisplayNpc* foremost = nullptr;
    for (const auto& [id, figure] : m_figures) {
        const CGameNpc* npc = figure->GetNpc();
        if (!npc || npc->side != 0 || figure->IsDead() || !figure->CheckClick(point)) continue;
        if (!foremost || figure->Z() > foremost->Z()) foremost = figure.Get();
    }
    return foremost;
}

std::vector<CDisplayNpc*> CMapScene::Figures() const {
    std::vector<CDisplayNpc*> figures;
    for (const auto& [id, figure] : m_figures) figures.push_back(figure.Get());
    return figures;
}

void CMapScene::ClearModelRate() {
    ForEachFigure([](CDisplayNpc& figure) { figure.ClearModelRate(); });
}

// Effects and missiles.

void CMapScene::TickEffects(float seconds) {
    for (const auto& effect : m_backEffects) effect->Tick(seconds);
    for (auto at = m_areaEffects.begin(); at != m_areaEffects.end();) {
        const uint32_t id = at->first;
        // The copy keeps the effect alive if its own tick removes it. upper_bound finds the next
        // id either way: with 3, 5 and 8, the one after 5 is 8.
        const Ref<CAreaEffect> effect = at->second;
        effect->Tick(seconds);
        if (effect->IsShutdown()) RemoveAreaEffect(id);
        at = m_areaEffects.upper_bound(id);
    }
    // Counted by index, with a copied reference, because an iterator would become invalid if a
    // tick added a missile to the vector.
    for (size_t i = 0; i < m_missiles.size(); ++i) {
        const Ref<CTrackMissile> missile = m_missiles[i];
        missile->Tick(seconds);
    }
    // The test also starts the fade. This happens once, as the missile then leaves the list, and
    // the tree keeps it until act::Remove().
    const auto isOver = [](const Ref<CTrackMissile>& missile) {
        if (missile->IsShutdown()) missile->Run(act::Sequence({act::FadeOut(0.5f), act::Remove()}));
        return missile->IsShutdown();
    };
    m_missiles.erase(std::remove_if(m_missiles.begin(), m_missiles.end(), isOver), m_missiles.end());
}

uint32_t CMapScene::AddAreaEffect(const SAreaEffect& wanted) {
    constexpr Vec2 kFoot{0.5f, 0.1f};
    if (wanted.name.empty()) return 0;
    const Ref<CAreaEffect> effect = create<CAreaEffect>(wanted.name, wanted.strike);
    if (!effect) {
        qo_lib::qoLog().Info("Can not find the effect %s.", wanted.name.c_str());
        return 0;
    }
    effect->Play(wanted.loops, 1, wanted.flipped);
    (wanted.below ? m_groundEffects : m_topEffects)
        ->Add(effect, At(wanted.place).Anchor(wanted.stands ? kFoot : kMiddle));
    // 0 means no effect, so the counter skips it when it wraps around.
    if (++m_lastAreaEffectId == 0) ++m_lastAreaEffectId;
    m_areaEffects[m_lastAreaEffectId] = effect;
    return m_lastAreaEffectId;
}

void CMapScene::RemoveAreaEffect(uint32_t id) {
    const auto found = m_areaEffects.find(id);
    if (found == m_areaEffects.end()) return;
    const Ref<CAreaEffect> effect = found->second;
    m_areaEffects.erase(found);
    effect->Remove();
}

void CMapScene::_SkillFlyShow(const SFlyInstance& fly, const std::vector<SDamageDataEvent>& events) {
    const CDisplayNpc* owner = fly.owner ? FindCreature(fly.owner->GetObjId()) : nullptr;
    if (!owner || !fly.skillClass) return;
    const SReleaseParam& release = fly.skillClass->param;
    const bool homes = release.missile.type == kMissileStraight;
    if (!release.HasMissile() || (!homes && release.missile.speed <= 0)) return;

    STrackMissileParam param;
    param.release = &release;
    param.start = owner->GetBodyPos(release.missile.name);
    param.targetX = fly.targetX;
    param.speed = release.missile.speed;
    param.homes = homes;
    param.seeks = release.missile.count == 1;
    param.ownerId = owner->GetNpcId();
    param.flyId = fly.id;
    param.ended = fly.endReported;
    // Distance over speed is the time of flight: 600 at speed 300 gives 2, and so a rise speed of
    // 6000.
    if (!homes) param.riseSpeed = std::abs(param.start.x - fly.targetX) / release.missile.speed * 3000;
    const Ref<CTrackMissile> missile = create<CTrackMissile>(*this, release.missile.effect, param);
    // The damage travels with the missile. When the missile can't be made, it is shown at once
    // instead of being lost.
    for (const SDamageDataEvent& event : events) missile ? missile->Carry(event) : ShowDamage(*this, event);
    if (!missile) return;
    m_creatureLayer->Add(missile, owner->Z() + 1);
    m_missiles.push_back(missile);
}

CTrackMissile* CMapScene::FindMissile(uint32_t ownerId, uint8_t flyId) const {
    const auto isIt = [=](const Ref<CTrackMissile>& missile) {
        return !missile->IsShutdown() && missile->IsOf(ownerId, flyId);
    };
    const auto found = std::find_if(m_missiles.begin(), m_missiles.end(), isIt);
    return found != m_missiles.end() ? found->Get() : nullptr;
}

void CMapScene::ClearPendingFlies() {
    m_held->ClearPendingFlies();
}

// Backdrops.

void CMapScene::addPlist(const std::string& sheet) {
    if (!sheet.empty()) m_extraSheet = SheetHold(sheet);
}

void CMapScene::ChangeMapBackWithFrame(const std::string& frame) {
    if (!frame.empty()) Child<Sprite>(kBackTag)->SetFrame(frame);
}

// The picture is large, so it is read on another thread and comes some frames later.
void CMapScene::ChangeBackForTime(const std::string& sheet, const std::string& frame, int32_t ms) {
    // Each request gets a new object. The old one dies here, so its weak pointer expires and a
    // late picture of an earlier skill isn't shown.
    m_tempBack = std::make_shared<STempBack>(STempBack{"res/map/" + sheet + ".plist", frame + ".png", {}});
    // The time runs from the request, not from the arrival: of 3000 ms, 200 spent on loading leave
    // 2800 to be seen.
    m_tempBackLeft = ms;
    const std::string picture = SheetTextureFile(m_tempBack->sheetFile);
    LoadTextureInBackground(picture, [this, picture, wanted = std::weak_ptr(m_tempBack)](Texture*) {
        // m_tempBack belongs to the scene, so an expired pointer may mean that the scene is gone,
        // and no member may be used before this test. The texture is released in either case,
        // after the sheet has been loaded.
        if (!wanted.expired()) ShowTempBack();
        ReleaseTexture(picture);
    });
}

void CMapScene::ShowTempBack() {
    m_tempBack->sheet = SheetHold(m_tempBack->sheetFile);
    if (Sprite* back = Child<Sprite>(kTempBackTag)) {
        back->SetFrame(m_tempBack->frame);
    } else {
        Add(Sprite::FromFrame(m_tempBack->frame), At(ScreenMiddle()).Z(-99).Tag(kTempBackTag));
    }
}

void CMapScene::_RemoveBack() {
    // Dropping the request also keeps a picture that is still being loaded from appearing after
    // its time.
    m_tempBackLeft = 0;
    m_tempBack.reset();
    RemoveChild(kTempBackTag);
}
