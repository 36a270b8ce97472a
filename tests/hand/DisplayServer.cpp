// Starts an X server for each test before main(), so that the test has a screen and a pointer of its own.
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace {

constexpr int kFirstDisplay = 100;
constexpr int kDisplays = 50000;

// Returns the number of the new display; empty if the server doesn't start.
std::string startDisplayServer()
{
    int numbers[2];
    if (pipe(numbers) != 0) return {};
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM); // it ends with the test
        const std::string writingEnd = std::to_string(numbers[1]);
        // Left to choose a number, it takes one that a test in another network namespace has.
        const std::string display = ':' + std::to_string(kFirstDisplay + getpid() % kDisplays);
        freopen("/dev/null", "w", stderr);
        execlp("Xvfb", "Xvfb", display.c_str(), "-displayfd", writingEnd.c_str(), "-screen", "0", "1920x1080x24",
               "-nolisten", "tcp", "-noreset", nullptr);
        _exit(EXIT_FAILURE);
    }
    close(numbers[1]);
    std::string number;
    for (char digit; read(numbers[0], &digit, 1) == 1 && digit != '\n';)
        number += digit;
    close(numbers[0]);
    return number;
}

const bool isStarted = [] {
    const std::string number = startDisplayServer();
    if (number.empty()) {
        std::fputs("Xvfb does not start.\n", stderr);
        std::exit(EXIT_FAILURE);
    }
    setenv("DISPLAY", (':' + number).c_str(), true);
    setenv("QT_QPA_PLATFORM", "xcb", true);
    return true;
}();

} // namespace
