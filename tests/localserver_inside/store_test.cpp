#include <signal.h>
#include <sqlite3.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "common/model/user/user.h"
#include "tests/common/dice.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr char kFile[] = "realm.db";

// While it lives, this process can write to no file.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &m_limit);
        const rlimit none{0, m_limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_limit);
        signal(SIGXFSZ, m_handler);
    }

private:
    const sighandler_t m_handler = signal(SIGXFSZ, SIG_IGN);
    rlimit m_limit{};
};

class StoreTest : public ProbeTest {
protected:
    // The payments, on which the three records must agree.
    int32_t Paid() {
        const Visit visit = Enter();
        CGameUser& user = *Probe::Annika().user;
        const int32_t pot = Probe::running->pots[0];
        EXPECT_EQ(Probe::PaidBy(user), pot);
        EXPECT_EQ(user.data.money, kGoldOfANewRole - pot);
        return pot;
    }

    std::string WhyNoStart() {
        testing::internal::CaptureStderr();
        EXPECT_FALSE(Start() || servers.PortWasInUse());
        return testing::internal::GetCapturedStderr();
    }

    using Connection = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;
    Connection Execute(const char* sql) {
        servers.Stop();
        sqlite3* connection = nullptr;
        sqlite3_open(folder.Path(kFile).c_str(), &connection);
        EXPECT_EQ(sqlite3_exec(connection, sql, nullptr, nullptr, nullptr), SQLITE_OK);
        return {connection, sqlite3_close};
    }

    static constexpr int kGoldOfANewRole = 5000;
};

class KillTest : public StoreTest, public testing::WithParamInterface<unsigned> {
protected:
    ~KillTest() override { Kill(); }

    // The servers run in a process of their own, until they are killed.
    void Spawn() {
        servers.Stop();
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        m_child = fork();
        if (m_child == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            alarm(120);
            if (!Start() || write(ends[1], &ports, sizeof ports) < 0) _exit(1);
            for (;; usleep(50)) servers.Tick();
        }
        close(ends[1]);
        EXPECT_EQ(read(ends[0], &ports, sizeof ports), static_cast<ssize_t>(sizeof ports));
        close(ends[0]);
    }

    void Kill() {
        if (m_child <= 0) return;
        kill(m_child, SIGKILL);
        waitpid(std::exchange(m_child, 0), nullptr, 0);
    }

private:
    pid_t m_child = 0;
};

TEST_P(KillTest, WhatWasAnsweredIsThereAndNothingTwice) {
    Dice dice(GetParam());
    int32_t paid = 0;
    for (int round = 0; round < 6; ++round) {
        SCOPED_TRACE(round);
        ASSERT_NO_FATAL_FAILURE(Spawn());
        const std::string account = "newcomer" + std::to_string(round);
        Peer registrar(*this, ports.login);
        registrar.Say(c2l::kRegister, SRegistration{account, Digest(kPassword)});
        ASSERT_EQ(registrar.Hear(l2c::kRegisterRet), ELR_OK);
        const Visit newcomer = Knock(account);
        newcomer.peer->Hear(s2c::kRoleList);
        const Visit annika = Enter();

        // The servers are killed while they work: with requests on their way, and some of their answers.
        int32_t asked = paid;
        const int payments = 1 + dice.Below(40);
        const int naming = dice.Below(payments);
        for (int payment = 0; payment < payments; ++payment, ++asked, usleep(dice.Below(300))) {
            if (payment == naming) newcomer.peer->Say(c2s::kCreateRole, account);
            annika.peer->SayBytes(Command(kPay, 1));
            Tick();
        }
        if (dice.OneIn(2)) Until([&] { return annika.peer->HasNews(); });
        Kill();
        for (std::string answer; !(answer = annika.peer->Next()).empty();) EXPECT_EQ(answer, Command(kPaid, ++paid));
        const bool named = !newcomer.peer->Next().empty();

        ASSERT_TRUE(Start());
        const int32_t stored = Paid();
        EXPECT_GE(stored, paid);
        EXPECT_LE(stored, asked);
        paid = stored;
        LogIn(account);
        if (named) Enter(account);
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, KillTest, testing::ValuesIn(Seeds(2)), testing::PrintToStringParamName());

TEST_F(StoreTest, AFullDiskRefusesTheChangeAndPlayGoesOnAfterIt) {
    const Visit visit = Enter();
    visit.peer->SayBytes(Command(kPay, 3));
    EXPECT_EQ(visit.peer->Next(), Command(kPaid, 3));
    const Visit nameless = (servers.AddAccount("bertil", kPassword), Knock("bertil"));
    nameless.peer->Hear(s2c::kRoleList);
    {
        const FullDisk full;
        visit.peer->SayBytes(Command(kPay, 4));
        nameless.peer->Say(c2s::kCreateRole, +"Bertil");
        for (const Visit* one : {&visit, &nameless}) {
            EXPECT_EQ(one->peer->Next(), Bytes(s2c::kCloseReason, +"the change cannot be stored"));
        }
        Peer registrar(*this, ports.login);
        registrar.Say(c2l::kRegister, SRegistration{"cecily", Digest(kPassword)});
        EXPECT_TRUE(registrar.Ends());
        EXPECT_FALSE(servers.AddRole("bertil", 1, "Bertil"));
    }
    EXPECT_EQ(Paid(), 3);
    EXPECT_TRUE(servers.AddAccount("cecily", kPassword) && servers.AddRole("bertil", 1, "Bertil"));
    ASSERT_TRUE(Start());
    EXPECT_EQ(Paid(), 3);
    Enter("bertil");
}

TEST_F(StoreTest, AFullDiskIsNamedAtTheStart) {
    ASSERT_TRUE(Start());
    servers.Stop();
    const FullDisk full;
    EXPECT_FALSE(Start() || servers.PortWasInUse());
}

TEST_F(StoreTest, RecordsComeAndGoUnmarkedAndOneTooLargeRefusesItsTick) {
    Probe::running->texts[1] = "stays";
    Probe::running->texts[UINT64_MAX] = "goes";
    ASSERT_TRUE(Start());
    EXPECT_EQ(Probe::running->texts.erase(UINT64_MAX), 1u);
    clock.Pass(60'000);
    Tick();

    Probe::running->texts[1] = "lost with it";
    Probe::running->texts[2] = std::string(QoPacket::kMaxCapacity, 'x');
    EXPECT_FALSE(servers.AddAccount("bertil", kPassword));
    const std::map<uint64_t, std::string>& texts = Probe::running->texts;
    EXPECT_EQ(texts, (std::map<uint64_t, std::string>{{1, "stays"}}));
}

TEST_F(StoreTest, ADamagedFileIsNamedAndStaysAsItIs) {
    servers.Stop();
    const std::string sound = folder.Read(kFile);
    const auto flipped = [&sound](size_t at) { return std::string(sound).replace(at, 1, 1, sound.at(at) ^ 0x55); };
    Execute("DROP TABLE records; CREATE TABLE recipes (name TEXT)");
    const std::string cases[] = {
        "rubbish", flipped(3), flipped(4096), flipped(sound.find("Annika")), sound.substr(0, 5000), folder.Read(kFile),
    };
    for (const std::string& damaged : cases) {
        SCOPED_TRACE(&damaged - cases);
        folder.Write(kFile, damaged);
        EXPECT_NE(WhyNoStart().find("realm.db is damaged"), std::string::npos);
        EXPECT_TRUE(folder.Read(kFile) == damaged);
    }

    std::filesystem::resize_file(folder.Write(kFile, ""), uint64_t{1} << 40);  // a hole that takes no room
    EXPECT_NE(WhyNoStart().find("realm.db is damaged"), std::string::npos);
    folder.Write(kFile, sound);
    ASSERT_TRUE(Start());
    Enter();
}

TEST_F(StoreTest, RecordsThatTheirFeatureCannotReadStay) {
    servers.Stop();
    {
        Database database;
        uint8_t tooShort = 1;
        ASSERT_EQ(database.Open(folder.Path(kFile)), std::nullopt);
        database.Write("probe.pots", 0, tooShort);
        ASSERT_EQ(database.Commit(), std::nullopt);
    }
    const std::string before = folder.Read(kFile);
    EXPECT_NE(WhyNoStart().find("probe.pots cannot be read"), std::string::npos);
    EXPECT_TRUE(folder.Read(kFile) == before);
}

TEST_F(StoreTest, ALockedFileIsNamedAndOnlyItsOwnerMayReadIt) {
    Connection other = Execute("BEGIN EXCLUSIVE");
    EXPECT_NE(WhyNoStart().find("realm.db is locked"), std::string::npos);
    other.reset();
    ASSERT_TRUE(Start());
    const Visit visit = Enter();

    using std::filesystem::perms;
    for (const char* file : {kFile, "realm.db-wal"}) {
        EXPECT_EQ(std::filesystem::status(folder.Path(file)).permissions(), perms::owner_read | perms::owner_write);
    }
}

}  // namespace
}  // namespace localserver
