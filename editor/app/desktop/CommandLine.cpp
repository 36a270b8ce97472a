/*
 * Turns the program's arguments into one command, a file name and a language in a single pass. The
 * last command option wins, but the first file name does.
 */
#include "editor/app/desktop/CommandLine.h"

#include "support/QtTralex.h"

#include <QFileInfo>

namespace zephora {

CommandLine CommandLine::parse(const QStringList& arguments)
{
    CommandLine line;
    for (const QString& argument : arguments) {
        if (argument == "-lang" || argument.startsWith("-lang=")) {
            // "-lang=3" gives 3; "-lang" and "-lang=x" both give 0, since toInt() returns 0 for
            // what is no number.
            const int number = argument.section('=', 1).toInt();
            line.language = number >= 0 && number < QtTralex::kNumberOfLanguages ? number : 0;
        } else if (argument == "-p") {
            line.command = Command::FilePrint;
        } else if (argument == "-register") {
            line.command = Command::Register;
        } else if (argument == "-unregister") {
            line.command = Command::Unregister;
        } else if (!argument.isEmpty() && !argument.startsWith('-') && line.fileName.isEmpty()) {
            // Made absolute here because another process, with another working folder, may open
            // it.
            line.fileName = QFileInfo(argument).absoluteFilePath();
        }
    }
    if (line.command == Command::FileNew && !line.fileName.isEmpty()) line.command = Command::FileOpen;
    return line;
}

} // namespace zephora
