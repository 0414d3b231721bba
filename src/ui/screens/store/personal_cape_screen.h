// QelPersonalCapeScreen: the shop where the player puts a cape together from a model, a pattern and a colour, and sees
// it on their own character before buying.
//
//   QelPersonalCapeScreen::Ensure().Open();
#pragma once
#include "engine/gpu/texture.h"
#include "kit/paged.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/store/cape_catalog.h"

class QelPersonalCapeScreen : public CodeWindow, public Singleton<QelPersonalCapeScreen> {
 public:
  using Base = CodeWindow;
  static constexpr size_t PageSize = 6;
  static constexpr std::string_view kSilent = "No reply from the server.";
  QelPersonalCapeScreen();

  static void Hide();

  void PickModel(size_t slot);  // of the page that is shown
  void PickPattern(size_t slot);
  void OnHue(float y);  // from 0 at the strip's bottom to 1 at its top
  void OnShade(float y);
  void PickColor(std::optional<Color> color);  // none: the cloth's own
  int16_t SelectedId() const { return _catalog.IdOf(_models.chosen, _patterns.chosen); }
  void RefreshCells();
  void Buy();

  void Created();
  void Update();

  class StripPick : public PointerComponent {
   public:
    Event<float> OnPick;

    void OnPointerDown(PointerEvent& event) { OnDrag(event); }
    void OnDrag(PointerEvent& event);
  };

 private:
  struct Cell {
    Ref<Image> frame;
    Ref<TexImage> cloth, overlay;
    Ref<Node> glow;

    void Show(int32_t model, int32_t pattern, Color tint, Color frameColor) const;
  };
  struct Choice {
    std::array<Cell, PageSize> cells;
    Ref<Text> pageText;
    Paged pages{.size = PageSize};
    size_t chosen = 0;

    void ShowPage(size_t count);
  };
  struct ChoiceNames;

  void Build(Panel window) override;
  void BuildPreview(const Panel& window);
  void BuildChoice(const Panel& window, Choice& choice, const ChoiceNames& names, float top,
                   std::function<void(size_t)> pick);
  void BuildPalette(const Panel& window);
  void Opened() override;
  void Closed() override;

  void SyncPatternToModel();
  void Changed();
  void ApplyPalette();
  void PaintShade();
  void ShowPreview();
  void UpdatePreview();

  void OnResult(uint8_t capeType, uint8_t result, uint32_t itemId, uint32_t count, uint16_t hours);

  CapeCatalog _catalog;
  Choice _models, _patterns;
  std::optional<Pixel> _color;
  float _hue = 0, _shade = 1;
  std::shared_ptr<Texture> _shadeTex;
  Ref<TexImage> _view;
  Ref<Text> _status;

  std::string _avatarId;
  bool _dressed = false, _capeDirty = true;

  struct Order {
    int16_t id = 0;
    uint32_t rgba = 0;
  };
  static void Wear(const Order& bought);

  InFlight<Order> _order{4, kSilent};  // goes on when the shop is closed: what was bought is worn all the same
  bool _awaited = false;               // the answer, since the shop was opened
};
