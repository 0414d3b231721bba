// QelDropListHud: what a monster may drop, each item with its chance.
//
//   QelDropListHud::ToggleFor(QelTargetable::Current.get());
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"

class QelTargetable;
struct QelDropEntry;

class QelDropListHud : public CodeWindow, public Singleton<QelDropListHud> {
 public:
  using Base = CodeWindow;
  QelDropListHud();

  static void ToggleFor(const QelTargetable* target);  // any unit of the kind that is shown closes it, as none does
  static void Hide();
  static std::string FormatPercent(float percent);
  void Present(int32_t protoId, bool isMonster, std::string_view mobName);

 private:
  void Build(Panel window) override;
  void Closed() override { _shownProto.reset(); }
  void RebuildRows(std::span<const QelDropEntry> entries);
  void AddRow(const QelDropEntry& entry, int index);

  Ref<Text> _title, _subtitle;
  Panel _content;
  std::shared_ptr<Sprite> _rowSprite;
  std::optional<int32_t> _shownProto;
};
