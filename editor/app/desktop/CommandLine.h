// What the editor is asked to do at its start:
//
//   ZephoraEditor [-lang=N] [-p] [FILE]     -p prints the file and ends
//   ZephoraEditor -register | -unregister   tells the desktop about library files, or takes that back
#pragma once

#include <QStringList>

#include <optional>

namespace zephora {

struct CommandLine
{
    enum class Command { FileNew, FileOpen, FilePrint, Register, Unregister };

    // Without the program's name. Unknown options are ignored.
    static CommandLine parse(const QStringList& arguments);

    Command command = Command::FileNew;
    QString fileName;            // absolute
    std::optional<int> language; // English for a "-lang" without a valid number
};

} // namespace zephora
