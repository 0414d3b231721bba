// CodeWindow: a window that is built in code, the first time it opens.
//
//   class QelRankBoardHud : public CodeWindow, public Singleton<QelRankBoardHud> {
//    public:
//     using Base = CodeWindow;
//     QelRankBoardHud() : CodeWindow({.name = "RankBoard", .place = Centred(620, 440)}) {}
//    private:
//     void Build(Panel window) override { _body = window.AddParagraph("Body", At(10, 66, 600, 366)); ... }
//     void Opened() override { Refresh(); }
//   };
#pragma once
#include "ui/core/kit/panel.h"

// The canvas of the game's interface. Its root sets it; none outside the game.
inline Ref<Node> hudCanvas;

class CodeWindow : public Component {
 public:
  bool Open();  // above all others of its order; false when it can't be built, as a HUD window outside the game
  void Close();
  void ToggleOpen();
  bool IsOpen() const;
  bool IsSeen() const;         // not when it is behind a later window
  bool ComeBack() const;       // from behind a later window; false when it isn't behind one
  void SetScale(float scale);  // 1 at first. It is shown smaller where the screen lacks the room

  void LateUpdate();
  void Destroyed();

 protected:
  enum class Behind : uint8_t { Free, Dimmed };  // whether what lies behind it can be used
  struct Spec {
    const char* name;
    Place place;
    Layer layer;
    Look frame = look::kPlate;
    Behind behind = Behind::Free;
    bool closesOnTapBeside = false;  // only a dimmed one can
    bool inHud = false;              // on the canvas of the game's interface; else below its own object
    bool partOfHud = false;          // it stays open in play, and gives way to windows
  };
  explicit CodeWindow(const Spec& spec) : _spec(spec) {}

  virtual void Build(Panel window) = 0;
  virtual void Opened() {}                         // after each Open that has succeeded, also when it was open already
  virtual void Closed() {}                         // after each Close, also when it wasn't open or built
  virtual void Dismiss() { Close(); }              // what Escape does, and a tap beside it
  const Panel& Window() const { return _window; }  // none before the first Open

 private:
  bool Make();
  void FitToScreen();

  Spec _spec;
  float _scale = 1;
  Ref<Node> _root;
  Panel _window;
};
