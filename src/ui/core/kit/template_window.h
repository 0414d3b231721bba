// TemplateWindow: a window that is a template of the packs, in the middle of a canvas of its own.
//
//   class QelMapHud : public TemplateWindow {
//    public:
//     using Base = TemplateWindow;
//     QelMapHud() : TemplateWindow({.name = "Map", .order = 8300, .scale = 0.9f}) {}
//   };
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class TemplateWindow : public Component {
 public:
  bool IsOpen() const { return _root && _root->ActiveSelf(); }
  void Present();
  void Dismiss();
  void PresentOrDismiss();

  void Created() { Build(); }
  void LateUpdate();

 protected:
  struct Spec {
    const char* name;  // of the template and of its folder among the exported windows
    int order;
    float scale = 1;
    bool asAuthored = false;  // it keeps its own place, and its components are enabled once when it is made
  };
  explicit TemplateWindow(const Spec& spec) : _spec(spec) {}

 private:
  void Build();
  Spec _spec;
  Ref<Node> _root;
};
