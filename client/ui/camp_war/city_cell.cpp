/*
 * Builds and updates the widgets of one city on the camp war's map. The constructor puts the land,
 * the ground and the name plate on the map, hangs the picture and flag on the ground, and makes a
 * tap ask the server to open the city. Owner colours, garrison mark and state effects come from
 * ReloadData, which has to run after construction and again when the city or the player's teams
 * change. It hands the state to ShowState, which makes the fire, blades and shield on first use
 * and later shows or hides them.
 */
#include "client/ui/camp_war/city_cell.h"

#include <algorithm>

#include "client/systems/camp_war_client.h"
#include "client/ui/camp_war/looks.h"
#include "client/ui/framework/marks.h"
#include "client/ui/kit/ui_text.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

// The roads are between the realms and the cities.
enum EDepth { kRealmZ = 1, kGroundZ = 10, kPlateZ = 11, kOnGroundZ = 10, kEffectZ = 11 };

// The city's id is added to these, so city 7 has ground 1007 and plate 2007. The two ranges stay
// apart as long as ids are below 1000.
constexpr int kFirstGroundTag = 1000;
constexpr int kFirstPlateTag = 2000;
constexpr Vec2 kCityPlace{66, 50};  // all these are on the ground's picture
constexpr Vec2 kFlagPlace{65, 70};
constexpr Vec2 kFirePlace{67, 65};
constexpr Vec2 kBladesPlace{67, 100};
constexpr Vec2 kShieldPlace{67, 55};

}  // namespace

CampWarCityUI::CampWarCityUI(Node& map, const CampWarCityData& city) : m_cityId(city.GetId()) {
    const SCampWarCityInfo& row = city.GetInfo();
    const Vec2 place{row.x, row.y};
    m_realm = &map.Put<ImageView>(At(place).Z(kRealmZ), "camp_realm.png");
    m_ground =
        &map.Put<ImageView>(At(place).Scale(row.imageScale).Z(kGroundZ).Tag(kFirstGroundTag + m_cityId), row.glowImage);
    auto& picture = m_ground->Put<ImageView>(At(kCityPlace + Vec2{row.imageX, row.imageY}).Z(kOnGroundZ), row.image);
    // Camp 0's flag is a placeholder until ReloadData sets the owner's.
    m_flag = &m_ground->Put<ImageView>(At(kFlagPlace).Anchor(kBottom).Scale(0.8f).Z(kOnGroundZ), GetCampFlag(0));
    // The plate's height follows the picture's: a picture 100 high gives an offset of 5 - 50 =
    // -45.
    ShowNamePlate(map, row.name, place + Vec2{-5, 5 - picture.Height() / 2});

    // The handler holds the picture and a copy of the id, not this object, so it doesn't depend on
    // how long the CampWarCityUI lives.
    m_ground->OnTouch([&picture, id = m_cityId](Widget&, TouchPhase phase, const Touch&) {
        constexpr float kPressed = 1.2f;
        picture.SetScale(phase == TouchPhase::kBegan || phase == TouchPhase::kMoved ? kPressed : 1);
        if (phase == TouchPhase::kEnded && CampWarSystem()) CampWarSystem()->Send_OpenCity(id);
    });
}

void CampWarCityUI::ShowNamePlate(Node& map, const std::string& name, Vec2 place) {
    constexpr Size citynamepos{80, 30};
    constexpr float kMargins = 24;
    auto& plate = map.Put<ImageView>(At(place).Z(kPlateZ).Tag(kFirstPlateTag + m_cityId), "shade_8.png");
    auto& text = plate.Put<CGameUiText>(At(0, 0), name, TextStyle(18, kBlack));
    // Short names share one width, long ones stretch the plate: a text 50 wide needs 74 and gets
    // 80, one 70 wide gets 94. The text is centred afterwards because the middle depends on this
    // size.
    plate.Slice({std::max(citynamepos.width, text.Width() + kMargins), citynamepos.height});
    text.SetPosition(plate.Middle());
    m_garrison = &plate.Put<Sprite>(At(plate.Width() + 4, plate.Height() / 2).Z(1000), "decorate_06.png");
}

void CampWarCityUI::ReloadData() {
    const CampWarCityData* city = CampWarSystem() ? CampWarSystem()->GetCityData(m_cityId) : nullptr;
    if (!city || !GetUser()) return;
    m_flag->SetFrame(GetCampFlag(city->camp));
    m_ground->SetColor(GetCampColor(city->camp));
    m_realm->SetColor(GetCampColor(city->camp));
    m_realm->SetOpacity(city->camp == 0 ? 60 : 110);

    const auto& teams = CampWarSystem()->GetRecord().teams;
    const auto isHere = [this](const auto& team) { return team->cityId == m_cityId; };
    // A team in a city of another camp doesn't count as its garrison.
    m_garrison->SetVisible(city->camp == GetUser()->campWar.camp && std::any_of(teams.begin(), teams.end(), isHere));
    ShowState(city->state);
}

void CampWarCityUI::ShowState(uint8_t state) {
    const bool fights = state == kCityFight;
    // The fire and the blades are made together, so testing one is enough.
    if (fights && !m_fire) {
        const auto burn = [this](const char* file, Vec2 place) {
            return AddEffect(*m_ground, file, "Animation1", At(place).Z(kEffectZ));
        };
        m_fire = burn("res/texiao/css_chengchihuoyan.ExportJson", kFirePlace);
        m_blades = burn("res/texiao/css_chengchidao.ExportJson", kBladesPlace);
    }
    if (state == kCitySafe && !m_shield) {
        constexpr float kBob = 20;
        m_shield = &m_ground->Put<Sprite>(At(kShieldPlace).Z(kEffectZ), "decorate_834.png");
        m_shield->SetOpacity(170);
        // The two moves cancel out, so the shield doesn't drift however long it runs.
        m_shield->Run(act::Forever(act::Sequence({act::MoveBy(1, {0, kBob}), act::MoveBy(1, {0, -kBob})})));
    }
    for (Node* effect : {m_fire, m_blades}) {
        if (effect) effect->SetVisible(fights);
    }
    if (m_shield) m_shield->SetVisible(state == kCitySafe);
}
