/*
 * Keeps named secrets as encrypted text in a settings file, and their key in a file of its own.
 * SetSecret reads or makes the key, seals the secret and flushes the result. Secret reads the key
 * file again, unseals the stored text and gives nothing if the check of the tag fails. They share
 * one Secrets object, which OpenSecrets must fill first, and CloseSecrets flushes and empties it.
 */
#include "engine/services/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <filesystem>
#include <memory>
#include <vector>

#include "engine/base/lasting.h"
#include "engine/services/files.h"
#include "engine/services/saving.h"
#include "engine/services/settings.h"
#include "qo_lib/log.h"

// A sealed secret consists of the nonce, tag and cipher text of AES-256-GCM, in hexadecimal. The tag also covers the
// name, so one secret can't be passed off as another.
namespace engine {
namespace {

constexpr int kKeySize = 32;
constexpr int kNonceSize = 12;
constexpr int kTagSize = 16;
// The cipher text starts here. A secret of 5 bytes is sealed into 33 bytes, which are 66
// hexadecimal digits.
constexpr int kHeadSize = kNonceSize + kTagSize;

using Bytes = std::vector<unsigned char>;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// The settings map each name to its sealed text. The key path is empty until OpenSecrets and after
// CloseSecrets.
struct Secrets {
    SettingsFile sealed;
    std::filesystem::path keyFile;
};

const unsigned char* BytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

unsigned char* BytesOf(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

// A key of another length counts as none, because OpenSSL gets only a pointer and would read 32
// bytes regardless.
std::optional<std::string> ReadKey() {
    std::optional<std::string> key = ReadFile(Lasting<Secrets>().keyFile);
    return key && key->size() == kKeySize ? key : std::nullopt;
}

std::optional<std::string> MakeKey() {
    namespace fs = std::filesystem;
    const fs::path& file = Lasting<Secrets>().keyFile;
    // An unusable key file is renamed rather than overwritten. If that fails, no key is made.
    if (file.empty() || (FileExists(file) && !SetDamagedFileAside(file))) return {};
    std::error_code error;
    // True only if the folder was created just now, so the permissions of an existing folder stay
    // as they are.
    if (fs::create_directories(file.parent_path(), error)) {
        fs::permissions(file.parent_path(), fs::perms::owner_all, error);
    }
    std::string key(kKeySize, '\0');
    // The key is returned only once it is saved; otherwise a secret could be sealed with a key
    // that is lost when the process ends.
    if (RAND_bytes(BytesOf(key), kKeySize) != 1 || !SaveFile(file, key)) return {};
    return key;
}

// Null on failure.
Cipher BeginCipher(bool encrypts, const std::string& key, const unsigned char* nonce, const std::string& name) {
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int count = 0;
    // The nonce is passed without its length, so kNonceSize must remain GCM's default of 12. The
    // update without an output buffer feeds in the name as additional data, which the tag covers
    // but which isn't encrypted.
    if (!cipher || !EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, BytesOf(key), nonce, encrypts) ||
        !EVP_CipherUpdate(cipher.get(), nullptr, &count, BytesOf(name), static_cast<int>(name.size()))) {
        cipher.reset();
    }
    return cipher;
}

// When decrypting, the final step compares the tag, so the output must not be used unless this
// returns true.
bool RunCipher(const Cipher& cipher, const unsigned char* from, unsigned char* to, size_t size) {
    int count = 0;
    return EVP_CipherUpdate(cipher.get(), to, &count, from, static_cast<int>(size)) == 1 &&
           EVP_CipherFinal_ex(cipher.get(), to + count, &count) == 1;
}

std::optional<std::string> Seal(const std::string& key, const std::string& name, const std::string& secret) {
    Bytes sealed(kHeadSize + secret.size());
    // Each sealing needs a new nonce, because GCM loses its protection when one is repeated under
    // the same key. So the same secret gives a different text each time.
    if (RAND_bytes(sealed.data(), kNonceSize) != 1) return {};
    const Cipher cipher = BeginCipher(true, key, sealed.data(), name);
    std::vector<char> hex(sealed.size() * 2 + 1);
    // The tag can be fetched only after RunCipher has finished the encryption.
    if (!cipher || !RunCipher(cipher, BytesOf(secret), sealed.data() + kHeadSize, secret.size()) ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, sealed.data() + kNonceSize) != 1 ||
        !OPENSSL_buf2hexstr_ex(hex.data(), hex.size(), nullptr, sealed.data(), sealed.size(), '\0')) {
        return {};
    }
    return hex.data();
}

std::optional<std::string> Unseal(const std::string& key, const std::string& name, const std::string& hex) {
    Bytes sealed(hex.size() / 2);
    size_t size = 0;
    // The size check also keeps the subtraction of kHeadSize below from wrapping around.
    if (!OPENSSL_hexstr2buf_ex(sealed.data(), sealed.size(), &size, hex.c_str(), '\0') || size != sealed.size() ||
        size < kHeadSize) {
        return {};
    }
    const Cipher cipher = BeginCipher(false, key, sealed.data(), name);
    std::string secret(size - kHeadSize, '\0');
    if (!cipher || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, sealed.data() + kNonceSize) != 1 ||
        !RunCipher(cipher, sealed.data() + kHeadSize, BytesOf(secret), secret.size())) {
        return {};
    }
    return secret;
}

}  // namespace

std::optional<std::string> Secret(const std::string& name) {
    const SettingsFile& sealed = Lasting<Secrets>().sealed;
    if (!sealed.Has(name)) return {};
    const std::optional<std::string> key = ReadKey();
    std::optional<std::string> secret = key ? Unseal(*key, name, sealed.Text(name)) : std::nullopt;
    // A name that was never stored returns earlier, without a log entry.
    if (!secret) qo_lib::qoLog().Error("the secret \"%s\" is damaged, or its key is gone", name.c_str());
    return secret;
}

bool SetSecret(const std::string& name, const std::string& secret) {
    std::optional<std::string> key = ReadKey();
    // Secrets sealed with a former key can't be read with the new one until they are set again.
    if (!key) key = MakeKey();
    const std::optional<std::string> sealed = key ? Seal(*key, name, secret) : std::nullopt;
    if (!sealed) {
        qo_lib::qoLog().Error("the secret \"%s\" cannot be encrypted and is not kept", name.c_str());
        return false;
    }
    Lasting<Secrets>().sealed.SetText(name, *sealed);
    return Lasting<Secrets>().sealed.Flush();
}

bool RemoveSecret(const std::string& name) {
    Lasting<Secrets>().sealed.Remove(name);
    return Lasting<Secrets>().sealed.Flush();
}

void OpenSecrets(const std::string& privateFolder) {
    std::error_code error;
    // The path is made absolute so that ReadFile uses it as it is and doesn't look in the search
    // paths. On an error it is empty, and MakeKey then refuses.
    Lasting<Secrets>().keyFile = std::filesystem::absolute(std::filesystem::path(privateFolder) / "secrets.key", error);
    Lasting<Secrets>().sealed.Open(WritableFolder() + "secrets.json");
}

void CloseSecrets() {
    Lasting<Secrets>().sealed.Close();
    Lasting<Secrets>().keyFile.clear();
}

}  // namespace engine
