#include "kernel/runcontrol/Terminal.h"

int main(int argc, char** argv) { return quorvel::RunProgram({argv + 1, argv + argc}); }
