#pragma once

#include <cstdint>
#include <string>

#include "client/data/guide_table.h"
#include "engine/input/touch.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"
#include "qo_lib/event.h"

namespace engine {
class Armature;
class Label;
class Sprite;
}  // namespace engine
class CGameRichLabel;
class CGuidedCity;

extern qo_lib::QoEventDefine CEV_GUIDE_STEP_DONE;  // uint32_t: the step's id, for the servers
extern qo_lib::QoEventDefine CEV_GUIDE_SKIPPED;    // the player wants no more steps

// Leads a new player through the first steps, which are defined in newguide.csv. It darkens the screen except for the
// place to tap, points there and explains why. A tap there completes the step, and the servers remember it.
//
// One lies over the hub, and one over each battle. A step runs on one panel, and goes with it. While it is modal, only
// its own place can be touched. A popup that lies before the guide comes first: the step stands back until it closes.
class CGameGuideLayer : public engine::ColorLayer {
public:
    static constexpr int kHubZ = 900;
    static constexpr int kBattleZ = 200;

    explicit CGameGuideLayer(CGuidedCity* city = nullptr) : m_city(city) {}
    bool init() override;

    const SGuideData* GetStep() const { return m_step; }  // null while none is shown
    engine::Rect GetTouchArea() const;

private:
    void addListeners();
    void update(float seconds) override;
    void ShowNext();
    void ShowGuide(const SGuideData& step);
    void CloseGuide();  // the step is done
    void Hide();
    void GoToNext();
    void ShowHint();
    void SkipAll();

    void Place();  // where the step's place is now: the city scrolls
    void Point();
    void SetShader();
    void SetTalkText();
    void Pulse();
    bool IsInCity() const;
    bool IsCovered() const;
    bool IsShowing() const { return m_step && IsVisible(); }
    bool HearsTouches() const;

    CGuidedCity* const m_city;  // of the same scene
    const engine::SheetHold m_sheet{"res/plist/guide.plist"};
    const engine::SheetHold m_storySheet{"res/plist/story.plist"};
    engine::Armature* m_finger = nullptr;
    engine::NineSlice* m_frame = nullptr;
    engine::Sprite* m_image = nullptr;
    engine::Sprite* m_bubble = nullptr;
    CGameRichLabel* m_talk = nullptr;
    engine::Label* m_hint = nullptr;
    engine::Sprite* m_skip = nullptr;

    const SGuideData* m_step = nullptr;  // a row of the table, which outlives every scene
    uint16_t m_nextId = 0;               // begins as soon as possible
    bool m_isModal = false;
    bool m_closes = false;  // with the next frame
    bool m_followsSpot = false;
    bool m_isPressed = false;  // a finger is on the step's place
    uint32_t m_listensAt = 0;  // milliseconds; earlier touches are held back
    uint32_t m_pointsAt = 0;   // seconds; until then nothing points
    engine::Vec2 m_spot;
    int m_brightness = 255;
    int m_brightnessStep = -16;
};
