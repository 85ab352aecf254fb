/*
 * Puts a player into the game with the camp war map open, feeds messages straight into the camp
 * war system and checks which requests reach the servers. OpenMap has to run first, since the
 * other helpers work on the running client. Tell writes plain fields, TellBy lets a callback write
 * them, and both end in Receive.
 */
#pragma once

#include <algorithm>

#include "client/systems/camp_war_client.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/entrances.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

// A player of the veterans' server with the open map of the camp war. The tests send all messages, and the servers
// answer nothing themselves.
class CampWarUiTest : public OnlineTest {
protected:
    using QoPacket = qo_lib::QoPacket;

    void OpenMap() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        // Set before the map opens, so that whatever it asks for while opening stays unanswered
        // too.
        servers.AddFault({Step::kSystemMessage, Fault::kSilence});
        Enter(kFuncCampWar);
        ASSERT_TRUE(FindWindow(kFuncCampWar));
    }

    static void Receive(int16_t id, QoPacket& answer) {
        answer.BeginRead();
        EXPECT_TRUE(CampWarSystem()->ProcessCmd(id, answer)) << id;
        EXPECT_FALSE(answer.IsError());
        ::App()->Link().AwaitedReplies().AnswerAll(static_cast<int16_t>(CampWarSystem()->GetIndex()));
    }
    template <class Write>
    static void TellBy(int16_t id, const Write& write) {
        QoPacket answer(QoPacket::kMaxCapacity);
        write(answer);
        Receive(id, answer);
    }
    template <class... Fields>
    static void Tell(int16_t id, Fields... fields) {
        TellBy(id, [&](QoPacket& answer) { WriteFields(answer, fields...); });
    }

    // Such a request reaches the servers.
    template <class... Fields>
    bool Sends(int16_t id, Fields... fields) {
        // The whole packet is compared, so the fields must have the very types of the real
        // request, not just equal values.
        const std::string request =
            Bytes(kGameSystemMessage, static_cast<int16_t>(CampWarSystem()->GetIndex()), id, fields...);
        return Await([&] {
            const std::vector<std::string> packets = servers.TakeReceived(kRole);
            return std::find(packets.begin(), packets.end(), request) != packets.end();
        });
    }

    static const engine::Widget* Find(ECampPanel panel, int tag) {
        // Null when the panel is closed as well as when it has no such widget.
        return FindCampPanel(panel) ? FindCampPanel(panel)->Find<engine::Widget>(tag) : nullptr;
    }
    static bool IsAllowed(ECampPanel panel, int tag) {
        return Find(panel, tag) && Find(panel, tag)->IsShown() && Find(panel, tag)->IsEnabled();
    }
};
