#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/core/base_scene.h"

class CAreaEffect;
class CBigSkills;
class CDisplayNpc;
class CFightPictures;
class CGameNpc;
class CHeldEvents;
class CMap;
class CMapSceneEventProxy;
class CSpriteEffect;
class CTrackMissile;
struct SAreaEffect;
struct SDamageDataEvent;
struct SFlyInstance;

// The scene of one battle. The model's events tell it what happens on the map, and it shows that in step with the
// figures, without any other calls. When the scene ends, the game runs at its normal speed again.
//
// The system "map" creates and finds it. The battle's screen lies on top of it, see screen/battle_screen.h.
class CMapScene : public CGameBaseScene {
public:
    explicit CMapScene(CMap& map);
    bool init() override;
    void onEnter() override;
    void onExit() override;

    CMap* GetMap() const;  // null once it is destroyed

    void Tick(float seconds) override;
    void SelfTick(float seconds) override;
    bool TakesReconnectMask() const override;

    // Figures, by their creature's object id. Search for a figure each time, because it may be gone.
    CDisplayNpc* FindCreature(uint32_t creatureId) const;
    CDisplayNpc* FindCreature(engine::Vec2 point) const;  // the player's foremost living one there
    std::vector<CDisplayNpc*> Figures() const;            // in the order of their ids
    template <class Visit>
    void ForEachFigure(Visit visit) const;  // the same, without a copy; a visit may remove figures
    engine::Node& CreatureLayer() const { return *m_creatureLayer; }
    int GetGroundY() const { return m_groundY; }  // where the middle row stands

    // A pause of the player's or of a dialogue: the world, the clock and all figures stand still. It ends with the
    // scene at the latest. Setting what is set does nothing. The question whether to leave the game pauses by itself.
    enum EPause : uint8_t { kPauseOfFight = 1, kPauseOfQuestion = 2 };
    void SetPaused(bool paused, EPause why = kPauseOfFight);
    bool IsPaused() const { return m_pauses != 0; }
    // The speed of the fight, while this is the running scene. Set it here and not in the engine, because the next
    // scene is created before this one is gone.
    void SetGameSpeed(float speed);

    // Backdrops: frames of sheets that are loaded.
    void addPlist(const std::string& sheet);
    void ChangeMapBackWithFrame(const std::string& frame);
    void _RemoveBack();        // the temporary backdrop of a skill
    void ClearModelRate();     // all figures go back to their own size
    void ClearPendingFlies();  // missiles that have not been launched

    // For the parts of the display, which call each other through the scene.
    CHeldEvents& Held() const { return *m_held; }
    CBigSkills& BigSkills() const { return *m_bigSkills; }
    uint32_t AddAreaEffect(const SAreaEffect& wanted);  // its id; 0 when there is none of that name
    void RemoveAreaEffect(uint32_t id);
    void _SkillFlyShow(const SFlyInstance& fly, const std::vector<SDamageDataEvent>& events);
    CTrackMissile* FindMissile(uint32_t ownerId, uint8_t flyId) const;

protected:
    ~CMapScene() override;
    void onKeyReleased(engine::Key key) override;

private:
    friend class CMapSceneEventProxy;

    // The backdrop that a skill has asked for. The scene may be gone when the picture arrives, so the request holds it
    // weakly.
    struct STempBack {
        std::string sheetFile;
        std::string frame;
        engine::SheetHold sheet;
    };

    void AddCreature(CGameNpc& npc, bool boss);
    void RemoveCreature(uint32_t creatureId, int side);
    void _UpdateAllY(int side) const;
    void ChangeBackForTime(const std::string& sheet, const std::string& frame, int32_t ms);
    void ShowTempBack();
    void TickEffects(float seconds);
    void GiveBackTime();  // all pauses, and the speed

    const uint32_t m_mapInstanceId;
    const int m_groundY;
    std::vector<engine::SheetHold> m_sheets;
    engine::SheetHold m_extraSheet;  // with the stage's backdrops
    engine::Node* m_creatureLayer = nullptr;
    engine::Node* m_topEffects = nullptr;
    engine::Node* m_groundEffects = nullptr;
    std::vector<engine::Ref<CSpriteEffect>> m_backEffects;
    std::vector<engine::Ref<CTrackMissile>> m_missiles;
    std::map<uint32_t, engine::Ref<CAreaEffect>> m_areaEffects;
    uint32_t m_lastAreaEffectId = 0;
    std::map<uint32_t, engine::Ref<CDisplayNpc>> m_figures;
    std::shared_ptr<STempBack> m_tempBack;  // null when there is none, or when its time is over
    int32_t m_tempBackLeft = 0;             // milliseconds
    uint8_t m_pauses = 0;
    float m_speed = 1;
    std::unique_ptr<CFightPictures> m_pictures;
    std::unique_ptr<CHeldEvents> m_held;
    std::unique_ptr<CBigSkills> m_bigSkills;
    std::unique_ptr<CMapSceneEventProxy> m_events;
};

template <class Visit>
void CMapScene::ForEachFigure(Visit visit) const {
    for (auto at = m_figures.begin(); at != m_figures.end();) {
        const uint32_t id = at->first;
        visit(*at->second);
        at = m_figures.upper_bound(id);
    }
}
