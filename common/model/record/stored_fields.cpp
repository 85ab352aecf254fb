/*
 * Saves and loads named blocks and values of a dictionary, with one form describing both
 * directions. Forms report trouble only through the packet's error flag, which is checked and
 * logged once after the form has run. CStoredFields chooses the direction and gathers the
 * failures, so a caller can go through all fields and ask once at the end.
 */
#include "common/model/record/stored_fields.h"

#include "qo_lib/log.h"

using qo_lib::QoPacket;

namespace {

bool RunForm(QoPacket& block, const char* who, const BlockForm& form) {
    form(block);
    if (block.IsError()) qo_lib::qoLog().Error("[%s] Serialize Error!", who);
    return !block.IsError();
}

}  // namespace

QoPacket& BeginBlock() {
    static QoPacket block(QoPacket::kMaxCapacity);  // clearing a new one would take longer than writing everything
    block.BeginWrite();
    return block;
}

bool SaveBlock(qo_lib::QoDict& record, const char* key, const char* who, const BlockForm& form) {
    QoPacket& block = BeginBlock();
    // A failed form stops here, so the block stored earlier under the key stays.
    return RunForm(block, who, form) && record.SetMemPacket(key, block);
}

bool LoadBlock(qo_lib::QoDict& record, const char* key, const char* who, const BlockForm& form) {
    QoPacket* block = FindBlock(record, key);
    return !block || RunForm(*block, who, form);
}

QoPacket* FindBlock(qo_lib::QoDict& record, const char* key) {
    QoPacket* block = record.GetMemPacket(key);
    return block && block->GetDataSize() > 0 ? block : nullptr;
}

void CStoredFields::operator()(std::string_view key, std::string& text) {
    if (m_saving) {
        m_record.SetString(key, text);
    } else {
        text = m_record.GetString(key);
    }
}

void CStoredFields::Form(const char* key, const BlockForm& form) {
    // The call comes first and |= doesn't short-circuit, so later blocks are still processed after
    // a failure, and a later success can't hide it.
    m_failed |= !(m_saving ? SaveBlock : LoadBlock)(m_record, key, m_who, form);
}
