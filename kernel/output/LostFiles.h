#pragma once

#include <string>
#include <vector>

namespace quorvel {

// The result files of the run that are missing or incomplete. The run goes on without them, says so at its end and
// doesn't count as a success.

void NoteLostFile(const std::string& path, const std::string& reason);  // a file counts once, with its first reason
int LostFileCount();
std::vector<std::string> LostFilesReport();  // how many and why; empty when none is lost
void ForgetLostFiles();                      // for a new run

}  // namespace quorvel
