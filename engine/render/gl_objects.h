#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace engine {

// What one GL context holds for the textures and materials that were drawn in it.
//
// Each object is shared between this list and its users. Users may end at any time and with any context current, so
// they never call GL; the context deletes the objects that only the list still holds.
// T has a member "const void* owner".
template <class T>
class GlObjects {
public:
    GlObjects() = default;
    GlObjects(const GlObjects&) = delete;
    GlObjects& operator=(const GlObjects&) = delete;
    ~GlObjects() {
        for (const std::shared_ptr<T>& object : m_objects) object->owner = nullptr;
    }

    std::shared_ptr<T> Add(T object) {
        object.owner = this;
        return m_objects.emplace_back(std::make_shared<T>(std::move(object)));
    }
    bool Holds(const std::shared_ptr<T>& object) const { return object && object->owner == this; }
    const std::vector<std::shared_ptr<T>>& All() const { return m_objects; }

    template <class Delete>
    void DeleteUnused(Delete deleteInGl) {
        const auto unused = std::partition(m_objects.begin(), m_objects.end(),
                                           [](const std::shared_ptr<T>& object) { return object.use_count() > 1; });
        std::for_each(unused, m_objects.end(), [&](const std::shared_ptr<T>& object) { deleteInGl(*object); });
        m_objects.erase(unused, m_objects.end());
    }

private:
    std::vector<std::shared_ptr<T>> m_objects;
};

}  // namespace engine
