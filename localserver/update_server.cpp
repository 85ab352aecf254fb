/*
 * Answers HTTP requests for the area table, the version answer, the package list and files from
 * the given folders, and can spoil an answer on purpose. Start prepares everything that requests
 * need and then launches the thread, where Run ticks the sockets and sends delayed answers when
 * they are due. OnRequest finds the page first and asks for a fault only if there is one.
 */
#include "localserver/update_server.h"

#include <algorithm>
#include <cctype>

#include "localserver/areas.h"
#include "localserver/store/secrets.h"
#include "qo_lib/http_message.h"

namespace localserver {
namespace {

constexpr std::string_view kAreaTablePath = "/orvik/areainfo.csv";
constexpr std::string_view kRoot = "/orvik/android/";
constexpr std::string_view kPackages = "packages/";
constexpr char kVersionPage[] = "proversion";
constexpr char kResourcePage[] = "resversion";

bool StartsWith(std::string_view text, std::string_view start) {
    return text.substr(0, start.size()) == start;
}

// Such a name cannot leave its folder.
bool IsPlainName(std::string_view name) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '_' || c == '-'; };
    // A slash is not among the allowed characters and a leading dot is refused, so neither "a/b"
    // nor ".." passes, while "1.0.1.zip" does.
    return !name.empty() && name.front() != '.' && std::all_of(name.begin(), name.end(), isPlain);
}

// Expects a name for which FindPage has found something, so whatever is left at the end counts as
// the notice.
Step StepOf(const std::string& name) {
    if (name == kVersionPage) return Step::kVersion;
    if (name == kResourcePage) return Step::kResourceList;
    return StartsWith(name, kPackages) ? Step::kPackage : Step::kNotice;
}

void Push(qo_lib::QoHttpSocket& socket, std::string_view bytes) {
    socket.PushData(bytes.data(), static_cast<int>(bytes.size()));
}

qo_lib::Qo_NetSimple& Sockets() {
    return *static_cast<qo_lib::Qo_NetSimple*>(qo_lib::QoBase::Instance().GetEnginePtr("netsimple"));
}

}  // namespace

// The flag must be set before the wake-up, or the thread could wake, still see false and go back
// to sleep. Without a successful Start there is no thread to end.
UpdateServer::~UpdateServer() {
    if (!m_thread.joinable()) return;
    m_stopping = true;
    Sockets().GetWatch().Wake();
    m_thread.join();
}

bool UpdateServer::Start(uint16_t port, std::vector<Path> folders, const std::string& appVersion, uint16_t listPort) {
    if (!Init(kHost, port)) return false;
    m_port = QoHttpServer::GetPort();
    m_folders = std::move(folders);
    const std::pair<std::string, std::string> values[] = {
        {"notice", "notice"}, {"versionName", appVersion}, {"ServerIp", kHost}, {"port", std::to_string(listPort)}};
    // An appVersion of "1.2.0" adds the lines "[versionName]" and "default = 1.2.0".
    for (const auto& [section, value] : values) m_versionAnswer += "[" + section + "]\ndefault = " + value + "\n";
    // The thread reads the folders and the version answer without a lock, so both must be complete
    // by now and stay unchanged.
    m_thread = std::thread(&UpdateServer::Run, this);
    return true;
}

// Needs a Start with at least one folder before it. The file is replaced in one step, so a request
// served meanwhile reads the whole old package or the whole new one.
bool UpdateServer::AddPackage(const std::string& version, std::string_view bytes) const {
    const Path folder = m_folders.front() / kPackages;
    std::error_code ignored;  // writing will show it
    std::filesystem::create_directories(folder, ignored);
    return IsPlainName(version) && ReplaceFile(folder / (version + ".zip"), bytes);
}

void UpdateServer::Run() {
    constexpr int kLongestSleepMs = 100;
    constexpr int kSleepWhileDelayingMs = 5;
    while (!m_stopping) {
        Sockets().Tick();
        m_delayed.remove_if([this](const Delayed& answer) {
            // Until its time has come, an answer is kept only while its socket can still take
            // data; otherwise it is dropped unsent.
            if (Clock::now() < answer.due) return !CanPushData(answer.socket);
            Response(answer.socket, answer.body);
            return true;
        });
        // While an answer is waiting, the short sleep keeps it from going out much later than it
        // is due.
        Sockets().GetWatch().Wait(m_delayed.empty() ? kLongestSleepMs : kSleepWhileDelayingMs);
    }
}

void UpdateServer::OnRequest(qo_lib::QoHttpSocket* socket, int, const std::string& path, const std::string&) {
    // A path outside the root becomes an empty name, which FindPage refuses, so it ends in a 404.
    // Neither that nor the area table uses up a fault.
    const std::string name = StartsWith(path, kRoot) ? path.substr(kRoot.size()) : "";
    if (path == kAreaTablePath) {
        Response(socket, kAreaTable);
    } else if (std::optional<std::string> page = FindPage(name); !page) {
        Response404Error(socket);
    } else if (const std::optional<Fault> fault = m_faults.Take(StepOf(name))) {
        Misbehave(*socket, *fault, std::move(*page));
    } else if (!Response(socket, *page)) {
        socket->Close();
    }
}

std::optional<std::string> UpdateServer::FindPage(const std::string& name) const {
    // The prefix contains a slash, so it is taken off before the check: "packages/1.0.1.zip" is
    // judged as "1.0.1.zip", and "packages/a/b" is refused.
    if (!IsPlainName(StartsWith(name, kPackages) ? name.substr(kPackages.size()) : name)) return std::nullopt;
    for (const Path& folder : m_folders) {
        // Files win over generated answers, so a file named like the version page or the package
        // list replaces it.
        if (std::optional<std::string> content = ReadFile(folder / name)) return content;
    }
    if (name == kVersionPage) return m_versionAnswer;
    if (name == kResourcePage) return ListPackages();
    return std::nullopt;
}

std::string UpdateServer::ListPackages() const {
    std::string list;
    for (const Path& file : ListFiles(m_folders.front() / kPackages, ".zip")) {
        const std::string name = std::string(kPackages) + file.filename().string();
        // The package is looked up just as a request would do it, so the hash belongs to the bytes
        // that a download gets, even if the name exists in several folders. A file that can't be
        // served is left out of the list. A line reads "1.0.1,packages/1.0.1.zip," and then the
        // hash.
        const std::optional<std::string> package = FindPage(name);
        if (package) list += file.stem().string() + "," + name + "," + Sha256Hex(*package) + "\n";
    }
    return list;
}

void UpdateServer::Misbehave(qo_lib::QoHttpSocket& socket, const Fault& fault, std::string body) {
    const int value = std::max(fault.value, 0);
    switch (fault.kind) {
        case Fault::kRefuse:
            // A value of 0 or less means 503; any other is sent as the status itself.
            return Push(socket, "HTTP/1.1 " + std::to_string(value ? value : 503) + " No\r\nContent-Length: 0\r\n\r\n");
        case Fault::kDelay:
            return m_delayed.push_back({&socket, Clock::now() + std::chrono::milliseconds(value), std::move(body)});
        case Fault::kSilence:
            // The socket stays open, so the client waits for an answer that doesn't come.
            return;
        case Fault::kCutCommand:
            // Here the body is cut before it becomes an answer, whereas kCutFrame cuts the
            // finished answer. A value beyond the body's length leaves it whole.
            body.resize(std::min<size_t>(body.size(), value));
            [[fallthrough]];
        case Fault::kOutOfOrder:  // a connection has one answer at a time
            Response(&socket, body);
            return;
        case Fault::kCutFrame: {
            const std::string answer = qo_lib::CHttpResponseMaker::make_ok(body, false);
            // At least one byte is missing, even with an empty body: a body of 10 bytes loses 10 /
            // 2 + 1 = 6.
            Push(socket, std::string_view(answer).substr(0, answer.size() - body.size() / 2 - 1));
            return socket.Close();
        }
        case Fault::kDrop:
            return socket.Close();
    }
}

}  // namespace localserver
