#pragma once

namespace quorvel {

// The state of the model in the status lines, after every main time step.
void ShowStepStatus();

// The state of the model in the log, at every output.
void ShowOutputStatus();

}  // namespace quorvel
