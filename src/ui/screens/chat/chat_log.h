// ChatLog: the lines of the chat window. It keeps those that the player listens to and paints them once a frame, each
// as a view of its own or all in one text.
//
//   log.ShowAsViews(content, scroll, lineTemplate);
//   log.Append("<color=#FFFFFF>Tove : Hello</color>", QelChatType::General);
#pragma once
#include "engine/scene/event.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class ScrollView;
class Template;
class Text;
}  // namespace engine

class ChatLog : public Component {
 public:
  static constexpr size_t MaxLines = 120;
  static constexpr int PaintPerFrame = 8;

  enum class Tab : uint8_t { All, Party, Clan, Shout };
  struct Listening {
    bool normal = true, whispers = true, party = true, clan = true, shout = true, alliance = true;
  };
  Tab tab = Tab::All;
  Listening listening;
  bool autoScroll = true;
  Event<const std::string&> onLineClicked;  // with its rich text

  void ShowAsViews(Ref<Node> content, Ref<ScrollView>, std::shared_ptr<Template> line);
  void ShowAsText(Ref<Text>, Ref<ScrollView>);

  bool IsListening(uint8_t chatType) const;
  void Append(std::string rich, uint8_t chatType);  // nothing for an empty line or one that isn't listened to
  void RemoveIf(bool (*test)(std::string_view rich));
  void Repaint(bool stickBottom = true);  // from the first line on

  void LateUpdate();

 private:
  struct Line {
    std::string rich;
    uint8_t type = 0;
    Ref<Node> view;
  };

  void DropOldestLine();
  void ClearLineViews();
  void PaintText();
  bool PaintNewLines();
  bool RefitChatLines();
  Node& CreateLineView(const std::string& rich);
  float ChatLineWidth() const;

  std::deque<Line> _lines;
  Ref<Node> _content;
  Ref<Text> _text;
  Ref<ScrollView> _scroll;
  std::shared_ptr<Template> _lineTemplate;
  size_t _nextPaint = 0;
  Vec2 _fittedRoom{0};  // the width of a line, and the height of the window
  bool _paintStick = false, _paintReset = false, _classicDirty = false;
};
