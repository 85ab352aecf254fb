#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "desktop/touring/target.h"
#include "localserver/local_servers.h"

class CGameUser;

namespace desktop {

using namespace std::chrono_literals;

class Charges;
class Rig;
struct Options;

// A player's way through a feature, with taps and its own local servers. desktop/README.md explains how to write
// one, and tours/misc.cpp is the one to copy.
//
//     tour.BeginInCity("King's Meadow");
//     tour.TapBuilding(kFuncMail);
//     tour.Expect(Window(kFuncMail));
//     tour.Picture("mailbox");
//
// A call that can't do its work ends the tour with a message, so tours need no checks of their own. Every function with
// a target waits for it. All times are the game's: a tour takes no more real time than its frames need.
class Tour {
public:
    using Span = std::chrono::milliseconds;
    static constexpr Span kPatience = 15s;

    Tour(const Options& options, std::string pictureFolder);  // the servers run, but the game doesn't yet
    ~Tour();

    // The ways in and out. They are in ways.cpp.
    void BeginInCity(const std::string& server);    // with a new account and a new role; again for a second player
    void BeginWithRole(const std::string& server);  // the same up to the name, whatever follows
    void Start();                                   // the game, at its logo
    void Quit();
    void ComeBack();             // starts the game, quitting it first if need be, and logs in to the city
    void ComeBackToLoginShop();  // the same, with the offer that shows itself from a certain level on still open
    void DropConnection();
    void RestartServers();
    void ExpectReconnect();

    // Touches. A tap waits until masks are gone, scrolls to its target and waits until that stands still.
    void Tap(const Target& target);
    void TapBuilding(EFUNC_TYPE id);
    void TapMenu(EFUNC_TYPE id);      // its button on the HUD, in the pull-down menu or in the activity list
    void Hold(const Target& target);  // for a second, and on until Lift
    void Move(engine::Vec2 way);      // the finger that is held
    void Lift();
    void Drag(const Target& from, engine::Vec2 way);
    void DragUntil(const Target& list, engine::Vec2 way, const Target& sought);  // for a row that doesn't exist yet
    void Type(const Target& box, const std::string& text);                       // in place of what it holds
    void PressEnter();
    void PressBack();

    // Time, for both ends. A tour begins on a Monday at noon.
    void Wait(Span span);                  // frame by frame
    void Skip(std::chrono::seconds span);  // hours and days; players in the game stay connected
    void LetServersRest(bool rest);        // so that the wait for an answer can be seen

    // Each waits until it is so; give a fight more patience.
    void Expect(const Target& target, Span patience = kPatience);
    void ExpectNo(const Target& target, Span patience = kPatience);
    void Expect(const std::string& what, const std::function<bool()>& isSo, Span patience = kPatience);
    void ExpectSameOnServers();  // all that the whole user carries: purse, heroes, bags, counters

    CGameUser& User();                                               // the client's; call it again each time
    localserver::PlayerState UserOnServers();                        // while the player is in the game
    void Give(localserver::Gift gift, int amount, uint32_t id = 0);  // things that would take the player long to earn
    localserver::LocalServers& Servers();

    // Ends a step with its picture. The step fails when either end has logged an error or a warning (everything that is
    // missing is logged), or when a text shows a language key or a placeholder, leaves its frame or the screen, or is
    // covered.
    void Picture(const std::string& name);  // when the answers have come and all has moved into place
    void Glimpse(const std::string& name);  // at once
    void Excuse(std::string words);         // in this step, faults whose message contains these words are expected

    bool LogsInByChannel() const { return m_logsInByChannel; }
    std::chrono::duration<double> RealTime() const;  // since it began, without the pictures

    // Plays the tour to its end. Returns nothing, or the reason for a failure, which also leaves "failed.png" among the
    // pictures.
    std::string Play(const std::function<void(Tour&)>& story);

private:
    using Clock = std::chrono::steady_clock;

    [[noreturn]] static void Fail(const std::string& why);
    bool Await(const std::function<bool()>& isSo, Span patience);
    bool AwaitsAnswer() const;
    engine::Vec2 Aim(const Target& target);
    void ScrollTo(const Target& target);
    void Swipe(engine::Vec2 from, engine::Vec2 way);
    void Check(std::vector<std::string> faults);
    std::vector<std::string> FindFitFaults(const engine::Image& picture);
    engine::Image Save(const std::string& name);
    std::string Report(const std::string& why);

    void PassTitle();
    void ChooseServer(const std::string& server);
    void ExpectCity();
    void CloseLoginShop();

    const std::unique_ptr<Rig> m_rig;
    const std::unique_ptr<Charges> m_charges;
    const std::string m_pictureFolder;
    const bool m_logsInByChannel;
    const bool m_losesSurface;
    Clock::time_point m_start = Clock::now();  // moves on by the time of each picture
    std::string m_lastPicture;
    int m_pictureCount = 0;
    int m_touchCount = 0;
    int m_accountCount = 0;
    std::vector<std::string> m_excuses;
    engine::Vec2 m_finger;
};

// In the tour's own file, desktop/tours/NAME.cpp: const RegisterTour registration("NAME", Play);
struct RegisterTour {
    RegisterTour(const char* name, void (*story)(Tour&));
};

}  // namespace desktop
