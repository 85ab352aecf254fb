#include "qo_lib/http_message.h"

#include <strings.h>

#include <charconv>
#include <vector>

#include "qo_lib/util.h"

namespace qo_lib {
namespace {

constexpr std::string_view kLineEnd = "\r\n";
constexpr std::string_view kBlankLine = "\r\n\r\n";
constexpr size_t kShortestRequestLine = 10;
constexpr size_t kLongestRequestLine = 4095;
constexpr size_t kLongestParameters = 1000;

constexpr const char kNotFoundPage[] =
    "<html>\r\n"
    "<head><title>404 Not Found</title></head>\r\n"
    "<body bgcolor=\"white\">\r\n"
    "<center><h1>404 Not Found</h1></center>\r\n"
    "<hr><center>tolvarne_http</center>\r\n"
    "</body>\r\n"
    "</html>\r\n"
    "<!-- The padding to disable MSIE's friendly error page -->";

bool IsLetter(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

std::string MakeAnswer(const char* head, const std::string& body, const char* headEnd, bool headOnly) {
    std::string answer = head + std::to_string(body.size()) + headEnd;
    if (!headOnly) answer += body;
    return answer;
}

}  // namespace

bool CHttpParamParser::parse(std::string_view text) {
    m_values.clear();
    if (text.size() > kLongestParameters) return false;
    for (size_t start = 0; start < text.size(); ++start) {
        if (!IsLetter(text[start])) continue;
        const size_t equals = text.find('=', start);
        if (equals == text.npos) break;
        const size_t end = std::min(text.find('&', equals), text.size());
        m_values.emplace(text.substr(start, equals - start), text.substr(equals + 1, end - equals - 1));
        start = end;
    }
    return true;
}

const std::string* CHttpParamParser::Find(const std::string& name) const {
    const auto found = m_values.find(name);
    return found == m_values.end() ? nullptr : &found->second;
}

// Each also matches when only its beginning has arrived.
const CHttpParser::Start* CHttpParser::FindStart(std::string_view received) {
    static constexpr Start kStarts[] = {
        {"GET ", kGet, false},
        {"HEAD ", kGet, true},
        {"POST ", kPost, false},
        {"HTTP/", kResponse, false},
    };
    for (const Start& start : kStarts) {
        if (received.substr(0, start.text.size()) == start.text.substr(0, received.size())) return &start;
    }
    return nullptr;
}

int CHttpParser::parse(const char* bytes, int length) {
    *this = CHttpParser();
    const std::string_view received(bytes, static_cast<size_t>(length));
    const Start* start = FindStart(received);
    if (!start) return -1;
    const size_t headEnd = received.find(kBlankLine);
    if (headEnd == received.npos) return 0;

    const size_t lineEnd = received.find(kLineEnd);
    if (!ParseRequestLine(*start, received.substr(0, lineEnd))) return -1;
    ParseHeaders(received.substr(lineEnd, headEnd - lineEnd));
    size_t bodySize = 0;
    if (m_method != kGet && !ParseContentLength(bodySize)) return -1;

    const std::string_view rest = received.substr(headEnd + kBlankLine.size());
    if (rest.size() < bodySize) return 0;
    m_body = rest.substr(0, bodySize);
    m_parameters.parse(GetParameterText());
    return static_cast<int>(received.size() - rest.size() + bodySize);
}

bool CHttpParser::ParseRequestLine(const Start& start, std::string_view line) {
    if (line.size() < kShortestRequestLine || line.size() > kLongestRequestLine) return false;
    m_method = start.method;
    m_headOnly = start.headOnly;
    if (m_method == kResponse) return true;

    const size_t afterMethod = start.text.size();
    const size_t end = line.find(" HTTP", afterMethod - 1);
    if (end == line.npos) return false;
    const std::string_view target = line.substr(0, end).substr(std::min(end, afterMethod));
    const size_t pathEnd = std::min(target.find('?'), target.size());
    m_path = target.substr(0, pathEnd);
    if (pathEnd < target.size()) m_query = target.substr(pathEnd + 1);
    return true;
}

void CHttpParser::ParseHeaders(std::string_view text) {
    std::vector<std::string> lines;
    SplitString(std::string(text), lines, "\r\n", true);
    for (const std::string& line : lines) {
        const size_t colon = line.find(':');
        if (colon == line.npos) continue;
        std::string value = line.substr(colon + 1);
        m_headers.emplace(line.substr(0, colon), GetAllZero(value));
    }
}

bool CHttpParser::ParseContentLength(size_t& size) const {
    const std::string* text = FindHeader("Content-Length");
    if (!text) return true;
    const char* end = text->data() + text->size();
    const auto [stop, error] = std::from_chars(text->data(), end, size);
    return error == std::errc() && stop == end && size < kSizeLimit;
}

const std::string* CHttpParser::FindHeader(const std::string& name) const {
    const auto found = m_headers.find(name);
    return found == m_headers.end() ? nullptr : &found->second;
}

bool CHttpParser::IgnoreCase::operator()(const std::string& left, const std::string& right) const {
    return strcasecmp(left.c_str(), right.c_str()) < 0;
}

std::string CHttpResponseMaker::make_ok(const std::string& body, bool headOnly) {
    return MakeAnswer("HTTP/1.1 200 OK\r\nContent-Length: ", body,
                      "\r\nContent-Type: text/html;charset=utf-8\r\nConnection: Keep-Alive\r\n\r\n", headOnly);
}

std::string CHttpResponseMaker::make_404_error(bool headOnly) {
    return MakeAnswer(
        "HTTP/1.1 404 Not Found\r\n"
        "Server: tolvarne_http\r\n"
        "Content-Type: text/html; charset=UTF-8\r\n"
        "Content-Length: ",
        kNotFoundPage, "\r\nConnection: keep-alive\r\n\r\n", headOnly);
}

}  // namespace qo_lib
