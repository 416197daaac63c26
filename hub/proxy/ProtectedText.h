#pragma once

#include <string>

namespace quorvel {

// Secrets in files that others can read: AES-256-GCM under a random key, which lies in the user's configuration folder
// and which only he can read. The protected form is Base64 of nonce, cipher text and tag.

std::string ProtectText(const std::string& secret);  // raises std::runtime_error when there can be no key
std::string UnprotectText(const std::string& text);  // empty when it is another user's, or damaged

}  // namespace quorvel
