#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/scene/battle/sprite_effect.h"
#include "engine/figures/skeleton.h"

class CDisplayAction;
class CGameNpc;
class CHpSprite;
class CMapScene;
class CNpcShaders;
struct CEffectClass;
struct SActionResult;
struct SNpc;
struct SReleaseParam;

// The figure of one fighter: it follows its creature, plays its actions, and shows effects, colours and a health
// bar. The battle scene creates it when the creature enters the map, and removes it when the creature leaves.
//
// It keeps the creature's id, and does nothing when the creature is gone. Its art faces left.
class CDisplayNpc : public engine::Skeleton {
public:
    // Why a figure stands still. It moves again when none of them holds.
    enum EHalt : uint8_t { kHaltPause = 1, kHaltBigSkill = 2 };

    CDisplayNpc(const std::string& skeletonFile, const std::string& atlasFile);

    bool Init(CMapScene& scene, CGameNpc& npc, bool boss);
    void UnInit();  // before it is removed: its action and its effects end
    void Tick(uint32_t ms);

    CGameNpc* GetNpc() const;  // null when the creature is gone
    uint32_t GetNpcId() const { return m_creatureId; }
    bool IsDead() const { return m_dead; }  // its death has been shown, some time after the model's
    bool FacesLeft() const { return !m_facesRight; }
    engine::Vec2 GetBodyPos(std::string_view bone) const;  // in the creature layer; its feet without that bone
    bool CheckClick(engine::Vec2 point) const;

    // Its height on the ground: the front-most of a side stand apart, see CMapScene::_UpdateAllY.
    void UpdatePos(float seconds);
    void SetOffsetY(float target) { m_targetOffsetY = target; }
    void PlaceOffsetY(float offset) { m_offsetY = m_targetOffsetY = offset; }
    float GetTargetOffsetY() const { return m_targetOffsetY; }
    float RowLean() const;  // how far to the right of its creature's place its row has it

    // Poses. All are refused while it is dead or frozen.
    bool PlayPose(const std::string& name, bool loops, float speed);  // false for a loop that already plays
    bool PlayPoseInTime(const std::string& name, int ms, bool loops);
    void StopPose(const std::string& name);
    bool IsCurPose(const std::string& name) const { return Current() == name; }
    void SetHalt(EHalt why, bool on);

    // The one action that it shows. A removed action exists until the next tick, because it may have caused its own
    // removal.
    void AddAction(std::unique_ptr<CDisplayAction> action);
    void RemoveAction(int nextType);  // an EAction
    void ShutdownAction();
    CDisplayAction* GetAction() const { return m_action.get(); }
    int GetCurActionType() const;

    void Die();
    void Revive();

    // Effects on the figure, by name. One whose name begins with "@" is drawn behind it. Effects of a buff end with the
    // buff, and all others end when the fighter is revived, if not earlier.
    bool AddEffect(const std::string& name, bool loops, const std::string& bone, bool replaces = false, int buffId = 0);
    void ShutdownEffect(const std::string& name);  // lets all effects with that name end

    void OnAction(uint32_t attackerId, const SReleaseParam* param, const SActionResult& result);  // is hit
    void OnBuffer(const CEffectClass& effect);                                                    // gets a buff
    void AddColor(int effectId, engine::Color color, bool freezes);
    void DelColor(int effectId);
    void ShutdownBuff(int effectId);  // its effect and its colour
    CNpcShaders& Shaders() { return *m_shaders; }

    engine::Vec2 NumberPlace() const;  // above its head, where its numbers rise from

    void SetHpBar(float percent, bool keepHidden);
    void UpdateHpBar();  // shows what its creature has
    void HideHpBar();

    // Its size: a factor for some time, and half as large again while it shows a big skill.
    void ChangeModelRate(float rate, int32_t ms, float growSeconds, float shrinkSeconds);
    void ClearModelRate();
    void SetEnlarged(bool on);

protected:
    ~CDisplayNpc() override;
    void onAnimationStateEvent(int track, EventType type, const Event& event, int loopCount) override;
    void update(float seconds) override;

private:
    struct SAttachedEffect {
        std::string name;
        engine::Ref<CSpriteEffect> node;
        int buffId = 0;  // 0 for none
    };
    struct SColor {
        engine::Color color;
        bool freezes = false;
    };

    void FollowWalk();
    const CDisplayNpc* MeleeFoe() const;  // the target of its melee attacks
    bool IsAtFoe() const;                 // near enough for them
    void CalcY(float seconds);
    void _CheckOffset(float seconds);
    void ApplySpeed();
    void ShowColor(engine::Color color);
    void ShowBuffName(const std::string& name, bool helps);
    bool IsFrozen() const;
    void Grow(float seconds);
    void ApplyScale();
    void TickEffects(float seconds);
    template <class Test>
    void RemoveEffectsThat(Test test);

    CMapScene* m_scene = nullptr;
    uint32_t m_creatureId = 0;
    const SNpc* m_info = nullptr;
    bool m_dead = false;

    float m_offsetY = 0;
    float m_targetOffsetY = 0;
    float m_offsetX = 0;
    float m_targetOffsetX = 0;
    bool m_facesRight = false;

    std::unique_ptr<CDisplayAction> m_action;
    std::vector<std::unique_ptr<CDisplayAction>> m_endedActions;
    std::string m_endedPose;  // the action hears of it in the next tick
    uint8_t m_halts = 0;

    std::vector<SAttachedEffect> m_effects;
    std::map<int, SColor> m_colors;  // by the effect's id; the lowest is seen
    std::unique_ptr<CNpcShaders> m_shaders;
    CHpSprite* m_hpBar = nullptr;

    float m_normalSize = 1;
    float m_modelRate = 1;
    int32_t m_modelRateLeft = 0;
    float m_shrinkSeconds = 0;
    bool m_enlarged = false;
    struct {
        float now = 1;
        float from = 1;
        float to = 1;
        float seconds = 0;
        float elapsed = 0;
    } m_size;
};
