#pragma once

namespace quorvel {

// Logs how the model will run: period, time steps, receptors, pollutants and turbulence.
void ReportStart();

}  // namespace quorvel
