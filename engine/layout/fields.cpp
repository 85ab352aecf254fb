/*
 * Finds members of a JSON object by key and marks them as asked, so that FailUnasked can report
 * the rest after all reads.
 */
#include "engine/layout/fields.h"

namespace engine {

Json Fields::operator[](std::string_view key) {
    const Json* value = Ask(key);
    return value ? *value : m_object[key];
}

void Fields::FailUnasked(std::string_view kind) const {
    for (size_t i = 0; i < m_members.size(); ++i) {
        if (m_asked[i]) continue;
        m_members[i].Fail("is no key of this " + std::string(kind) + ", or stands twice");
    }
}

const Json* Fields::Ask(std::string_view key) {
    for (size_t i = 0; i < m_members.size(); ++i) {
        // The first match wins, so a second member with the same key stays unasked.
        if (m_members[i].Key() != key) continue;
        m_asked[i] = true;
        return &m_members[i];
    }
    return nullptr;
}

}  // namespace engine
