// What the pages of the character book are made of. Places are from the upper left of the parent.
//
//   auto [level, job] = Book::Pair(page, "Level", "Job", 32);
//   Book::Rule(page, 54);
//   Book::TextButton(page, "Set All", At(300, 238, 150, 26), [this] { OpenSetPoints(); });
#pragma once
#include "ui/core/kit/panel.h"

namespace Book {

inline constexpr float Width = 472;
inline constexpr float Height = 600;
inline constexpr Place kPage = At(0, 46, Width, 546);

inline constexpr Color LabelColor{0.78f, 0.74f, 0.62f};
inline constexpr Color ValueColor{0.95f, 0.93f, 0.88f};
inline constexpr Color PointColor{0.95f, 0.35f, 0.28f};
inline constexpr Color ButtonColor{0.18f, 0.14f, 0.10f};
inline constexpr Color ButtonOn{0.34f, 0.26f, 0.14f};
inline constexpr Color OnlineColor{0.45f, 0.95f, 0.50f};
inline constexpr Color OfflineColor{0.55f, 0.55f, 0.55f};
inline constexpr Color RuleColor{0.78f, 0.62f, 0.30f, 0.95f};

using Action = std::function<void()>;

Text& Label(const Panel&, std::string_view text, const Place&, float size, Color, Align = Align::Left);
void GoldLine(const Panel&, const Place&, Color);
void Rule(const Panel&, float y);

// Captions with their values on one line. A value is named after its caption.
std::pair<Ref<Text>, Ref<Text>> Pair(const Panel&, std::string_view left, std::string_view right, float y);
Text& Full(const Panel&, std::string_view caption, float y);

Button& TextButton(const Panel&, std::string_view caption, const Place&, Action);  // named after its caption
void Highlight(Button&, bool on);
InputField& Field(const Panel&, const Place&);
Text& Pager(const Panel&, float y, std::function<void(int step)> turn);  // the page's number between two arrows

Panel Dialog(const Panel& book, std::string_view name, float width, float height);  // hidden, in the middle
void ShowDialog(const Panel& dialog);
void HideDialog(const Panel& dialog);

// These tell the player when the name is empty.
void Whisper(const std::string& selectedName);
void Party(const std::string& selectedName);
void CreateClan(const std::string& typedName);

}  // namespace Book
