#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/services/json.h"

namespace engine {

// A key in a layout file, and what its value does to a T.
template <class T>
struct Field {
    std::string_view key;
    void (*apply)(T& target, const Json& value);
};

// The members of one JSON object. It records which members were read, so a mistyped key is found.
class Fields {
public:
    explicit Fields(const Json& object) : m_object(object), m_members(object.Members()), m_asked(m_members.size()) {}

    Json operator[](std::string_view key);

    // The keys of the table that exist in the object, in the table's order.
    template <class T, size_t count>
    void Apply(const Field<T> (&table)[count], T& target) {
        for (const Field<T>& field : table) {
            if (const Json* value = Ask(field.key)) field.apply(target, *value);
        }
    }

    void FailUnasked(std::string_view kind) const;

private:
    const Json* Ask(std::string_view key);

    const Json m_object;
    const std::vector<Json> m_members;
    std::vector<bool> m_asked;
};

// Looks a text up in a table of names. An unknown text fails the file and gives the table's first value.
template <class T, size_t count>
T Choose(const Json& value, const std::pair<std::string_view, T> (&choices)[count]) {
    const std::string chosen = value.Text();
    for (const auto& [name, meaning] : choices) {
        if (name == chosen) return meaning;
    }
    std::string names;
    for (const auto& choice : choices) names += (names.empty() ? "" : ", ") + std::string(choice.first);
    value.Fail('"' + chosen + "\" is none of " + names);
    return choices[0].second;
}

}  // namespace engine
