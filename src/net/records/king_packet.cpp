/*
 * Takes the candidates' names out of a message of type 1, decodes them and hands them to the
 * registry all at once.
 */
#include "net/records/king_packet.h"

#include "boot/mobile_perf.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/social/king_title_registry.h"
#include "net/wire/cp1254.h"

bool QelKingPacket::TryRead(QelByteBuffer& body) {
  if (!body.Has(5) || body.Get<uint8_t>() != 1) return false;
  body.Skip(4);
  const auto count = body.Opt<uint8_t>();
  if (count == 0 || count > 64) return false;
  std::vector<std::string> names;
  while (names.size() < count) {
    const auto length = body.Opt<uint8_t>();  // these texts have a short length
    // An empty name or one cut short ends the list; the names before it still count, so fewer than
    // told may be registered.
    if (length == 0 || !body.Has(length)) break;
    const auto bytes = body.GetBytes(length);
    names.push_back(QelCp1254::Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
  }
  if (names.empty()) return false;
  QelKingTitleRegistry::SetLiveCandidates(names);
  if (QelMobilePerf::VerboseLog) LogInfo("[King] 0x78 sub=1 candidates={}", fmt::join(names, ", "));
  return true;
}
