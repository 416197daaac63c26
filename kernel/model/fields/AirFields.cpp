#include "kernel/model/fields/AirFields.h"

#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<double> PotTemp, SpecHumField, TKEField, DissipationField;
Field3<double> KmVert, KmHor, KhVert, Ri3D;
Revision ExchangeRevision;
Field3<double> MixingLength, LwDivHeating, PotTempAtOutput;
float TSnapshotTime = 0;

double TSurfRef = 0, QSurfMean = 0;
double SurfTLowerLimit = 293, SurfTResetValue = 293;

double MaxDeltaT = 0, MaxDeltaQ = 0, MaxDeltaE = 0, MaxDeltaEps = 0, MaxDeltaKm = 0;
int MaxDeltaEI = 0, MaxDeltaEJ = 0, MaxDeltaEK = 0;
int MaxDeltaEpsI = 0, MaxDeltaEpsJ = 0, MaxDeltaEpsK = 0;

namespace {

Field3<double>* const AllFields[] = {&PotTemp, &SpecHumField, &TKEField,     &DissipationField, &KmVert,         &KmHor,
                                     &KhVert,  &Ri3D,         &MixingLength, &LwDivHeating,     &PotTempAtOutput};

}  // namespace

void AllocateAirFields() {
  for (auto* field : AllFields) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

void ResetAirFields() {
  for (auto* field : AllFields) field->Fill(0);
  ExchangeRevision.Raise();
  TSnapshotTime = 0;
  TSurfRef = QSurfMean = 0;
  SurfTLowerLimit = SurfTResetValue = 293;
  MaxDeltaT = MaxDeltaQ = MaxDeltaE = MaxDeltaEps = MaxDeltaKm = 0;
  MaxDeltaEI = MaxDeltaEJ = MaxDeltaEK = MaxDeltaEpsI = MaxDeltaEpsJ = MaxDeltaEpsK = 0;
}

double GetTAtCell(const tGridCell& cell) { return PotTemp(cell.i, cell.j, cell.k); }

double GetQAtCell(const tGridCell& cell) { return SpecHumField(cell.i, cell.j, cell.k); }

}  // namespace quorvel
