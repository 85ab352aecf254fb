/*
 * Computes MD5 and SHA-1 digests of data that arrives in pieces of any size. Both run through the
 * same two helpers: Feed collects bytes into 64-byte blocks and compresses each full one into the
 * state, and Finish adds the padding and the length and writes the state out. The algorithms
 * differ in their compress function, start state and byte order. A state needs its start values
 * before the first update. The two classes restore them after finishing, while a plain MD5_CTX
 * needs MD5Init again.
 */
#include "qo_lib/digest.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <memory>

namespace qo_lib {
namespace {

constexpr size_t kBlockSize = sizeof(DigestInput::block);
constexpr size_t kLengthSize = 8;  // the message's length in bits ends its last block
// Equal to 125 blocks, so a full piece leaves no remainder in the input. Feed would accept other
// sizes, too.
constexpr size_t kFilePiece = 8000;

enum class ByteOrder { kLowFirst, kHighFirst };

// Shifts make the result independent of the machine's own byte order and of alignment. The bytes
// 01 02 03 04 give 0x04030201 with the low byte first and 0x01020304 with the high byte first.
template <ByteOrder order>
uint32_t LoadWord(const unsigned char* bytes) {
    uint32_t word = 0;
    for (int i = 0; i < 4; ++i) word |= uint32_t{bytes[i]} << 8 * (order == ByteOrder::kLowFirst ? i : 3 - i);
    return word;
}

// The word's type sets the number of bytes written: 4 for a state word, 8 for the message length.
template <ByteOrder order, class Word>
void StoreWord(Word word, unsigned char* bytes) {
    for (size_t i = 0; i < sizeof(Word); ++i) {
        const size_t place = order == ByteOrder::kLowFirst ? i : sizeof(Word) - 1 - i;
        bytes[i] = static_cast<unsigned char>(word >> (8 * place));
    }
}

// The count must be from 1 to 31, because a shift by 32 is undefined for a 32-bit word.
uint32_t RotateLeft(uint32_t word, int bits) {
    return word << bits | word >> (32 - bits);
}

uint32_t MixMD5(int round, uint32_t b, uint32_t c, uint32_t d) {
    switch (round) {
        case 0:
            return (b & c) | (~b & d);
        case 1:
            return (b & d) | (c & ~d);
        case 2:
            return b ^ c ^ d;
        default:
            return c ^ (b | ~d);
    }
}

void CompressMD5(uint32_t state[4], const unsigned char* block) {
    // Each row tells in which order a round takes the 16 words of the block, and how far its steps
    // rotate. The step number isn't reset between rounds, as the modulo removes the multiples of
    // 16: step 17 is in the second row and takes word (1 + 5 * 17) % 16 = 6.
    static constexpr struct {
        int firstWord;
        int wordStep;
        int rotations[4];
    } kRounds[] = {
        {0, 1, {7, 12, 17, 22}},
        {1, 5, {5, 9, 14, 20}},
        {5, 3, {4, 11, 16, 23}},
        {0, 7, {6, 10, 15, 21}},
    };
    static constexpr uint32_t kSines[64] = {
        0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
        0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
        0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
        0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
        0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
        0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
        0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
        0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391,
    };

    uint32_t a = state[0], b = state[1], c = state[2], d = state[3];
    for (int i = 0; i < 64; ++i) {
        const auto& round = kRounds[i / 16];
        const int word = (round.firstWord + round.wordStep * i) % 16;
        const uint32_t input = LoadWord<ByteOrder::kLowFirst>(block + word * 4);
        // Computed from all four old values before they change places. In the moves below, each
        // variable is read before it is overwritten, so their order matters.
        const uint32_t turned = RotateLeft(a + MixMD5(i / 16, b, c, d) + input + kSines[i], round.rotations[i % 4]);
        a = d;
        d = c;
        c = b;
        b += turned;
    }
    // Adding to the old state, modulo 2^32, chains this block to the ones before it.
    state[0] += a;
    state[1] += b;
    state[2] += c;
    state[3] += d;
}

void CompressSHA1(uint32_t state[5], const unsigned char* block) {
    uint32_t words[80];
    for (int i = 0; i < 16; ++i) words[i] = LoadWord<ByteOrder::kHighFirst>(block + i * 4);
    // Each further word needs only earlier ones: word 16 is made of words 13, 8, 2 and 0.
    for (int i = 16; i < 80; ++i) {
        words[i] = RotateLeft(words[i - 3] ^ words[i - 8] ^ words[i - 14] ^ words[i - 16], 1);
    }

    uint32_t a = state[0], b = state[1], c = state[2], d = state[3], e = state[4];
    for (int i = 0; i < 80; ++i) {
        uint32_t mix = 0;
        switch (i / 20) {
            case 0:
                mix = ((b & c) | (~b & d)) + 0x5a827999;
                break;
            case 1:
                mix = (b ^ c ^ d) + 0x6ed9eba1;
                break;
            case 2:
                mix = ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc;
                break;
            case 3:
                mix = (b ^ c ^ d) + 0xca62c1d6;
                break;
        }
        const uint32_t next = RotateLeft(a, 5) + mix + e + words[i];
        e = d;
        d = c;
        c = RotateLeft(b, 30);
        b = a;
        a = next;
    }
    state[0] += a;
    state[1] += b;
    state[2] += c;
    state[3] += d;
    state[4] += e;
}

using Compress = void (*)(uint32_t* state, const unsigned char* block);

// The total length also gives the fill level of the block, so no second counter is needed. With 60
// bytes waiting, 10 new ones are split: 4 complete the block, which is compressed at once, and 6
// begin the next. A full block therefore never waits, and Finish can count on at least one free
// byte.
void Feed(DigestInput& input, const void* data, size_t length, Compress compress, uint32_t* state) {
    const unsigned char* bytes = static_cast<const unsigned char*>(data);
    while (length > 0) {
        const size_t used = input.length % kBlockSize;
        const size_t count = std::min(length, kBlockSize - used);
        std::memcpy(input.block + used, bytes, count);
        input.length += count;
        bytes += count;
        length -= count;
        if (used + count == kBlockSize) compress(state, input.block);
    }
}

template <ByteOrder order, size_t words>
void Finish(DigestInput& input, Compress compress, uint32_t (&state)[words], unsigned char* digest) {
    static constexpr unsigned char kPadding[kBlockSize] = {0x80};
    unsigned char bits[kLengthSize];
    // Taken before the padding is fed, because Feed adds the padding to the length as well.
    StoreWord<order>(input.length * 8, bits);

    const size_t used = input.length % kBlockSize;
    // The 0x80 byte and the length must fit behind the data. With 55 bytes waiting, one padding
    // byte fills the gap in this block. With 56 the padding runs into a second block and takes 64
    // bytes, the whole of kPadding.
    const size_t end = used < kBlockSize - kLengthSize ? kBlockSize : 2 * kBlockSize;
    Feed(input, kPadding, end - kLengthSize - used, compress, state);
    Feed(input, bits, kLengthSize, compress, state);
    for (size_t i = 0; i < words; ++i) StoreWord<order>(state[i], digest + i * 4);
}

// Passes a file on piece by piece. False when it can't be opened or read to its end.
template <class Use>
bool ReadPieces(const char* path, Use use) {
    // Closes the file on every return; the deleter isn't called for a null pointer.
    const std::unique_ptr<FILE, int (*)(FILE*)> file(path ? std::fopen(path, "rb") : nullptr, &std::fclose);
    if (!file) return false;
    unsigned char piece[kFilePiece];
    while (const size_t length = std::fread(piece, 1, sizeof(piece), file.get())) use(piece, length);
    // A read of 0 bytes means the end or an error, and only ferror tells them apart.
    return !std::ferror(file.get());
}

}  // namespace

void MD5Init(MD5_CTX* context) {
    *context = {{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476}, {}};
}

void MD5Update(MD5_CTX* context, const void* bytes, size_t length) {
    Feed(context->input, bytes, length, &CompressMD5, context->state);
}

void MD5Final(unsigned char digest[16], MD5_CTX* context) {
    Finish<ByteOrder::kLowFirst>(context->input, &CompressMD5, context->state, digest);
    *context = {};
}

void MDString(const char* text, unsigned char digest[16]) {
    MDData(text, std::strlen(text), digest);
}

void MDData(const void* bytes, size_t length, unsigned char digest[16]) {
    MD5_CTX context;
    MD5Init(&context);
    MD5Update(&context, bytes, length);
    MD5Final(digest, &context);
}

bool MDFile(const char* path, unsigned char digest[16]) {
    MD5_CTX context;
    MD5Init(&context);
    if (!ReadPieces(path, [&](const void* bytes, size_t length) { MD5Update(&context, bytes, length); })) {
        std::printf("%s can't be opened\n", path);
        return false;
    }
    MD5Final(digest, &context);
    return true;
}

void MDPrint(const unsigned char digest[16]) {
    for (int i = 0; i < 16; ++i) std::printf("%02x", digest[i]);
}

// The delegated constructor prepares the context before the update uses it.
MD5Hash::MD5Hash(const void* bytes, size_t length) : MD5Hash() {
    UpdateData(bytes, length);
    Finalize();
}

void MD5Hash::Finalize() {
    MD5Final(m_digest, &m_context);
    // MD5Final has cleared the context, start values included. The finished digest stays in
    // m_digest for the getters.
    Initialize();
}

std::string MD5Hash::GetMD5_32() const {
    std::string text;
    char digits[3];
    for (const unsigned char byte : m_digest) {
        std::snprintf(digits, sizeof(digits), "%02x", byte);
        text += digits;
    }
    return text;
}

std::string MD5Hash::GetMD5_32(const void* bytes, size_t length) {
    UpdateData(bytes, length);
    Finalize();
    return GetMD5_32();
}

// Leaves m_digest alone, so the result can still be fetched after Final.
void CSHA1::Reset() {
    constexpr uint32_t kStart[] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0};
    std::copy(std::begin(kStart), std::end(kStart), m_state);
    m_input = {};
}

void CSHA1::Update(const void* bytes, size_t length) {
    Feed(m_input, bytes, length, &CompressSHA1, m_state);
}

bool CSHA1::HashFile(const char* path) {
    // Pieces read before a failure remain in the state, so call Reset before beginning another
    // digest.
    return ReadPieces(path, [this](const void* bytes, size_t length) { Update(bytes, length); });
}

void CSHA1::Final() {
    Finish<ByteOrder::kHighFirst>(m_input, &CompressSHA1, m_state, m_digest);
    Reset();
}

void CSHA1::GetHash(unsigned char digest[20]) const {
    std::copy(std::begin(m_digest), std::end(m_digest), digest);
}

void CSHA1::ReportHash(std::string* text, int reportType) const {
    if (!text) return;
    // An unknown type replaces the text, whereas a known one appends to it.
    if (reportType != REPORT_HEX && reportType != REPORT_DIGIT) {
        *text = "Error: Unknown report type!";
        return;
    }
    const char* separator = "";
    for (const unsigned char byte : m_digest) {
        // The longest entry is a space and three digits, with the closing zero 5 characters.
        char number[8];
        std::snprintf(number, sizeof(number), reportType == REPORT_HEX ? "%s%02X" : "%s%u", separator, byte);
        *text += number;
        separator = " ";
    }
}

}  // namespace qo_lib
