// A field for amounts, which are grouped while they are typed.
//
//   field.onChange.Add(*this, [this](const std::string& typed) { WriteGrouped(*_price, DigitsOnly(typed)); });
#pragma once
#include "engine/ui/input_field.h"
#include "kit/amount_text.h"

inline void WriteGrouped(engine::InputField& field, std::string digits) {
  const std::string grouped = GroupDigits(std::move(digits));
  if (grouped == field.Value()) return;
  field.SetSilently(grouped);
  field.CaretToEnd();
}
