#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

// MD5 (RFC 1321) and SHA-1 (FIPS 180-1). Neither is safe for signatures or stored secrets any more. They remain for
// peers and files that use them.
namespace qo_lib {

// The part of a message that doesn't fill a block of 64 bytes yet, and the total length so far.
struct DigestInput {
    uint64_t length = 0;
    unsigned char block[64] = {};
};

struct MD5_CTX {
    uint32_t state[4];
    DigestInput input;
};

void MD5Init(MD5_CTX* context);
void MD5Update(MD5_CTX* context, const void* bytes, size_t length);
void MD5Final(unsigned char digest[16], MD5_CTX* context);  // clears the context

void MDString(const char* text, unsigned char digest[16]);
void MDData(const void* bytes, size_t length, unsigned char digest[16]);
bool MDFile(const char* path, unsigned char digest[16]);  // false, and a line on standard output, when it can't be read
void MDPrint(const unsigned char digest[16]);             // to standard output

// An MD5 digest as an object: of a single piece of data, or of several updates followed by Finalize. The next update
// after that begins a new digest.
class MD5Hash {
public:
    MD5Hash() { Initialize(); }
    MD5Hash(const void* bytes, size_t length);
    explicit MD5Hash(const std::string& text) : MD5Hash(text.data(), text.size()) {}

    void Initialize() { MD5Init(&m_context); }
    void UpdateData(const void* bytes, size_t length) { MD5Update(&m_context, bytes, length); }
    void UpdateData(const std::string& text) { UpdateData(text.data(), text.size()); }
    void Finalize();

    std::string GetMD5_32() const;  // 32 lowercase hexadecimal digits
    // The same after a last update.
    std::string GetMD5_32(const void* bytes, size_t length);
    std::string GetMD5_32(const std::string& text) { return GetMD5_32(text.data(), text.size()); }

private:
    MD5_CTX m_context;
    unsigned char m_digest[16] = {};
};

// A SHA-1 digest: updates, then Final, then the digest in either form. The next update begins a new one.
class CSHA1 {
public:
    enum ReportType { REPORT_HEX = 0, REPORT_DIGIT = 1 };

    CSHA1() { Reset(); }
    ~CSHA1() { Reset(); }

    void Reset();
    void Update(const void* bytes, size_t length);
    bool HashFile(const char* path);  // updates with the file's bytes; false when it can't be read
    void Final();

    void GetHash(unsigned char digest[20]) const;
    void ReportHash(std::string* text, int reportType) const;  // appends "A9 99 3E ..." or "169 153 62 ..."

private:
    uint32_t m_state[5];
    DigestInput m_input;
    unsigned char m_digest[20] = {};
};

}  // namespace qo_lib
