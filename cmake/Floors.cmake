# The one list of the folders and of what each stands on, from the ground up. The build makes its libraries and
# programs from it (Targets.cmake), and the test "floors" holds every include to it (CheckFloors.cmake).
#
#   floor(FOLDER [ON floors...] [USES libraries...])
#     may include what it stands on, and all that stands below that. A floor inside it is not part of it.
#   program(NAME MAIN ON floors... IN folder)
#     lies in that folder of an installation.

floor(common/text)
floor(common/system ON common/text)
floor(common/keyedfile ON common/system)
floor(common/database ON common/system)
floor(common/results ON common/keyedfile)
floor(common/workspace ON common/keyedfile)
floor(common/legend ON common/keyedfile)
floor(common ON common/database common/legend common/results common/workspace)

floor(kernel/model ON common USES OpenMP::OpenMP_CXX)
floor(kernel/numerics ON kernel/model)
floor(kernel/databases ON kernel/model)
floor(kernel/netcdf ON kernel/model USES PkgConfig::NetCDF)
floor(kernel/boundary ON kernel/numerics kernel/databases kernel/netcdf)
floor(kernel/objects ON kernel/numerics kernel/databases)
floor(kernel/surfaces ON kernel/boundary)
floor(kernel/radiation ON kernel/surfaces)
floor(kernel/atmosphere ON kernel/surfaces kernel/objects)
floor(kernel/pollutants ON kernel/atmosphere)
floor(kernel/setup ON kernel/radiation kernel/pollutants)
floor(kernel/output ON kernel/setup)
floor(kernel/runcontrol ON kernel/output)
program(Quorvel4 kernel/Main.cpp ON kernel/runcontrol IN win64)
program(ConvertWeather kernel/ConvertWeatherMain.cpp ON kernel/boundary IN win64)

floor(windows ON common USES Qt6::Widgets Qt6::Svg Qt6::Charts Gsf)

floor(kernel/window ON kernel/runcontrol windows)
program(Quorvel4Window kernel/window/Main.cpp ON kernel/window IN win64)

floor(viewer/base ON windows)
floor(viewer/map2d ON viewer/base)
floor(viewer/scene3d ON viewer/map2d USES Qt6::OpenGL)
floor(viewer/document ON viewer/scene3d)
floor(viewer/results ON viewer/document)
floor(viewer/shell/graphs ON viewer/base)
floor(viewer/shell/scripts ON viewer/document USES ${QSCINTILLA})
floor(viewer/shell/mapcontrol ON viewer/document)
floor(viewer/shell/tools ON viewer/results)
floor(viewer/shell/manager ON viewer/results)
floor(viewer/shell/animation ON viewer/document)
floor(viewer/shell
      ON viewer/shell/graphs viewer/shell/scripts viewer/shell/mapcontrol viewer/shell/tools viewer/shell/animation
         viewer/shell/manager
      USES Qt6::PrintSupport)
program(Vistrel4 viewer/shell/Main.cpp ON viewer/shell IN win64)

floor(databasemanager/items ON windows)
floor(databasemanager/views ON databasemanager/items)
floor(databasemanager/editors ON databasemanager/views)
floor(databasemanager/shell ON databasemanager/editors USES Qt6::Network)
program(Armarium databasemanager/Main.cpp ON databasemanager/shell IN win32)

floor(hub ON windows USES Qt6::Network OpenSSL::Crypto)
program(Hubstead hub/Main.cpp ON hub IN win32)
