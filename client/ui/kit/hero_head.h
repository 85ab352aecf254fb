#pragma once

#include <string>
#include <string_view>

#include "engine/widgets/text.h"

class CGameNpc;
struct SNpc;

// A hero's portrait with the frame of the hero's colour level and camp. It is as large as the picture, and anchored in
// its middle. When no loaded sheet has the picture, the default portrait is shown. As a widget it can be a button in a
// scroll view.
//
//     row.Add(CStarLvHead::CreateHead(hero, false), At(60, 50).Scale(0.8f));
class CHeroHead : public engine::Widget {
public:
    enum ETag { kPlateTag, kPictureTag, kRimTag, kStarsTag };  // each is its z too

    static engine::Ref<CHeroHead> CreateHead(std::string_view picture, int colorLevel, int camp, bool plate);
    static engine::Ref<CHeroHead> CreateHead(std::string_view picture, int colorLevel, int camp, int stars);

    void Overloaded(std::string_view picture, int colorLevel, int camp, int stars);  // in place of all its children
    void AddBaseMap();                                                               // the plate that it stands on
    void SetColorMask(engine::Color color);                                          // tints picture and rim
};

// A head with its stars and the badge of its level.
class CStarLvHead : public CHeroHead {
public:
    static constexpr int kBadgeTag = 6;

    static engine::Ref<CStarLvHead> CreateHead(const CGameNpc& hero, bool plate);
    static engine::Ref<CStarLvHead> CreateHead(std::string_view picture, int colorLevel, int camp, int stars, int level,
                                               bool plate);

    void Overloaded(std::string_view picture, int colorLevel, int camp, int stars, int level);
    using CHeroHead::SetName;
    void SetName(std::string name, engine::Vec2 position, float fontSize);  // adds it as a text
    void setLevel(int level);                                               // nothing without a badge
    void Shrink(float scale);  // shows it smaller, with a badge that can still be read
    void HideLevel();
    int getLevel() const { return m_level; }

protected:
    void Build(const CGameNpc& hero, bool plate);
    void Build(std::string_view picture, int colorLevel, int camp, int stars, int level, bool plate);

private:
    void AddBadge(int level, float inset);
    void MakeRoomForBadge();

    int m_level = 0;
    engine::Ref<engine::Text> m_levelText;
};

// A head with the hero's name, as the line-up lists it.
class CLineUpHead : public CStarLvHead {
public:
    static engine::Ref<CLineUpHead> CreateHead(const CGameNpc& hero, bool plate);
    static engine::Ref<CLineUpHead> CreateHead(const SNpc& npc, std::string_view picture, int colorLevel, int camp,
                                               int stars, int level, bool plate);

    void Show(const SNpc& npc);  // adds the name

    bool selectable = true;
    int heroIndex = -1;  // in the roster
};

// The hero's name and the step within the quality, as in "Aldric +2". Anchored in its middle.
engine::Ref<engine::Node> CreateNameNode(const CGameNpc& hero, float fontSize = 22);
engine::Ref<engine::Node> CreateStartNode(int stars, float gap);  // anchored in its middle; null for no stars
const char* GetJobIcon(int job);
const char* GetRoleJobIcon(int job);
engine::Color NpcColorToColor(int color);  // as CGameNpc::GetColor answers
