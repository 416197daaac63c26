#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quorvel {

// Other programs are started with a list of arguments, never through a command interpreter. A program is a path, or a
// name on the search path. An empty working folder stands for the folder in the program's path.

struct ProcessResult {
  bool started = false;
  int exitCode = 0;          // known after waiting; -1 when the program was aborted or has crashed
  std::string failure = {};  // a sentence for the user, empty when all went well
  std::string output = {};   // what it has printed, of RunWithOutput only
  bool Succeeded() const { return started && exitCode == 0; }
};

enum class Launch {
  Detached,  // runs on by itself
  Console,   // the same in a window of the desktop's terminal; not started when there is none
  Wait,
};

// While it waits, `onWait` is called every 50 ms and may abort the program. No events are processed unless it does so.
ProcessResult LaunchProcess(const std::string& program, const std::vector<std::string>& arguments = {},
                            const std::string& folder = {}, Launch how = Launch::Detached,
                            const std::function<void(bool& abort)>& onWait = {});

// The same with the windows kept alive until the program has ended. All that it prints goes to `onOutput`, in pieces
// as they come.
ProcessResult RunWithOutput(const std::string& program, const std::vector<std::string>& arguments,
                            const std::string& folder, const std::function<void(const std::string& text)>& onOutput);

// Deletes the files that match, in any letter case; "*" and "?" count in the last part of the path only. True when
// there were some and all are gone.
bool DeleteFilesSilently(const std::string& pattern);

}  // namespace quorvel
