#pragma once

#include <functional>
#include <string>

namespace quorvel {

std::string ComputerName();  // at most 15 characters

// The running program with its full path. Tests put another in its place to work in an installation of their own.
std::string ProgramFile();
void SetProgramFile(const std::string& path);

// Tells the user something that stopped an operation. Writes to standard error until a program with windows, or a
// test, takes the messages itself.
void ShowMessage(const std::string& text);
void SetMessageReceiver(std::function<void(const std::string& text)> receiver);

}  // namespace quorvel
