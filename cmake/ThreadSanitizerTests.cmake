# Read by ctest in the "threads" build.

# This test locks hundreds of devices at once, and the check of the lock order aborts at 64 locks. Races are still found.
set_tests_properties(ArtNet.VAK_ArtNetBusTest.SurvivesRandomAndCutPackets
                     PROPERTIES ENVIRONMENT_MODIFICATION TSAN_OPTIONS=path_list_append:detect_deadlocks=0)

# Qt's D-Bus module has a thread of its own, and orders it by means that the sanitizer doesn't see.
set_tests_properties(window.StayAwakeTest.TheDesktopStaysAwakeWhileAShowPlays PROPERTIES DISABLED TRUE)
