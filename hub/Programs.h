#pragma once

namespace quorvel {

// A program that the start bar offers. Only the kernel, the viewer and the database manager are part of this suite;
// the others are started when somebody has put them there.
struct HubProgram {
  const char *command, *caption, *icon;
  const char* path;                  // from the install root
  const char* missing;               // what is not found; "%1" is the path
  const char* withoutTerminal = {};  // set for a console program: what stands in for it on such a desktop
};

namespace programs {
// clang-format off
inline constexpr HubProgram
    Ordamo{"btRunOrdamo", "Ordamo", "buildings", "win32/Ordamo", "Quorvel Ordamo "},
    Plazeno{"bt_StartPlazeno", "Plazeno", "globe-europe-africa", "win64/Plazeno", "Quorvel (%1) "},
    Kernel{"btRunQuorvel", "Quor-core", "cpu", "win64/Quorvel4", "Quorvel (%1) ", "win64/Quorvel4Window"},
    Guide{"ProjectWizardPREVIEW1", "Quor-guide", "signpost-split", "win64/QuorGuide", "the QuorGuide.exe "},
    Viewer{"bt_startview", "Vistrel", "map", "win64/Vistrel4", "VISTREL (%1)"},
    Humitor{"btHumitor", "Humitor", "thermometer-sun", "win64/Humitor", "Quorvel Humitor "},
    DatabaseManager{"btEditDatabase", "Database Manager", "database", "win32/Armarium", "Quorvel Armarium "},
    Treolin{"btTreolin", "Treolin", "tree", "win32/Treolin", "Quorvel Treolin "},
    ForcingManager{"btForcingManager", "Forcing Manager", "cloud-sun", "win64/Forzabel", "Quorvel Forzabel "};
// clang-format on
}  // namespace programs

bool IsInstalled(const HubProgram& program);

// Starts it to run on by itself, or tells the user why not.
void StartProgram(const HubProgram& program);

}  // namespace quorvel
