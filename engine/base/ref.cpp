#include "engine/base/ref.h"

#include <limits>

namespace engine {

void Counted::Drop() const {
    if (--m_references > 0) return;
    // The destructor may call code that holds the object for a moment. That must not delete the object a second time.
    m_references = std::numeric_limits<int>::max() / 2;
    delete this;
}

}  // namespace engine
