// sources: src/net/[rw]*/*.cpp src/model/**/*.cpp src/data/**/*.cpp src/boot/*.cpp src/kit/*.cpp src/engine/**/*.cpp
// Any text as one of the game's tables, of the server, or of another player: turned into rich text, filled with
// arguments, and drawn.
#include <SDL_log.h>

#include "engine/base/format.h"
#include "model/texts/notice_colors.h"
#include "model/texts/zarn_tables.h"
#include "support/game_tables.h"
#include "support/ui_stage.h"

namespace {

void Draw(Text& label, const std::string& text) {
  label.Set(text);
  for (const float width : {0.f, 40.f, Text::kNoLimit}) label.Preferred(width);
  ui::UpdateNow();
  ui::Paint();
  label.CaretAt(text.size());
  label.LetterAt({20, -20});
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  static const GameTables tables;
  QelZarnTables::EnsureLoaded();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  static auto& stage = *new Stage;
  static Text& label = stage.Add<Text>({10, 10}, {120, 60});
  const std::string text(bytes, size);
  const std::string markup = QelZarnTables::ToRichText(text);
  for (const bool rich : {false, true}) {
    label.rich = rich;
    Draw(label, text);
    Draw(label, markup);
  }
  QelZarnTables::ReplacePrintf(text, {"one", "%s", text});
  QelZarnTables::CollectRemarkLines(text, kWhite);
  for (const std::string& part : QelZarnTables::SplitItemRemarkParts(text)) QelZarnTables::FormatItemRemarkPart(part);
  QelNoticeColors::Unwrap(text);
  Fill(text, 1234567, 0.5f, "word", DateTime());
  return 0;
}
