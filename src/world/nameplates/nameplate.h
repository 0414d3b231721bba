// QelNameplate: the name above a unit's head, with its clan, symbols, health and what it says. In a crowd only the own
// character and the target have all that; the others get a plain label in the world.
//
//   QelNameplate::Ensure(body).SetOtherPlayer(record.Name, record.Nation, record.TovriksName);
//   QelNameplate::ShowSpeech(line.SenderId, line.Sender, line.Message);
#pragma once
#include "engine/scene/node.h"
#include "kit/timing.h"
#include "world/nameplates/nameplate_content.h"

class QelNameplatePanel;
class QelTargetable;
namespace engine {
class Camera;
class Label3d;
}  // namespace engine

class QelNameplate : public Component {
 public:
  static constexpr Color ColorSelf = Rgb(0x64D2FF);
  static constexpr Color ColorAllyPc = Rgb(0x8080FF);
  static constexpr Color ColorEnemyPc = Rgb(0xFF6060);
  static constexpr Color ColorFriendlyNpc = Rgb(0xC0C0FF);
  static constexpr Color ColorHostileNpc = Rgb(0xFF8080);
  static constexpr Color ColorSlaveMerchant = Rgb(0xFF8000);
  static constexpr Color ColorParty = Rgb(0xFFEB04);
  static constexpr Color ColorClan{1, 0.15f, 0.15f};
  static constexpr Color ColorChicken{0.894f, 0.878f, 0.761f};
  static constexpr Color LeaderLineColor{0.25f, 1, 0.3f};
  static constexpr Color ViceLineColor{1, 0, 1};
  static constexpr int TierFull = 0;
  static constexpr int TierReduced = 1;  // only the name
  static constexpr int TierHidden = 2;

  static QelNameplate& Ensure(Node& unit);
  static float CullDistance();

  // ---- Of anybody in sight
  static void PushSymbols(int16_t socketId, int16_t tovriksSymbol, int16_t personalSymbol);
  static void ShowSpeech(int16_t socketId, const std::string& name, const std::string& message);

  // ---- Whose it is
  void SetLocalPlayer(std::string_view name, std::string_view clanName);
  void SyncFromPlayerState();
  void SetOtherPlayer(std::string_view name, uint8_t nation, std::string_view clanName);
  void SetNpc(std::string_view name, bool hostile, uint8_t nation);
  void Apply(std::string_view name, Color color, std::string_view clanName);

  void SetInfoString(const std::string& text, Color color);  // a line of its own
  void ClearInfoString();
  void SetSpeech(std::string_view message);

  bool Suppressed = false;  // while its unit is invisible
  void SetLodTier(int tier);
  void SetLodVisible(bool visible);

  const std::string& DisplayName() const { return _displayName; }
  const QelNameplateContent& Content() const { return _content; }
  Node& AboveHead();       // moves with the name
  Vec3 NamePlace() const;  // the middle of the name in a crowd
  QelTargetable* Targetable() const;
  bool IsHostileDisplay() const;
  Color ResolveBaseColor() const;

  void Enabled();
  void Disabled();
  void LateUpdate();
  void Destroyed();

 private:
  enum class Kind : uint8_t { Player, LocalPlayer, Npc };
  struct Facts;

  void Become(Kind, int16_t socketId, uint8_t nation);
  void ScheduleTexts() { _refreshDecorAt = 0; }
  bool Wanted(const Camera&) const;
  void ShowPanel(const Camera&);
  const QelNameplatePanel* Neighbour() const;
  void ShowCrowdLabel(bool seen);
  void HidePanel();
  void HideCrowdLabel();
  void TrackHead(double now);
  std::optional<float> HealthRatio() const;

  // nameplate_decor.cpp
  void ApplyTexts();
  Facts ReadFacts() const;
  bool ShowsClan(const Facts&) const;
  void RequestMarks(Facts&) const;
  void AddClan(const Facts&);
  void AddSymbols(const Facts&);
  void LogSignature(const Facts&);

  Kind _kind = Kind::Player;
  int16_t _socketId = 0;
  uint8_t _nation = 0;
  bool _hostileHint = false;
  std::string _displayName;
  std::string _clanName;
  Color _color = ColorHostileNpc;
  QelNameplateContent::Line _info;
  std::string _speech;
  Countdown _speechTime;

  int _lodTier = TierFull;
  QelNameplateContent _content;
  bool _panelStale = true;  // it doesn't show the content yet
  double _refreshDecorAt = 0;
  uint32_t _loggedSig = 0;

  float _headLocalY = 1.72f;
  float _headTargetLocalY = 1.72f;
  Ref<Node> _aboveHead;
  float _giantHeight = 0;  // of an NPC, without a limit: a label in the world would be lost inside it
  bool _headLocked = false;
  double _headRefreshAt = 0;

  Ref<QelNameplatePanel> _panel;  // made when it is first shown: in a crowd most plates never need one
  Ref<Label3d> _crowdLabel;
};
