// The main function of every test program that stands on Qt: tests run with one application object, without a display.
#include <gtest/gtest.h>

#ifdef WITH_APPLICATION_OBJECT
#include "app/ORV.h"
using Application = ORV;
#else
#include <QApplication>
using Application = QApplication;
#endif

// What Qt's platform plugins and fontconfig keep until the process ends is not ours to free.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libqoffscreen\nleak:libfontconfig\nleak:QScreen::QScreen\nleak:QWindowSystemInterface\n"
           "leak:QPlatformScreen\nleak:libQt5XcbQpa\n";
}

extern "C" const char* __lsan_default_options();
extern "C" const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

int main(int argc, char** argv)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    testing::InitGoogleTest(&argc, argv);
    Application application(argc, argv);
    return RUN_ALL_TESTS();
}
