/*
 * Drives the boot screen from the version gate to the enabled start button as a chain of
 * coroutines. Started launches CoRun, which awaits the gate and then CoPatch; CoPatch fetches the
 * list, downloads the packs that do not match, checks them all again and calls Finish. Failures
 * travel through _failed and the view's texts instead of exceptions, so CoPatch looks at the flag
 * between its steps. A retry runs CoPatch again from the top, where packs that already match are
 * passed over.
 */
#include "boot/patcher_overlay.h"

#include "boot/android_update.h"
#include "boot/boot_view.h"
#include "boot/client_config.h"
#include "boot/file_download.h"
#include "boot/pack.h"
#include "boot/r2_client.h"
#include "boot/ui_fonts.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace {

constexpr int kAttempts = 3;
constexpr float kChecked = 0.1f;  // the last check's share of the progress bar
// Shared by the whole program, so that IsPackBusy can answer without an overlay at hand. A name is
// in it only while CoDownloadPack has its transfer running.
TextSet busy;

// An error page or half a list is none. Throws.
QelPackManifest ReadManifest(const std::string& text) {
  // An answer such as {"error":1} starts with a brace but has no "packs". It is refused here,
  // whether or not the parser would take it for an empty list.
  const bool looksRight = TrimStart(text).starts_with('{') && text.find("\"packs\"") != text.npos;
  auto manifest = looksRight ? Json::Read<QelPackManifest>(text) : std::nullopt;
  if (!manifest) throw std::runtime_error("it is no list of packs");
  return std::move(*manifest);
}

std::string WithoutByteOrderMark(const std::string& text) {
  // Left in place, these three bytes would stand before the brace that ReadManifest looks for.
  constexpr std::string_view kMark = "\xEF\xBB\xBF";
  return text.starts_with(kMark) ? text.substr(kMark.size()) : text;
}

// A pack has to open. What else the list names may be any file, which is only fetched and checked.
bool CanUse(std::string_view name) {
  const bool isPack = std::ranges::find(QelPack::kAllBundleNames, name) != QelPack::kAllBundleNames.end();
  return !isPack || QelPack::OpenBundle(name);
}

std::string RemoteKey(const std::string& name) {
  auto manifest = QelPack::LoadLocalManifest();
  const QelPackEntry* entry = QelPack::FindEntry(manifest, name);
  // An id without an entry, or with an empty file, falls back to the usual folder: "ui" gives
  // "packs/ui".
  return entry && !entry->file.empty() ? entry->file : "packs/" + name;
}

bool IsPackName(std::string_view id) {
  // The explicit length 3 keeps the zero character in the set. Without it the view would end after
  // the backslash, and an id containing a zero would pass.
  return !id.empty() && id != "." && id != ".." && id.find_first_of(std::string_view("/\\\0", 3)) == id.npos &&
         !EqualFold(id, "manifest.json");
}

}  // namespace

std::vector<std::string> PackNames(const QelPackManifest& manifest) {
  std::vector<std::string> names;
  for (const QelPackEntry& entry : manifest.packs)
    if (IsPackName(entry.id) && std::ranges::find(names, entry.id) == names.end()) names.push_back(entry.id);
  // A list that was read thus still yields names, and CoPatch can take an empty _names as a sign
  // that no list came.
  if (names.empty()) names.assign(QelPack::kAllBundleNames.begin(), QelPack::kAllBundleNames.end());
  return names;
}

bool QelPatcherOverlay::IsPackBusy(std::string_view bundleName) { return busy.contains(bundleName); }

void QelPatcherOverlay::Started() {
  _view = First<QelBootView>();
  if (!_view) {
    LogError("[Pack] Boot canvas is missing QelBootView.");
    // The later steps use _view without a null check, so there has to be one.
    _view = node().Add<QelBootView>();  // shows nothing
  }
  _view->SetStartEnabled(false);
  Start(*this, CoRun());
}

Step QelPatcherOverlay::CoRun() {
  auto& update = node().Add<QelAndroidUpdate>();
  co_await update.CoGate(*_view);
  if (!update.Blocked()) co_await CoPatch();
}

Step QelPatcherOverlay::CoPatch() {
  // A retry also starts here. Names left from the run before would make a failed fetch look like a
  // good one.
  _failed = false;
  _names.clear();
  _view->SetStartEnabled(false);
  _view->SetStatus("Liste kontrol ediliyor");
  _view->SetCheck("");
  _view->SetFile("");
  _view->SetSpeed("");
  _view->SetProgress(0.02f);
  if (!QelPack::PatchEnabled()) {
    LogWarning("[Pack] Public base URL empty — patch skipped.");
    // Finish writes its own closing texts, so the two that differ have to follow it.
    Finish();
    _view->SetStatus("Yama adresi yok.");
    _view->SetCheck("Kontrol atlandı.");
    co_return;
  }
  _view->SetStatus("Liste alınıyor");
  co_await CoFetchManifest();
  if (_names.empty()) co_return Fail("Liste alınamadı.");
  _view->SetCheck("Liste hazır.");
  _view->SetProgress(0.08f);
  co_await CoDownloadList();
  if (!_failed) co_await CoCheckList();
  if (!_failed) Finish();
}

Step QelPatcherOverlay::CoFetchManifest() {
  for (int attempt = 1; attempt <= kAttempts; ++attempt) {
    _view->SetCheck(fmt::format("Liste denemesi {}", attempt));
    // The time and the attempt make each address a new one, such as "?qel=1700000000-2", so that
    // no cache can answer with an older list.
    HttpSpec spec = QelR2Client::Get(fmt::format("patch/android/manifest.json?qel={}-{}", Clock::Unix(), attempt));
    spec.timeout = 20;
    spec.headers.emplace_back("Accept-Encoding", "identity");
    spec.headers.emplace_back("Cache-Control", "no-cache");
    auto request = Http::Send(std::move(spec));
    // The waiting lambda holds only a plain pointer. The request itself stays alive in this
    // coroutine's frame until the wait is over.
    co_await Until([r = request.get()] { return r->Done(); });
    const std::string error = request->Ok() ? TakeManifest(WithoutByteOrderMark(request->Body())) : request->Error();
    if (error.empty()) co_return;
    LogWarning("[Pack] Manifest http={} {}", request->Status(), error);
    // Waits 0.8 s after the first failure and 1.6 s after the second; after the third the loop
    // ends with _names still empty.
    if (attempt < kAttempts) co_await RealSeconds(0.8 * attempt);
  }
}

// An empty result means success. The text of a caught error goes back to CoFetchManifest, which
// logs it and tries again.
std::string QelPatcherOverlay::TakeManifest(const std::string& text) try {
  const QelPackManifest manifest = ReadManifest(text);
  // The address in the list is only compared, never used for a download. Trailing slashes are cut
  // on both sides, as they make no difference.
  std::string remote = TrimEnd(manifest.remoteBaseUrl, "/");
  if (!remote.empty() && remote != TrimEnd(Config().patchUrl, "/"))
    LogWarning("[Pack] Manifest host differs from the baked public URL. Baked URL stays.");
  // A full disk must not lock out a player whose packs are current.
  if (Files::Read(QelPack::ManifestPath()) != text) QelPack::SaveManifest(text);
  _names = PackNames(manifest);
  return "";
} catch (const std::runtime_error& error) {
  return error.what();
}

Step QelPatcherOverlay::CoDownloadList() {
  // Two packs get 0.45 each: the first fills the bar from 0 to 0.45, the second from there to 0.9,
  // and the last check takes the rest.
  float share = (1 - kChecked) / float(_names.size());
  for (size_t i = 0; i < _names.size() && !_failed; ++i)
    co_await CoDownloadPack(_names[i], share * float(i), share * float(i + 1));
}

Step QelPatcherOverlay::CoDownloadPack(std::string name, float from, float to) {
  _view->SetFile(name);
  _view->SetSpeed("");
  _view->SetCheck("Kontrol: " + name);
  _view->SetProgress(from);
  co_await QelPack::CoHash(name);
  // A matching hash is not enough for a pack: one that does not open is downloaded again.
  if (QelPack::LocalPackMatches(name) && CanUse(name)) {
    _view->SetCheck("Hazır: " + name);
    _view->SetProgress(to);
    co_await NextFrame();
    co_return;
  }
  std::string file = QelPack::BundleDownloadPath(name);
  _view->SetStatus("İndiriliyor");
  _view->SetCheck("");
  LogInfo("[Pack] {} → {}", name, file);
  busy.insert(name);
  FileDownload download(RemoteKey(name), file);
  for (; download.Running(); co_await NextFrame()) {
    if (auto speed = download.Speed()) _view->SetSpeed(*speed);
    // Maps the download into this pack's slice: between 0.45 and 0.9, a half-finished file shows
    // 0.675.
    _view->SetProgress(from + (to - from) * download.Progress());
  }
  // Comes before the result is looked at, so that the failing way out also clears the mark.
  busy.erase(name);
  if (!download.Finish()) {
    LogWarning("[Pack] Skip {}: {}", name, download.Error());
    co_return Fail("İndirme başarısız: " + name);
  }
  // What was known under this name belongs to the file before the download. It has to go before
  // the new hash is taken.
  QelPack::Forget(name);
  _view->SetSpeed("");
  _view->SetCheck("Kontrol: " + name);
  co_await QelPack::CoHash(name);
  if (!QelPack::LocalPackMatches(name)) {
    Fail("Özet uyuşmadı: " + name);
  } else if (!CanUse(name)) {
    LogWarning("[Pack] Skip {}: it can't be opened", name);
    Fail("İndirme başarısız: " + name);
  }
  if (_failed) {
    Files::Delete(file);
  } else {
    _view->SetProgress(to);
  }
}

Step QelPatcherOverlay::CoCheckList() {
  _view->SetStatus("Dosyalar kontrol ediliyor");
  _view->SetSpeed("");
  for (size_t i = 0; i < _names.size(); ++i) {
    const std::string& name = _names[i];
    _view->SetFile(name);
    _view->SetCheck("Kontrol: " + name);
    // With two packs the bar goes to 0.95 and then to 1.
    _view->SetProgress(1 - kChecked + kChecked * float(i + 1) / float(_names.size()));
    co_await NextFrame();
    if (!QelPack::LocalPackMatches(name)) co_return Fail("Kontrol başarısız: " + name);
  }
}

void QelPatcherOverlay::Finish() {
  LoginReady = true;
  QelPack::MarkLoginPacksVerified();
  QelUiFonts::LookInPacks();
  _view->SetFile("");
  _view->SetSpeed("");
  _view->SetStatus("Güncellemeler tamam.");
  _view->SetCheck("Kontrol tamam.");
  _view->SetProgress(1);
  _view->SetStartEnabled(true);
}

void QelPatcherOverlay::Fail(std::string_view text) {
  // This only marks the run as failed and offers the retry. The calling coroutine has to leave by
  // itself or test the flag.
  _failed = true;
  LoginReady = false;
  _view->SetStatus(text);
  _view->SetCheck(text);
  _view->SetSpeed("");
  _view->SetStartAction([this] { Start(*this, CoPatch()); }, "Tekrar dene");
}
