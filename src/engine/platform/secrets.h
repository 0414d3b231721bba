#pragma once

/// Texts that must not lie open on the device, such as a remembered password. They are kept encrypted among the
/// preferences, under a random key that only this user's programs can read.
namespace engine::Secrets {

std::optional<std::string> Get(std::string_view name);    // none when there is none, or when it was tampered with
void Set(std::string_view name, std::string_view value);  // saves as well
void Delete(std::string_view name);

}  // namespace engine::Secrets
