#pragma once
#include "engine/base/json.h"
#include "engine/platform/files.h"
#include "kit/engine.h"

// The rows of one of the sample world's server files.
template <class Row>
std::vector<Row> ReadRows(const std::string& folder, const std::string& name) {
  const std::string file = Files::Join(folder, name);
  auto rows = Json::Read<std::vector<Row>>(Files::Read(file).value_or(""));
  if (!rows) throw std::runtime_error("Nothing in " + file);
  return std::move(*rows);
}
