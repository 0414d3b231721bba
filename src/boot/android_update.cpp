/*
 * Decides at the start whether the installed program may go on to the login, and fetches a new
 * package if not. CoGate reads the version file, compares version codes and then compares a
 * fingerprint of the published package with the one kept in the preferences. If either calls for
 * an update, it sets the block and runs CoDownload, which ends in OpenInstaller or in a button for
 * another try. Failures before that point leave the block off. The view, the release and the
 * package's path are kept as members because the buttons use them after the gate has ended.
 */
#include "boot/android_update.h"

#include "boot/boot_view.h"
#include "boot/file_download.h"
#include "boot/r2_client.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/prefs.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace {

// Holds for the version file and the fingerprint requests; the download of the package isn't given
// it.
constexpr double kTimeout = 20;
// The fingerprint is stored with the version code that was installed at the time, and counts only
// while that code is still installed.
constexpr const char *kStampKey = "qel.apk.stamp", *kStampVerKey = "qel.apk.stampVer";

bool IsHttps(std::string_view url) { return BeginsFold(url, "https://"); }

// "ETag|Last-Modified|length". The length of an answer that holds only a part stands in Content-Range.
std::string Fingerprint(const HttpRequest& answer) {
  std::string tag = answer.Header("ETag"), date = answer.Header("Last-Modified"),
              length = answer.Header("Content-Length");
  // For example, "bytes 0-0/5000" gives "5000", the size of the whole package, not of the one byte
  // sent.
  if (length.empty()) {
    std::string range = answer.Header("Content-Range");
    if (auto slash = range.rfind('/'); slash != range.npos) length = Trim(std::string_view(range).substr(slash + 1));
  }
  // Empty only if all three are missing, so callers can test for "nothing known". Otherwise both
  // bars are there, which SamePackage needs to cut off the length.
  return tag.empty() && date.empty() && length.empty() ? "" : tag + "|" + date + "|" + length;
}

// Some answers give the length of a part: tag and date alone decide where there are any.
bool SamePackage(std::string_view a, std::string_view b) {
  // "x|y|10" becomes "x|y". A stamp with neither tag nor date, "||10", becomes "|"; such stamps
  // are the same only if their lengths agree too.
  auto withoutLength = [](std::string_view stamp) { return stamp.substr(0, stamp.rfind('|')); };
  return a == b || (withoutLength(a) == withoutLength(b) && withoutLength(a) != "|");
}

}  // namespace

void QelAndroidUpdate::Release::Fields(FieldList& f) {
  f("versionCode", &Release::versionCode)("minCode", &Release::minCode)("versionName", &Release::versionName)(
      "url", &Release::url);
}

Step QelAndroidUpdate::CoGate(QelBootView& view) {
  _view = view;
  // Cleared on every run, so each early return below lets the player go on.
  _blocked = false;
  std::string address = Trim(view.androidVersionUrl);
  if (!IsHttps(address)) {
    LogInfo("[Apk] Version file URL empty. Gate skipped.");
    co_return;
  }
  view.SetStatus("Sürüm kontrol ediliyor");
  view.SetProgress(0.02f);
  HttpSpec spec = QelR2Client::Get(address);
  spec.timeout = kTimeout;
  auto request = Http::Send(std::move(spec));
  // The request stays owned by this coroutine during the wait, which keeps the plain pointer in
  // the condition valid.
  co_await Until([r = request.get()] { return r->Done(); });
  if (!request->Ok()) {
    LogWarning("[Apk] Version list skipped: {}", request->Error());
    co_return;
  }
  if (!ReadRelease(request->Body()) || !ReadInstalledCode()) co_return;
  if (!IsHttps(_release.url)) {
    view.SetStatus("Güncelleme adresi yok.");
    view.SetCheck("android-version.json içine https APK linki yazın.");
    LogWarning("[Apk] The package's address is not https: \"{}\"",
               _release.url);  // the lines above don't stay for long
    co_return;
  }
  // With version code 15 and minimum 10, an installed 12 is not behind. With minimum 0 it is,
  // since 12 is below 15.
  _behind = _installedCode < (_release.minCode > 0 ? _release.minCode : _release.versionCode);
  co_await CoReadStamp();
  // A changed fingerprint blocks even if the version code is high enough. On the first run nothing
  // is stored, so the current fingerprint is merely remembered for later comparison.
  if (!_behind && !StampChanged()) {
    RememberStamp();
    LogInfo("[Apk] Up to date. installed={}", _installedCode);
    co_return;
  }
  // Nothing but another run of the gate takes this back, so a failed download or installer keeps
  // the login closed.
  _blocked = true;
  view.SetStatus(fmt::format("Yeni sürüm var ({})",
                             _release.versionName.empty() ? std::to_string(_installedCode) : _release.versionName));
  view.SetCheck("Bu sürümle giriş kapalı.");
  view.SetProgress(0.05f);
  co_await CoDownload();
}

bool QelAndroidUpdate::ReadRelease(const std::string& text) {
  try {
    if (auto release = Json::Read<Release>(text)) {
      _release = *release;
      return true;
    }
    LogWarning("[Apk] Version list is empty.");
  } catch (const JsonError& error) {
    LogWarning("[Apk] Version list unreadable: {}", error.what());
  }
  return false;
}

bool QelAndroidUpdate::ReadInstalledCode() {
  try {
    _installedCode = AppInstaller::Instance().InstalledCode();
    if (_installedCode <= 0) LogWarning("[Apk] Installed versionCode unreadable. Gate skipped.");
    return _installedCode > 0;
  } catch (const std::exception& error) {
    LogWarning("[Apk] Version read failed: {}", error.what());
    return false;
  }
}

Step QelAndroidUpdate::CoReadStamp() {
  // A fingerprint left from an earlier run must not stand in for one that can't be read now. While
  // it is empty, StampChanged is false and RememberStamp stores nothing.
  _remoteStamp.clear();
  for (bool head : {true, false}) {  // a server that doesn't tell about the whole package may about its first byte
    HttpSpec spec = QelR2Client::Get(_release.url);
    spec.timeout = kTimeout;
    spec.head = head;
    // Asks for one byte, so that the second try doesn't fetch the whole package.
    if (!head) spec.headers.emplace_back("Range", "bytes=0-0");
    auto request = Http::Send(std::move(spec));
    co_await Until([r = request.get()] { return r->Done(); });
    if (request->Ok()) _remoteStamp = Fingerprint(*request);
    if (!_remoteStamp.empty()) co_return;
  }
}

bool QelAndroidUpdate::StampChanged() const {
  std::string stored = Prefs::Text(kStampKey);
  // A fingerprint stored under another version code describes another package and would differ
  // after every regular update, so it is ignored.
  return !_remoteStamp.empty() && !stored.empty() && Prefs::Int(kStampVerKey) == _installedCode &&
         !SamePackage(stored, _remoteStamp);
}

void QelAndroidUpdate::RememberStamp() {
  bool known = Prefs::Int(kStampVerKey) == _installedCode && SamePackage(Prefs::Text(kStampKey), _remoteStamp);
  if (_remoteStamp.empty() || known) return;
  Prefs::SetInt(kStampVerKey, _installedCode);
  Prefs::SetText(kStampKey, _remoteStamp);
  Prefs::Save();
}

Step QelAndroidUpdate::CoDownload() {
  // Keeps a second download from writing to the same path while one is running.
  if (_busy) co_return;
  _busy = true;
  _view->SetStartEnabled(false);
  _view->SetStatus("Yeni sürüm indiriliyor");
  _view->SetFile("QelMobile.apk");
  _view->SetSpeed("");
  try {
    _apkPath = AppInstaller::Instance().ApkPath();
  } catch (const std::exception& error) {
    // Every way out has to clear this, or Retry would return at once.
    _busy = false;
    _view->SetStatus("Kurulum bileşeni yok.");
    LogWarning("[Apk] {}", error.what());
    co_return;
  }
  FileDownload download(_release.url, _apkPath);
  for (; download.Running(); co_await NextFrame()) {
    if (auto speed = download.Speed()) _view->SetSpeed(*speed);
    // The download fills the bar from 0.08 to 0.92: halfway it stands at 0.5. The steps before it
    // stay below that range.
    _view->SetProgress(0.08f + 0.84f * download.Progress());
  }
  _busy = false;
  _view->SetSpeed("");
  if (download.Finish()) {
    _view->SetProgress(1);
    _view->SetFile("");
    OpenInstaller();
  } else {
    LogWarning("[Apk] Download failed: {}", download.Error());
    _view->SetStatus("Güncelleme indirilemedi.");
    _view->SetStartAction([this] { Retry(); }, "Tekrar dene");
  }
}

// Repeats only the download, with the address already read; the version file isn't asked again.
void QelAndroidUpdate::Retry() { Start(*this, CoDownload()); }

void QelAndroidUpdate::OpenInstaller() {
  try {
    if (AppInstaller::Instance().BeginInstall(_apkPath) == "permission") {
      _view->SetStatus("Kurulum izni gerekli.");
      _view->SetCheck("Ayarlardan izin verin, sonra Kur'a basın.");
    } else {
      _view->SetStatus("Yükle'ye basın.");
      _view->SetCheck("Kurulum bitince oyunu yeniden başlatın.");
      // A package that was published again under the same version code would else count as new after every start.
      if (!_behind) RememberStamp();
    }
  } catch (const std::exception& error) {
    _view->SetStatus("Kurulum açılamadı.");
    LogWarning("[Apk] {}", error.what());
  }
  // Set after every outcome, exceptions included, so the player can grant the permission and press
  // again without another download.
  _view->SetStartAction([this] { OpenInstaller(); }, "Kur");
}
