#include "kernel/runcontrol/Terminal.h"
#include "kernel/runcontrol/WaitingThreads.h"

int main(int argc, char** argv) {
  quorvel::LetWaitingThreadsSleep(argv);
  return quorvel::RunProgram({argv + 1, argv + argc});
}
