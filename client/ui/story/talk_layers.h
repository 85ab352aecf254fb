#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"

class CHelpHero;

// The story's dialogues, which lie over everything and continue with each tap. Scripts decide who says what:
// lines separated by "|", each "1;text" from the left or "2;text" from the right.
//
//     const engine::Ref<CGameTalkLayer> talk = engine::create<CGameTalkLayer>();
//     if (talk->OverLoad(heroId, advice)) Hud()->Add(talk, CGameTalkLayer::kZ);
//
// The loading functions return whether there is something to say. Otherwise the layer must not be shown.

// A lent hero introduces themselves or says goodbye.
class CGameTalkLayer : public CGameBaseLayer {
public:
    static constexpr int kZ = 99999;

    CGameTalkLayer() : CGameBaseLayer(0) {}
    bool init() override;

    bool OverLoad(uint32_t heroId, int advice);

protected:
    struct STalkData {
        bool isFromRight;
        std::string text;
    };

    static std::vector<STalkData> ReadLines(const std::string& dialogue);
    bool Begin(std::vector<STalkData> lines, const char* leftPortrait, const char* rightPortrait, float rightY = 0);
    virtual void OnEnd() { Remove(); }
    void GoOn();

private:
    void addListener() override;
    void SetTalkNode(const STalkData& line);
    virtual void OnTap() { GoOn(); }

    CHelpHero* m_speaker = nullptr;
    std::vector<STalkData> m_lines;
    size_t m_next = 0;
    std::string m_portraits[2];  // at the left and at the right
    float m_rightY = 0;
};

// One line after a won fight.
class CGameBattleTalkLayer : public CGameTalkLayer {
public:
    bool OverLoad(int32_t stageId);
};

// In the middle of a fight. It also continues by itself, and reports its end.
class CGameNodeTalkLayer : public CGameTalkLayer {
public:
    bool OverLoadData(uint32_t talkId, float rightY);
    void SetCallBack(std::function<void()> onEnd) { m_onEnd = std::move(onEnd); }

private:
    void OnTap() override;
    void OnEnd() override;
    void update(float seconds) override;

    float m_seconds = 0;  // since the last line began
    std::function<void()> m_onEnd;
};
