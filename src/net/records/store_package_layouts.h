// Servers list what a package holds in several layouts and don't say in which: each is tried, and the one that makes
// most sense wins.
#pragma once
#include "net/records/store_package_rewards.h"
#include "net/wire/byte_buffer.h"

struct QelStorePackageReading {
  QelStorePackageExchangeList List;  // empty when no layout fits
  std::string_view Layout;
  std::string Trace;  // what came of each try, for the log
};

// Never throws, and leaves the body unread.
QelStorePackageReading ReadStorePackageExchangeList(const QelByteBuffer& body);
