#pragma once

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/wire.h"
#include "qo_lib/dict.h"
#include "tests/common/packet_bytes.h"
#include "tests/common/rules_test.h"

// A player who has just entered the world, and a packet for the player's forms.
class AccountTest : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        user = World()->CreateUser();
        user->OnEnterWorld();
    }

    // As if at the other end of the connection: nothing of the first user is left.
    void ReplaceUser() {
        World()->DestroyObject(user);
        World()->RealDestroyObject();
        user = World()->CreateUser();
    }

    static void Set(const char* section, const char* key, const char* value) {
        GetGameSpecialIni()->SetEntry(section, key, value);
    }

    static std::string Block(const std::string& bytes) { return Bytes(static_cast<U16>(bytes.size())) + bytes; }

    static void PutBlock(qo_lib::QoDict& record, const char* key, const std::string& bytes) {
        record.SetMemBuffer(key, bytes.data(), static_cast<int>(bytes.size()));
    }

    CGameUser* user = nullptr;
    qo_lib::QoPacket packet{qo_lib::QoPacket::kMaxCapacity};
};
