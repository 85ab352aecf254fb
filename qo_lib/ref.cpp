#include "qo_lib/ref.h"

#include "qo_lib/log.h"

namespace qo_lib {

void QoRefBase::AddRef() {
    if (m_references.fetch_add(1) == 0) qoLog().Error("[QoRefBase::AddRef] m_nRef == 0!!!!!!");
}

void QoRefBase::Release() {
    int held = m_references;
    do {
        if (held == 0) {
            qoLog().Error("[QoRefBase::Release] m_nRef == 0!!!!!!");
            return;
        }
    } while (!m_references.compare_exchange_weak(held, held - 1));
    if (held == 1) delete this;
}

}  // namespace qo_lib
