#pragma once

namespace quorvel {

// The last step of the set-up: brings the one-dimensional column into balance and copies it into the fields.
void Init1DSimple();  // fixed inflow values or the daily cycle of the simple forcing
void Init1DForced();  // full forcing
void Init1DNested();  // nesting

// For a wind sector: balances wind and turbulence under the geostrophic wind; temperature and humidity stay.
void Init1DNeutralWind();

}  // namespace quorvel
