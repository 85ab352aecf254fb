#pragma once

#include "client/ui/hero/detail/hero_page.h"

struct STalentData;

// A hero's single talent: what it is, what it adds to the hero, and the skill whose level limits that. It awakens when
// the hero's colour is high enough. Until then, and for heroes of other players, the page only shows what it is.
class CGameTalentLayer : public CHeroPage {
public:
    bool init() override;
    bool RefreshInfo(CGameNpc& hero) override;  // false, and nothing changes, for one without a talent

private:
    void ShowTalent(const CGameNpc& hero, const STalentData& talent);
    void UpdataMiddle(const CGameNpc& hero, bool isAwake);
    void UpdataDown(const CGameNpc& hero, const STalentData& talent, bool isAwake);
    void ShowNextLevel(const CGameNpc& hero, bool isAwake);
    void RaiseTalent();
    void OpenRefining();

    float m_talentY = 0;  // above the bonus; without that it stands in the middle of the room
};
