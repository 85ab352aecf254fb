/*
 * Makes random values, hashes, signatures and the stored form of secrets with OpenSSL. Signatures
 * and stored secrets share one derivation, PBKDF2 with SHA-256, and differ in the rounds and in
 * what serves as salt. A failure in OpenSSL ends the process through Require, so callers have no
 * error to handle.
 */
#include "localserver/store/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "qo_lib/util.h"

namespace localserver {
namespace {

constexpr size_t kSaltBytes = 16;
constexpr long kMaxRounds = 10'000'000;

// No secret may ever be made of what a failed call has left behind.
void Require(int result) {
    if (result != 1) std::abort();
}

std::string Hex(const unsigned char* bytes, size_t length) {
    constexpr char kDigits[] = "0123456789abcdef";
    std::string text;
    // The high half of a byte comes first: 0xAF gives 10 and 15, so "af".
    for (size_t i = 0; i < length; ++i) text += {kDigits[bytes[i] >> 4], kDigits[bytes[i] & 15]};
    return text;
}

// The rounds may come from stored text, so they are held between 1 and kMaxRounds: text without a
// number counts as 0 and becomes 1. Stretch and MatchesStretched both pass through here, so they
// agree even on a number out of range.
std::string Derive(std::string_view secret, const std::string& salt, long rounds) {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    Require(PKCS5_PBKDF2_HMAC(secret.data(), static_cast<int>(secret.size()),
                              reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()),
                              static_cast<int>(std::clamp(rounds, 1L, kMaxRounds)), EVP_sha256(), sizeof(hash), hash));
    return Hex(hash, sizeof(hash));
}

}  // namespace

void FillRandom(void* bytes, size_t length) {
    Require(RAND_bytes(static_cast<unsigned char*>(bytes), static_cast<int>(length)));
}

std::string RandomHex(size_t byteCount) {
    std::vector<unsigned char> bytes(byteCount);
    FillRandom(bytes.data(), byteCount);
    return Hex(bytes.data(), byteCount);
}

std::string Sha256Hex(std::string_view bytes) {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    Require(EVP_Digest(bytes.data(), bytes.size(), hash, nullptr, EVP_sha256(), nullptr));
    return Hex(hash, sizeof(hash));
}

std::string Sign(const std::string& key, std::string_view text) {
    // The text stands in the place of the salt, so the same key and text give the same signature.
    return Derive(key, std::string(text), 1);
}

bool IsSameSecret(std::string_view a, std::string_view b) {
    // The lengths must be compared first, since CRYPTO_memcmp reads equally many bytes from both.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string Stretch(std::string_view secret, int rounds) {
    const std::string salt = RandomHex(kSaltBytes);
    return std::to_string(rounds) + "$" + salt + "$" + Derive(secret, salt, rounds);
}

bool MatchesStretched(std::string_view secret, const std::string& stored) {
    std::vector<std::string> fields;
    qo_lib::SplitString(stored, fields, "$", true);
    if (fields.size() != 3) return false;
    // The salt goes in as its hex text, undecoded, just as Stretch used it.
    return IsSameSecret(Derive(secret, fields[1], std::strtol(fields[0].c_str(), nullptr, 10)), fields[2]);
}

}  // namespace localserver
