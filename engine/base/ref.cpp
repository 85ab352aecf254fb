#include "engine/base/ref.h"

#include <limits>

namespace engine {

void Counted::Drop() const {
    if (--m_references > 0) return;
    // A destructor may call something that holds the object for a moment; that must not delete it twice.
    m_references = std::numeric_limits<int>::max() / 2;
    delete this;
}

}  // namespace engine
