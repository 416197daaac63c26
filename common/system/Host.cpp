#include "common/system/Host.h"

#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <iostream>
#include <system_error>

namespace quorvel {

namespace {

std::string programFile;
std::function<void(const std::string&)> messageReceiver;

}  // namespace

std::string ComputerName() {
  char name[256] = "";
  if (gethostname(name, sizeof name - 1) != 0) throw std::system_error(errno, std::generic_category(), "computer name");
  return std::string(name).substr(0, 15);
}

std::string ProgramFile() {
  if (programFile.empty()) programFile = std::filesystem::read_symlink("/proc/self/exe").string();
  return programFile;
}

void SetProgramFile(const std::string& path) { programFile = path; }

void ShowMessage(const std::string& text) { messageReceiver ? messageReceiver(text) : void(std::cerr << text << '\n'); }

void SetMessageReceiver(std::function<void(const std::string&)> receiver) { messageReceiver = std::move(receiver); }

}  // namespace quorvel
