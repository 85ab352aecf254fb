#pragma once

#include <cstdint>
#include <string>

namespace qo_lib {

// The 64-bit id of an object that servers store. It is unique across servers and time, and made of its creator, its
// time and a running number.
//
// A process sets its identity once with SetServerID(id), and then makes its ids with Generate(), on the main
// thread only.
class QoDBID {
public:
    QoDBID() = default;
    explicit QoDBID(uint64_t id) : m_id(id) {}
    operator uint64_t() const { return m_id; }

    static void SetServerID(const QoDBID& id);  // its operator, server and login
    static uint64_t Generate();                 // waits for the next second after 65001 ids in the same second
    static QoDBID idServer;

    void Generate(unsigned char operatorBit, unsigned short serverId, unsigned short loginId, unsigned short uid);
    void Generate(unsigned char operatorBit, unsigned short serverId, unsigned short loginId, uint32_t time,
                  unsigned short uid);
    void ClearToServerID();

    unsigned char GetOperator() const;
    unsigned short GetServerID() const;
    unsigned short GetLoginID() const;
    uint32_t GetCreateTime() const;  // seconds since 1970
    unsigned short GetUID() const;

    // A value that is too large for its bits loses the upper ones.
    void SetOperator(unsigned char operatorBit);    // 1 bit
    void SetServerID(unsigned short serverId);      // 11 bits
    void SetLoginID(unsigned short loginId);        // 7 bits
    void SetCreateTime(uint32_t secondsSince1970);  // from 2013 to 2029
    void SetUID(unsigned short uid);

private:
    uint64_t m_id = 0;
};

// The id as a short text of digits and lowercase letters; empty for 0.
std::string QoGenerateSerialNumber(uint64_t id);

}  // namespace qo_lib
