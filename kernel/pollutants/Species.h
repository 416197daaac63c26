#pragma once

#include "kernel/model/fields/PollutantFields.h"

namespace quorvel {

// Physical properties of the species in use, beside SettlingVelocity. Written by InitPollutants.

extern PerSpecies<double> ParticleDiameter;  // µm
extern PerSpecies<double> ParticleDensity;   // g/cm³
extern PerSpecies<bool> PollutantIsGas;      // else particles or droplets

extern PerSpecies<double> DiffusionCoefficient;  // molecular, of particles Brownian, m²/s
extern PerSpecies<double> SchmidtNumber;         // kinematic viscosity of air over that

// Of gases
extern PerSpecies<double> DiffusivityRatio;        // of water vapour against the species
extern PerSpecies<double> HenryConstant;           // effective
extern PerSpecies<double> SoilTransferResistance;  // s/m
extern PerSpecies<double> MesophyllResistance;     // within leaves, s/m

// Finds out what a species is by its short name, derives its properties and logs them.
void InitSourceModelSettings(int species);

// False when the particles of a species have no size; nothing can be emitted in this run then.
bool CheckParticleDiameter(int species);

}  // namespace quorvel
