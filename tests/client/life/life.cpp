/*
 * Plays the client as a person would: it waits for the servers, brings fights to their end, picks
 * teams and closes what is left on the screen. Chores of other files gather in one static list,
 * which is handed out sorted by name. Most steps rest on Answered, which runs servers and client
 * together until no reply is awaited. Fight steps a battle frame by frame, while FollowFight lets
 * time pass for one that the servers run, and both count the result before they go home.
 * FightStage remembers with which strength a stage was lost, and HasHope compares the present team
 * with it.
 */
#include "tests/client/life/life.h"

#include <algorithm>

#include "client/core/requests.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/screen/result_screen.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "engine/tree/clock.h"
#include "qo_lib/log.h"

namespace {

// Being local, the list is made at its first use. The chores of other files register while static
// objects are constructed, in an order that nobody can rely on.
std::vector<SChore>& Chores() {
    static std::vector<SChore> chores;
    return chores;
}

// "+10,000 gold", with any number.
bool TellsGold(const std::string& box) {
    const std::string format = LanStringFind("UI_GOLDHAND_GETNUM");
    // Keeps what follows the first 'd' of the format: "+%d gold" would leave " gold", which
    // "+10,000 gold" ends with. The size is compared first, so that the subtraction below can't
    // wrap around.
    const std::string unit = format.substr(format.find('d') + 1);
    return box.size() > unit.size() && box.compare(box.size() - unit.size(), unit.size(), unit) == 0;
}

bool IsExpected(const std::string& box) {
    constexpr const char* kKeys[] = {"UI_MAN_COME", "UI_BUY_SUCCESS", "LBSE_USER_GIVE_UP"};
    return TellsGold(box) ||
           std::any_of(std::begin(kKeys), std::end(kKeys), [&](const char* key) { return box == LanStringFind(key); });
}

}  // namespace

RegisterChores::RegisterChores(std::initializer_list<SChore> chores) {
    Chores().insert(Chores().end(), chores);
}

const std::vector<SChore>& RegisterChores::All() {
    // Sorts the shared list itself, at each call. The names become strings because comparing the
    // bare pointers would order them by address.
    std::sort(Chores().begin(), Chores().end(),
              [](const SChore& a, const SChore& b) { return std::string(a.name) < b.name; });
    return Chores();
}

Life::Life() {
    // Every message that the log passes to its listener fails the test, also those from loading
    // the pictures below.
    complain = [](const char* message) { ADD_FAILURE() << "the log: " << message; };
    qo_lib::qoLog().SetListener(complain);
    const std::filesystem::path assets = TOLVARNE_ASSETS;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(assets)) {
        if (entry.path().extension() != ".png") continue;
        m_pictures.push_back(engine::LoadTexture(entry.path().lexically_relative(assets)));
    }
}

Life::~Life() {
    qo_lib::qoLog().SetListener(nullptr);
}

// The servers answer in turn, so the answer to a last question comes behind all others.
bool Life::Answered() {
    App()->SendPacket(WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kGetServerTime), s2c_sync::kServerTime);
    const CAwaitedReplies& awaited = App()->Link().AwaitedReplies();
    // Servers and client must both move on, one to reply and the other to take the reply in. A try
    // ends early once nothing is awaited.
    const bool isAnswered = Await([&] {
        constexpr int kUndrawn = 12;  // frames, because nobody is watching
        for (int frame = 0; frame < kUndrawn && !awaited.IsEmpty(); ++frame) {
            servers.Tick();
            host.GetEngine().Step(engine::FrameInterval());
        }
        return awaited.IsEmpty();
    });
    EXPECT_TRUE(isAnswered);
    return isAnswered;
}

bool Life::Fight(SBattleMode::ELeave how) {
    // Twenty minutes, counted in frames: with frames of 20 ms that would be 60,000, and a sign of
    // life after every 250.
    constexpr int kLongest = 20 * 60 * 1000 / kFrameMs;
    constexpr int kSpeed = 2;
    App()->automaticFight = true;
    if (App()->GetGameSpeed() < kSpeed) TapText(FormatText(LanStringFind("JIA_SU"), 1));  // refused to a beginner
    constexpr int kSign = 5000 / kFrameMs;  // a client that sends none for a minute loses the connection
    for (int frame = 1; FightMap() && !FightMap()->settled && frame < kLongest; ++frame) {
        clock.Pass(kFrameMs);
        host.GetEngine().Step(engine::FrameInterval());                      // nobody is watching, so nothing is drawn
        if (FightScene() && FightScene()->IsPaused()) host.Tap({480, 320});  // a dialogue is shown
        if (frame % kSign == 0) Answered();
    }
    if (!FightMap() || !FightMap()->settled) {
        ADD_FAILURE() << "a fight has no end";
        return false;
    }
    // Read before LeaveFight, after which the map may be gone.
    const bool isWon = IsFightWon(*FightMap());
    ++(isWon ? wins : defeats);
    LeaveFight(how);
    Answered();
    CloseWindows();
    return isWon;
}

bool Life::FightStage(int stageId) {
    // Measured before the fight, so that the value belongs to the team that went in. A victory
    // stores 0, which any team with some strength exceeds.
    const int combat = Combat();
    const bool isWon = Fight();
    m_lostWith[stageId] = isWon ? 0 : combat;
    return isWon;
}

// A stage that was never fought always has hope. After a defeat with 1,000 the team needs more
// than 1,050.
bool Life::HasHope(int stageId) const {
    constexpr double kStronger = 1.05;
    const auto lost = m_lostWith.find(stageId);
    return lost == m_lostWith.end() || Combat() > lost->second * kStronger;
}

bool Life::FollowFight() {
    constexpr int kLongest = 180;
    for (int second = 0; FightMap() && !FightMap()->settled && second < kLongest; ++second) Pass(1000);
    if (!FightMap() || !FightMap()->settled) {
        ADD_FAILURE() << "a fight of the servers has no end";
        return false;
    }
    const bool isWon = IsFightWon(*FightMap());
    ++(isWon ? wins : defeats);
    LeaveFight(SBattleMode::kLeaveToCity);
    // The way home ends the map first and then needs a new connection. Both are awaited here,
    // because Answered has to send a question.
    EXPECT_TRUE(AwaitOverTime(5, [] { return !FightMap(); }) && AwaitReconnect());
    Answered();
    CloseWindows();
    return isWon;
}

// Sorts twice: by combat value to keep the strongest, then by type to place them. Values of 900,
// 800 and 700 with the types 3, 1 and 1 give the order 800, 700, 900, since the stable sort keeps
// the stronger first among equal types. Without mayGo every hero may go.
LineUp Life::BestTeam(const std::function<bool(int slot, const CGameNpc& hero)>& mayGo) {
    struct SCandidate {
        int32_t slot;
        int combat;
        int place;
    };
    std::vector<SCandidate> team;
    for (int slot = 0; slot < User().GetHeroes().GetHeroCount(); ++slot) {
        CGameNpc* hero = User().GetHeroes().GetHero(slot);
        if (hero && (!mayGo || mayGo(slot, *hero))) {
            team.push_back({slot, hero->GetHeroCombat(), hero->GetNpcInfo()->type});
        }
    }
    std::stable_sort(team.begin(), team.end(), [](const auto& a, const auto& b) { return a.combat > b.combat; });
    team.resize(std::min<size_t>(team.size(), kLineUpSize));
    std::stable_sort(team.begin(), team.end(), [](const auto& a, const auto& b) { return a.place < b.place; });
    LineUp lineUp = kEmptyLineUp;
    std::transform(team.begin(), team.end(), lineUp.begin(), [](const SCandidate& hero) { return hero.slot; });
    return lineUp;
}

void Life::CloseWindows() {
    constexpr int kMost = 20;
    for (int closed = 0; Hud() && closed < kMost; ++closed) {
        engine::Ref<CGameBaseLayer> window;
        for (const auto& child : Hud()->Children()) {
            // The last match stays, so the window added last is closed first. The children are
            // searched again after each frame, as closing changes them.
            if (auto* layer = dynamic_cast<CGameBaseLayer*>(child.Get())) window = layer;
        }
        if (!window) break;
        window->CloseUI();
        Frame();
    }
    CloseBoxes();
}

void Life::CloseBoxes() {
    constexpr int kMost = 20;
    for (int boxes = 0; !Boxes().empty() && boxes < kMost; ++boxes) {
        // An unknown box fails the test but is still tapped away, so the player can go on.
        EXPECT_TRUE(IsExpected(BoxText())) << BoxText();
        TapBox();
    }
}
