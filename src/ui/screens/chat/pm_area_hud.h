// QelPmAreaHud: a small window for each partner of a private conversation, one of them expanded at a time. It belongs
// to the chat's exported layout; without that the whisper windows do its job.
//
//   if (QelPmAreaHud::Ready()) QelPmAreaHud::Instance()->AddPrivate("Tove", "Hello", false);
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class PmWindow;
namespace engine {
class Template;
}

class QelPmAreaHud : public Component, public Singleton<QelPmAreaHud> {
 public:
  static bool Ready();

  void Bind(Node& overlay, Ref<Text> countLabel);
  void OpenPeer(std::string_view name);
  void AddPrivate(std::string_view peer, std::string_view message, bool fromSelf);
  void Toggle();
  void SetOpen(bool open);
  void LieAboveTrade(bool above);
  bool CollapseAll();  // false: none could be seen

  void Update();

 private:
  PmWindow* EnsureSlot(const std::string& peer);
  void PlaceSlot(PmWindow&);
  void Expand(PmWindow&);
  void SendPrivate(PmWindow&, const std::string& text);
  void Remove(PmWindow&);
  void WriteCount();

  Ref<Node> _root;
  std::shared_ptr<Template> _template;
  std::vector<Ref<PmWindow>> _slots;  // the oldest first
  Ref<Text> _pmCount;
  Color _pmCountColor = kWhite;
  float _blinkTimer = 0;
  bool _blinkOn = false;
  bool _liesAboveTrade = false;
};
