#include "qo_lib/http.h"

#include <curl/curl.h>

#include <memory>
#include <mutex>

#include "qo_lib/log.h"

namespace qo_lib {
namespace {

// In the order of curl_infotype.
constexpr const char* kDebugPrefixes[] = {"[TEXT]",     "[HEADER_IN]",   "[HEADER_OUT]",  "[DATA_IN]",
                                          "[DATA_OUT]", "[DATA_SSL_IN]", "[DATA_SSL_OUT]"};
static_assert(CURLINFO_SSL_DATA_OUT == 6 && CURLINFO_END == 7);

using Transfer = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
using Sink = std::function<bool(std::string_view)>;
using HeaderList = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

int LogPiece(CURL*, curl_infotype kind, char* bytes, size_t size, void*) {
    if (kind < CURLINFO_END) qoLog().Notice("%s%.*s", kDebugPrefixes[kind], static_cast<int>(size), bytes);
    return 0;
}

size_t AppendPiece(char* bytes, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(bytes, size * count);
    return size * count;
}

size_t PassPiece(char* bytes, size_t size, size_t count, void* sink) {
    return (*static_cast<Sink*>(sink))({bytes, size * count}) ? size * count : 0;
}

HeaderList MakeHeaderList(const QoHttpClient::Headers& headers) {
    curl_slist* list = nullptr;
    for (const std::string& header : headers) {
        if (!header.empty()) list = curl_slist_append(list, header.c_str());
    }
    return HeaderList(list, &curl_slist_free_all);
}

// The update's thread makes requests too.
struct {
    std::mutex mutex;
    std::string file;
} g_trust;

void Trust(CURL* curl, const std::string& file) {
    if (file.empty()) return;
    curl_easy_setopt(curl, CURLOPT_CAINFO, file.c_str());
    // otherwise the system's folder is trusted as well as the file
    curl_easy_setopt(curl, CURLOPT_CAPATH, nullptr);
}

void Aim(CURL* curl, const std::string& url, std::string& received) {
    {
        const std::lock_guard lock(g_trust.mutex);
        Trust(curl, g_trust.file);
    }
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &AppendPiece);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &received);
    curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
}

}  // namespace

void TrustCertificatesIn(const std::string& file) {
    const std::lock_guard lock(g_trust.mutex);
    g_trust.file = file;
}

bool QoHttpClient::Init() {
    return curl_global_init(CURL_GLOBAL_ALL) == CURLE_OK;
}

void QoHttpClient::Exit() {
    curl_global_cleanup();
}

int QoHttpClient::Get(const std::string& url, std::string& response, const Headers* headers,
                      const std::string& cookie) const {
    return Perform(url, nullptr, response, headers, nullptr, cookie);
}

int QoHttpClient::Post(const std::string& url, const std::string& body, std::string& response, const Headers* headers,
                       const std::string& cookie) const {
    return Perform(url, &body, response, headers, nullptr, cookie);
}

int QoHttpClient::Gets(const std::string& url, std::string& response, const Headers* headers, const char* trustFile,
                       const std::string& cookie) const {
    return Perform(url, nullptr, response, headers, trustFile, cookie);
}

int QoHttpClient::Posts(const std::string& url, const std::string& body, std::string& response, const Headers* headers,
                        const char* trustFile, const std::string& cookie) const {
    return Perform(url, &body, response, headers, trustFile, cookie);
}

int QoHttpClient::Perform(const std::string& url, const std::string* body, std::string& response,
                          const Headers* headers, const char* trustFile, const std::string& cookie) const {
    const Transfer transfer(curl_easy_init(), &curl_easy_cleanup);
    if (!transfer) return CURLE_FAILED_INIT;
    CURL* curl = transfer.get();

    if (m_debug) {
        curl_easy_setopt(curl, CURLOPT_VERBOSE, 1L);
        curl_easy_setopt(curl, CURLOPT_DEBUGFUNCTION, &LogPiece);
    }
    const HeaderList headerList = MakeHeaderList(headers ? *headers : Headers());
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headerList.get());
    if (body) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body->c_str());
    }
    if (!cookie.empty()) curl_easy_setopt(curl, CURLOPT_COOKIELIST, ("Set-Cookie:" + cookie).c_str());

    std::string received;
    Aim(curl, url, received);
    Trust(curl, trustFile ? trustFile : "");
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, kHttpTimeoutSeconds);
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, kHttpTimeoutSeconds);

    const CURLcode result = curl_easy_perform(curl);
    if (result == CURLE_OK) response += received;
    return result;
}

struct QoHttpTransfer::State {
    std::string body;
    char failure[CURL_ERROR_SIZE] = "";
    Sink sink;
    std::optional<int> result;
    Transfer transfer{curl_easy_init(), &curl_easy_cleanup};
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> driver{curl_multi_init(), &curl_multi_cleanup};
};

QoHttpTransfer::QoHttpTransfer(const std::string& url, Method method) : m_state(std::make_unique<State>()) {
    CURL* curl = m_state->transfer.get();
    Aim(curl, url, m_state->body);
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, m_state->failure);
    if (method == kHead) curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // otherwise the end would wait for a silent name server
    if (curl_multi_add_handle(m_state->driver.get(), curl) != CURLM_OK) m_state->result = CURLE_FAILED_INIT;
}

QoHttpTransfer::~QoHttpTransfer() {
    curl_multi_remove_handle(m_state->driver.get(), m_state->transfer.get());
}

void QoHttpTransfer::StreamTo(long silentSeconds, Sink sink) {
    m_state->sink = std::move(sink);
    CURL* curl = m_state->transfer.get();
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &PassPiece);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &m_state->sink);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, kHttpTimeoutSeconds);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, silentSeconds);
}

void QoHttpTransfer::Wait(int milliseconds) {
    curl_multi_poll(m_state->driver.get(), nullptr, 0, milliseconds, nullptr);
}

std::optional<int> QoHttpTransfer::Poll() {
    if (m_state->result) return m_state->result;
    int count = 0;
    if (curl_multi_perform(m_state->driver.get(), &count) != CURLM_OK) {
        m_state->result = CURLE_FAILED_INIT;
    } else if (const CURLMsg* end = curl_multi_info_read(m_state->driver.get(), &count)) {
        long status = 0;
        curl_easy_getinfo(m_state->transfer.get(), CURLINFO_RESPONSE_CODE, &status);
        // Redirections aren't followed, because their text isn't the requested page. Login pages of public networks
        // answer like this.
        m_state->result = status >= 300 ? CURLE_HTTP_RETURNED_ERROR : end->data.result;
    }
    return m_state->result;
}

std::string QoHttpTransfer::GetFailure() const {
    if (!m_state->result) return "no answer";
    return *m_state->failure ? m_state->failure : curl_easy_strerror(static_cast<CURLcode>(*m_state->result));
}

const std::string& QoHttpTransfer::GetBody() const {
    return m_state->body;
}

uint64_t QoHttpTransfer::GetAnnouncedSize() const {
    curl_off_t size = 0;
    curl_easy_getinfo(m_state->transfer.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    return size > 0 ? static_cast<uint64_t>(size) : 0;
}

}  // namespace qo_lib
