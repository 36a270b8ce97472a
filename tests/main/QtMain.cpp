// The main function of every test program that stands on Qt: tests run with one application object, without a display.
#include <gtest/gtest.h>

#ifdef WITH_APPLICATION_OBJECT
#include "app/ORV.h"
using Application = ORV;
#else
#include <QApplication>
using Application = QApplication;
#endif

// What Qt's platform plugins, the graphics driver and fontconfig keep until the process ends is not ours to free.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libqoffscreen\nleak:libfontconfig\nleak:QScreen::QScreen\nleak:QWindowSystemInterface\n"
           "leak:QPlatformScreen\nleak:libQt5XcbQpa\nleak:libdbus\nleak:libGLX_mesa\n";
}

extern "C" const char* __lsan_default_options();
extern "C" const char* __lsan_default_options()
{
    // Without the second option, GCC 12's leak sanitizer can crash after the last test. It misreads the thread-local
    // memory of a library that is loaded late, such as Qt's plugin for printers, if that begins 16 bytes into a page.
    return "print_suppressions=0:intercept_tls_get_addr=0";
}

// Null in a build without the address sanitizer.
extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

namespace {

QtMessageHandler printMessage = nullptr;

// Without a display, Qt tells of every window what it can't do with it, and that nobody is logged in.
void printUnlessNoise(QtMsgType type, const QMessageLogContext& context, const QString& message)
{
    if (message.startsWith("This plugin does not support") || message.contains("XDG_RUNTIME_DIR not set")) return;
    printMessage(type, context, message);
}

} // namespace

int main(int argc, char** argv)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    printMessage = qInstallMessageHandler(printUnlessNoise);
    testing::InitGoogleTest(&argc, argv);
    // A leak that is found and then suppressed costs more time than most tests: the platform's are not looked for.
    if (__lsan_disable) __lsan_disable();
    Application application(argc, argv);
    if (__lsan_enable) __lsan_enable();
    return RUN_ALL_TESTS();
}
