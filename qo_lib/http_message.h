#pragma once

#include <map>
#include <string>
#include <string_view>

namespace qo_lib {

// The parameters of a query or a form, "x=1&y=2", exactly as they were sent. Nothing is decoded.
class CHttpParamParser {
public:
    // Names begin with a letter, and only the first value of a repeated name counts. A text with more than 1000
    // characters isn't accepted as a parameter list: it returns false and leaves no parameters.
    bool parse(std::string_view text);
    const std::string* Find(const std::string& name) const;

private:
    std::map<std::string, std::string> m_values;
};

// One HTTP message at the front of received bytes, split into its parts.
//
// Query and body are views into those bytes and valid as long as they are. The rest is copied.
class CHttpParser {
public:
    enum Method { kGet = 1, kPost = 2, kResponse = 3 };
    static constexpr int kSizeLimit = 131078;  // a message is smaller than this

    // The length of the whole message, 0 while a part of it is missing, -1 when this isn't a message.
    int parse(const char* bytes, int length);

    int GetMethod() const { return m_method; }
    bool IsHeadOnly() const { return m_headOnly; }  // a GET that only wants the answer's header
    const std::string& GetPath() const { return m_path; }
    std::string_view GetQuery() const { return m_query; }
    std::string_view GetBody() const { return m_body; }
    const std::string* FindHeader(const std::string& name) const;  // in upper or lower case

    // The parameters of the request: the body of a POST, otherwise the query.
    std::string_view GetParameterText() const { return m_body.empty() ? m_query : m_body; }
    const CHttpParamParser& GetParameters() const { return m_parameters; }

private:
    struct Start {
        std::string_view text;
        Method method;
        bool headOnly;
    };
    struct IgnoreCase {
        bool operator()(const std::string& left, const std::string& right) const;
    };

    static const Start* FindStart(std::string_view received);
    bool ParseRequestLine(const Start& start, std::string_view line);
    void ParseHeaders(std::string_view lines);
    bool ParseContentLength(size_t& size) const;

    int m_method = 0;
    bool m_headOnly = false;
    std::string m_path;
    std::string_view m_query;
    std::string_view m_body;
    std::map<std::string, std::string, IgnoreCase> m_headers;
    CHttpParamParser m_parameters;
};

// The server's answers as text.
class CHttpResponseMaker {
public:
    static std::string make_ok(const std::string& body, bool headOnly);
    static std::string make_404_error(bool headOnly);
};

}  // namespace qo_lib
