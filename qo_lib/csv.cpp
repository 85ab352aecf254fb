#include "qo_lib/csv.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "qo_lib/csv_place.h"
#include "qo_lib/packet.h"

namespace qo_lib {

int QoCsvValue::Int() const {
    char* end = nullptr;
    const long long number = std::strtoll(m_text, &end, 10);
    const int value = static_cast<int>(number);
    if (*end || value != number) CheckNumber(m_text, end, value == number);
    return value;
}
uint32_t QoCsvValue::Dword() const {
    char* end = nullptr;
    const unsigned long long number = std::strtoull(m_text, &end, 10);
    const bool fits = static_cast<int64_t>(number) <= UINT32_MAX;  // also for a number below 0
    if (*end || !fits) CheckNumber(m_text, end, fits);
    return static_cast<uint32_t>(number);
}
double QoCsvValue::Double() const {
    char* end = nullptr;
    const double number = std::strtod(m_text, &end);
    if (*end) CheckNumber(m_text, end);
    return number;
}

QoCsv::~QoCsv() {
    ForgetCell();
}

void QoCsv::Reset() {
    ForgetCell();
    m_asked.clear();
    m_missing.clear();
    m_columns.clear();
    m_lines.clear();
    m_texts.clear();
    m_recordCount = 0;
    m_titleLine = -1;
}

int QoCsv::FindLineByStr(const char* text) const {
    const auto holdsText = [text](const QoCsvLine& line) {
        return std::any_of(line.m_fields.begin(), line.m_fields.end(),
                           [text](const QoCsvValue& field) { return std::strcmp(field.Str(), text) == 0; });
    };
    const auto found = std::find_if(m_lines.begin(), m_lines.end(), holdsText);
    return found == m_lines.end() ? -1 : static_cast<int>(found - m_lines.begin());
}

bool QoCsv::SetTitleLine(int line) {
    if (line < 0 || line >= Size()) return false;
    m_titleLine = line;
    m_columns.clear();
    m_missing.clear();
    m_asked.assign(static_cast<size_t>(m_lines[static_cast<size_t>(line)].Size()), false);
    const QoCsvLine& title = m_lines[static_cast<size_t>(line)];
    for (int i = 0; i < title.Size(); ++i) {
        if (*title[i].Str()) m_columns[title[i].Str()] = i;
    }
    return true;
}

int QoCsv::FindColumn(std::string_view name) const {
    const auto found = m_columns.find(name);
    return found == m_columns.end() ? -1 : found->second;
}

QoPacket& operator<<(QoPacket& packet, QoCsvValue& value) {
    if (packet.IsReading()) {
        char* text = nullptr;
        if (packet.ReadString(text)) value = QoCsvValue(text);
    } else {
        packet.WriteString(value.Str());
    }
    return packet;
}

QoPacket& operator<<(QoPacket& packet, QoCsv& table) {
    if (packet.IsReading()) {
        table.Read(packet);
    } else {
        table.Write(packet);
    }
    return packet;
}

void QoCsv::Write(QoPacket& packet) {
    packet << m_path << m_keyPrefix << m_recordCount << m_titleLine;
    packet.WriteInt(Size());
    for (QoCsvLine& line : m_lines) packet << line.m_fields;
    packet.WriteInt(static_cast<int>(m_columns.size()));
    for (const auto& [name, column] : m_columns) {
        packet.WriteString(std::string(name));
        packet.WriteInt(column);
    }
}

// A broken packet keeps the complete records before the damage, without column names.
void QoCsv::Read(QoPacket& packet) {
    Reset();
    int title = -1, lines = 0, columns = 0;
    packet << m_path << m_keyPrefix << m_recordCount << title << lines;
    for (int i = 0; i < lines && !packet.IsError(); ++i) {
        std::vector<QoCsvValue> fields;
        packet << fields;
        if (packet.IsError()) return;
        for (QoCsvValue& field : fields) field = QoCsvValue(Keep(field.Str()));
        m_lines.emplace_back(*this).m_fields = std::move(fields);
    }

    packet << columns;
    if (title < -1 || title >= Size()) packet.SetError();
    std::unordered_map<std::string_view, int> names;
    for (int i = 0; i < columns && !packet.IsError(); ++i) {
        std::string name;
        int column = -1;
        packet << name << column;
        if (title < 0 || column < 0 || column >= m_lines[static_cast<size_t>(title)].Size()) packet.SetError();
        names[Keep(std::move(name))] = column;
    }
    if (packet.IsError()) return;
    m_titleLine = title;
    m_columns = std::move(names);
}

}  // namespace qo_lib
