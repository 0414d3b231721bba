// PieceDropList: what a piece can turn into, and which of it the player has marked for sale.
//
//   _drops.Set(answer.PieceList);
//   _drops.Open(window);
//   game->SendPieceChange(..., _drops.Selected());
#pragma once
#include "net/records/item_upgrade_packet.h"
#include "ui/core/kit/panel.h"

class PieceDropList {
 public:
  static constexpr int ListColumns = 5;
  static constexpr const char* kHint = "Place one of the 7 pieces.";

  void Open(const Panel& window);  // its panel, over the window that owns the list
  void Close();

  void Set(std::span<const QelPieceChangeItem> drops);  // none of them is marked
  const std::vector<QelPieceChangeItem>& Drops() const { return _drops; }
  bool Contains(uint32_t itemId) const;
  std::vector<uint32_t> Selected() const;  // in the list's order, each once

 private:
  void Build(const Panel& window);
  void BuildGrid();
  void ToggleSell(uint32_t itemId);
  void SelectAll();
  void UnselectAll();
  void PaintMarks();

  std::vector<QelPieceChangeItem> _drops;
  std::set<uint32_t> _sell;
  Panel _panel;
  Panel _grid;
  std::vector<Ref<Image>> _cells;
  Ref<Text> _total;
};
