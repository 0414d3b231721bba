// CodeWindow: a window that is built in code, the first time it opens.
//
//   class QelRankBoardHud : public CodeWindow, public Singleton<QelRankBoardHud> {
//    public:
//     using Base = CodeWindow;
//     QelRankBoardHud() : CodeWindow({"RankBoard", Centred(620, 440), {8411, {1151, 876}, 0.5f}}) {}
//    private:
//     void Build(Panel window) override { _body = window.AddParagraph("Body", At(10, 66, 600, 366)); ... }
//   };
#pragma once
#include "ui/core/kit/panel.h"

// The canvas of the game's interface. Its root sets it; none outside the game.
inline Ref<Node> hudCanvas;

class CodeWindow : public Component {
 public:
  virtual void Open();   // above all others of its order
  virtual void Close();  // also what Escape and a tap beside the window do
  void Toggle() { IsOpen() ? Close() : Open(); }
  bool IsOpen() const;
  void Update();
  void Destroyed();

 protected:
  enum class Behind : uint8_t { Free, Dimmed };  // what lies behind it can be used, or not
  struct Spec {
    const char* name;
    Place place;
    Layer layer;
    Look frame = look::kPlate;
    Behind behind = Behind::Free;
    bool escape = true;
    bool inHud = false;  // on the canvas of the game's interface; else below its own object
  };
  explicit CodeWindow(const Spec& spec) : _spec(spec) {}
  virtual void Build(Panel window) = 0;

 private:
  bool Make();
  Spec _spec;
  Ref<Node> _root;
};
