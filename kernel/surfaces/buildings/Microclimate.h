#pragma once

namespace quorvel {

// The air and the radiation in front of one wall element. Filled by GetMicroclimateAtElement; greenings pass it on,
// changed by their leaves.
struct tMicroclimate {
  int i_freeCell = 0, j_freeCell = 0, k_freeCell = 0;  // the air cell in front of the element
  double Tair = 0;                                     // K
  double qAir = 0;                                     // g/kg
  double WindSpeed = 0;                                // in the cell, m/s
  double WindSpeed_AtSurface = 0;                      // m/s
  double CO2 = 0;
  double Rad_Sw_Dir = 0;              // along the beam, W/m²
  double lambert = 0;                 // cosine of SolarAngle, at least 0
  double Rad_SW_Diff = 0;             // W/m²
  double Rad_SW_Reflected_Input = 0;  // W/m²
  double Rad_LW_Input = 0;            // W/m²
  double SolarAngle = 0;              // of the beam on the element, degrees

  // All light that falls on the element, W/m²
  double Shortwave() const { return Rad_Sw_Dir * lambert + Rad_SW_Diff + Rad_SW_Reflected_Input; }
};

}  // namespace quorvel
