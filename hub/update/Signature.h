#pragma once

#include <stop_token>
#include <string>

namespace quorvel {

// Whether the signature in a program covers the whole file, chains to one of the roots for code signing and is made
// with the publisher's certificate, given as its SHA-256 in hexadecimal. Whatever is unclear counts as no.
bool IsSignedBy(const std::string& file, const std::string& publisher, const std::string& rootsFile,
                const std::stop_token& stop = {});

}  // namespace quorvel
