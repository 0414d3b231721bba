// DataAsset: a record in a file of its own (".asset"), found like any other asset.
//
//   struct QelFxPlugTable : DataAsset<QelFxPlugTable> {      {"type":"QelFxPlugTable","entries":[...]}
//     std::vector<Entry> entries;
//     static void Fields(FieldList& f) { f("entries", &QelFxPlugTable::entries); }
//   };
#pragma once
#include "engine/assets/fields.h"

namespace engine {

namespace detail {
// False: it is of another type.
bool ReadDataAsset(const AssetSource&, const std::type_info&, const FieldList&, void* record);
}  // namespace detail

template <class T>
struct DataAsset : Asset {
  static constexpr std::string_view kEndings = ".asset";
  static std::shared_ptr<T> Load(const AssetSource& source) {
    auto made = std::make_shared<T>();
    return detail::ReadDataAsset(source, typeid(T), FieldsOf<T>(), made.get()) ? made : nullptr;
  }
};

}  // namespace engine
