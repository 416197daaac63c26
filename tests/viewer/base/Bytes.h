#pragma once

#include <QByteArray>
#include <string>
#include <vector>

namespace quorvel {

// Bytes of a binary file: written in hexadecimal, or as these values lie in memory.
inline std::string Bytes(const char* hex) { return QByteArray::fromHex(hex).toStdString(); }

template <class Value>
std::string Bytes(const std::vector<Value>& values) {
  return {reinterpret_cast<const char*>(values.data()), values.size() * sizeof(Value)};
}

}  // namespace quorvel
