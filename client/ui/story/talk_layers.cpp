/*
 * Runs a dialogue line by line. A script call delivers the text and the portraits, and Begin
 * stores them and shows the first line at once, so init has to have put the speaker before. Each
 * tap then leads through GoOn to the next line and, after the last one, to OnEnd, which removes
 * the layer. The layer for the middle of a fight also calls GoOn by time, and runs a callback at
 * its end.
 */
#include "client/ui/story/talk_layers.h"

#include <utility>

#include "client/ui/framework/ui_constants.h"
#include "client/ui/story/help_hero.h"
#include "common/data/columns.h"
#include "common/script/call_script.h"

using namespace engine;

bool CGameTalkLayer::init() {
    LoadPlist({"res/plist/story.plist"});
    m_speaker = &Put<CHelpHero>(At(0, 0));
    return true;
}

bool CGameTalkLayer::OverLoad(uint32_t heroId, int advice) {
    const char* dialogue = "";
    const char* left = "";
    const char* right = "";
    return heroId != 0 &&
           CallScript("Explore::GetHelpHeroTask script error: %s", "GetHelpHeroTask", "ii:sss", heroId, advice,
                      &dialogue, &left, &right) &&
           Begin(ReadLines(dialogue), left, right);
}

std::vector<CGameTalkLayer::STalkData> CGameTalkLayer::ReadLines(const std::string& dialogue) {
    std::vector<STalkData> lines;
    for (const std::string& line : SplitList<std::string>(dialogue, "|")) {
        const std::vector<std::string> fields = SplitList<std::string>(line);
        // "1;Hello" becomes {false, "Hello"}, and a first field other than "1" means the right. A
        // line that does not split into exactly two fields is dropped.
        if (fields.size() == 2) lines.push_back({fields[0] != "1", fields[1]});
    }
    return lines;
}

bool CGameTalkLayer::Begin(std::vector<STalkData> lines, const char* leftPortrait, const char* rightPortrait,
                           float rightY) {
    if (lines.empty()) return false;
    m_lines = std::move(lines);
    m_portraits[0] = leftPortrait;
    m_portraits[1] = rightPortrait;
    m_rightY = rightY;
    m_next = 0;
    GoOn();
    return true;
}

void CGameTalkLayer::addListener() {
    TouchListener& listener = ListenToTouches(kAheadOfWindows);
    listener.swallows = true;
    listener.ended = [this](Touch&) { OnTap(); };
}

void CGameTalkLayer::GoOn() {
    // m_next is the line after the one shown. With two lines, Begin leaves it at 1, the first tap
    // shows the second line and leaves 2, and the next tap ends the dialogue.
    if (m_next < m_lines.size()) return SetTalkNode(m_lines[m_next++]);
    // OnEnd takes the layer out of its parent, which may hold the last other reference. This one
    // keeps the object until the function returns.
    const Ref<Node> alive(this);
    OnEnd();
}

void CGameTalkLayer::SetTalkNode(const STalkData& line) {
    m_speaker->Place(line.isFromRight ? At(Width(), m_rightY).Anchor(kBottomRight) : At(0, 0).Anchor(kBottomLeft));
    m_speaker->SetHalfIcon(m_portraits[line.isFromRight]);
    m_speaker->SetWord(line.isFromRight, line.text);
}

bool CGameBattleTalkLayer::OverLoad(int32_t stageId) {
    const char* line = "";
    const char* portrait = "";
    return CallScript("GetBattleTalk script error: %s", "GetBattleTalk", "i:ss", stageId, &line, &portrait) &&
           Begin({{false, line}}, portrait, "");
}

bool CGameNodeTalkLayer::OverLoadData(uint32_t talkId, float rightY) {
    const char* dialogue = "";
    const char* left = "";
    const char* right = "";
    const bool isAnswered = talkId != 0 && CallScript("GetNodeTalk::GetNodeTalk script error: %s", "GetNodeTalk",
                                                      "i:sss", talkId, &dialogue, &left, &right);
    if (!isAnswered || !Begin(ReadLines(dialogue), left, right, rightY)) return false;
    StartUpdates();
    return true;
}

void CGameNodeTalkLayer::OnTap() {
    m_seconds = 0;
    GoOn();
}

void CGameNodeTalkLayer::update(float seconds) {
    constexpr float kLineSeconds = 5;
    m_seconds += seconds;
    if (m_seconds <= kLineSeconds) return;
    // The excess is carried over: after 5.2 seconds the next line starts with 0.2 already counted.
    // A tap starts it from zero instead.
    m_seconds -= kLineSeconds;
    GoOn();
}

void CGameNodeTalkLayer::OnEnd() {
    StopUpdates();
    // The callback is taken out of its member before it runs, so it runs at most once, even if it
    // leads back here.
    if (const auto onEnd = std::exchange(m_onEnd, nullptr)) onEnd();
    Remove();
}
