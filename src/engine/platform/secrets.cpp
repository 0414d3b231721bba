/*
 * Encrypts short texts with AES-256-GCM and keeps them as hex digits in the preferences. A stored
 * value is the nonce, the tag and the hidden text in a row; Set puts them together and Get takes
 * them apart, both by way of Crypt. The key lies in a file of its own, which the first Set
 * creates.
 */
#include "engine/platform/secrets.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/platform/prefs.h"

namespace engine {
namespace {

// In bytes. A value needs at least 12 + 16 = 28 of them; "abc" takes 31, which makes 62 hex
// digits.
constexpr std::size_t kKeySize = 32, kNonceSize = 12, kTagSize = 16;

std::string PrefsKey(std::string_view name) { return fmt::format("secret.{}", name); }

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(Bytes(bytes), int(count)) != 1) throw std::runtime_error("no random numbers");
  return bytes;
}

std::string KeyFile() { return Files::Join(Files::DataFolder(), "secrets.key"); }

// A file of another length counts as no key. NeedKey then writes a new one, and values hidden
// under an earlier key can no longer be read.
std::optional<std::string> ReadKey() {
  auto key = Files::Read(KeyFile());
  return key && key->size() == kKeySize ? key : std::nullopt;
}

// Only Set comes here. Get uses ReadKey, so that reading never creates a key.
std::string NeedKey() {
  if (const auto key = ReadKey()) return *key;
  const std::string key = RandomBytes(kKeySize);
  Files::WritePrivate(KeyFile(), key);
  return key;
}

/// AES-256-GCM, either way. The tag is written when encrypting and must fit when decrypting.
/// It covers the name too, so that no value can be passed off as another one.
std::optional<std::string> Crypt(bool encrypt, std::string_view key, std::string_view nonce, std::string_view name,
                                 std::string_view text, std::string& tag) {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  // GCM adds no padding, so the result is as long as the text.
  std::string result(text.size(), '\0');
  int length = 0;
  // The order matters: key and nonce, then the name, which is only authenticated and so has no
  // output, then the text. When decrypting, the tag must be set before the final step, which
  // compares it; when encrypting, it exists only after that step.
  const bool good =
      EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce), encrypt) == 1 &&
      EVP_CipherUpdate(context.get(), nullptr, &length, Bytes(name), int(name.size())) == 1 &&
      EVP_CipherUpdate(context.get(), Bytes(result), &length, Bytes(text), int(text.size())) == 1 &&
      (encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, int(kTagSize), tag.data()) == 1) &&
      EVP_CipherFinal_ex(context.get(), Bytes(result) + length, &length) == 1 &&
      (!encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, int(kTagSize), tag.data()) == 1);
  // Decrypting fills `result` before the tag is checked, so it is handed out only when every step
  // succeeded.
  return good ? std::optional(result) : std::nullopt;
}

}  // namespace

std::optional<std::string> Secrets::Get(std::string_view name) {
  const auto stored = FromHex(Prefs::Text(PrefsKey(name)));
  const auto key = ReadKey();
  if (!stored || !key || stored->size() < kNonceSize + kTagSize) return {};
  std::string tag = stored->substr(kNonceSize, kTagSize);
  return Crypt(false, *key, stored->substr(0, kNonceSize), name, stored->substr(kNonceSize + kTagSize), tag);
}

void Secrets::Set(std::string_view name, std::string_view value) {
  // Goes first, so that a failure below leaves no value rather than the old one.
  Delete(name);
  try {
    // New for each value: using a nonce twice under one key would break GCM's secrecy.
    const std::string nonce = RandomBytes(kNonceSize);
    std::string tag(kTagSize, '\0');
    const auto hidden = Crypt(true, NeedKey(), nonce, name, value, tag);
    if (!hidden) throw std::runtime_error("encryption failed");
    Prefs::SetText(PrefsKey(name), Hex(nonce + tag + *hidden));
    Prefs::Save();
  } catch (const std::exception& error) {
    // The caller isn't told of a failure. The log gets the name, never the value.
    LogWarning("{} not kept: {}", name, error.what());
  }
}

void Secrets::Delete(std::string_view name) {
  Prefs::Delete(PrefsKey(name));
  Prefs::Save();
}

}  // namespace engine
