#pragma once

#include "client/systems/camp_war_client.h"
#include "client/ui/framework/base_layer.h"

// The panels that open over the camp war's map: a city's, the court, the cure and the others. A panel is created when
// it opens, and there is at most one of each kind.
//
//     class CGameCampWarCureUI : public CCampPanel {
//         bool init() override { ... }
//         void OnNews(ECampWarNews news, int) override { if (news == kCampNewsHeroes) ReloadCureHero(); }
//     };
//     // the second argument is the answer that opens it
//     const RegisterCampPanel<CGameCampWarCureUI> panel(kCampPanelCure, kCampNewsOpenCure);
//
//     OpenCampPanel(kCampPanelPosts);  // a panel that needs no answer

enum ECampPanel {
    kCampPanelCapital,
    kCampPanelCity,
    kCampPanelFight,
    kCampPanelCure,
    kCampPanelDefence,
    kCampPanelEvents,
    kCampPanelRevenue,
    kCampPanelGranting,
    kCampPanelPosts,
    kCampPanelCourt,
    kCampPanelSkillTarget,
    kCampPanelTop,
    kCampPanelRules,
};

class CCampPanel : public CGameBaseLayer {
public:
    using CGameBaseLayer::CGameBaseLayer;

    // After its init, with the news that have opened it or with kCampNewsMap, and then for each piece of news.
    virtual void OnNews(ECampWarNews news, int cityId) = 0;
};

// The panel of that kind if it is open. Null while the map is closed.
CCampPanel* OpenCampPanel(ECampPanel id);
CCampPanel* FindCampPanel(ECampPanel id);
void CloseCampPanel(ECampPanel id);  // by its CloseUI, if it is open

class CCampPanelRegistration {
public:
    using Factory = engine::Ref<CCampPanel> (*)();
    static constexpr int kNoNews = -1;

    CCampPanelRegistration(ECampPanel id, int opensOn, Factory factory);
    ~CCampPanelRegistration();
    CCampPanelRegistration(const CCampPanelRegistration&) = delete;
    CCampPanelRegistration& operator=(const CCampPanelRegistration&) = delete;

private:
    const ECampPanel m_id;
};

template <class T>
struct RegisterCampPanel : CCampPanelRegistration {
    explicit RegisterCampPanel(ECampPanel id, int opensOn = kNoNews)
        : CCampPanelRegistration(id, opensOn, []() -> engine::Ref<CCampPanel> { return engine::create<T>(); }) {}
};
