// The bytes of a show file: the show's text as UTF-8, scrambled. Everything here works on a show that nobody else
// sees, or on bytes alone, so it may run in any thread.
#pragma once

#include "Core/show/CORVShow.h"

#include <QByteArray>
#include <QString>

#include <memory>

namespace ShowFile {

struct Loaded
{
    // Null when the bytes are no show.
    std::unique_ptr<CORVShow> show;
    // Part of the file could not be read; the show holds the rest.
    bool damaged = false;
};

// Reads a show saved here, or the copy that an interface keeps, which has another key.
Loaded load(const QByteArray& data);
Loaded read(const QString& fileName);

QByteArray scramble(QByteArray text);

// Puts the bytes in the file's place once all are on the disk; until then, and after a failure, the old file stands.
bool write(const QString& fileName, const QByteArray& data);

// What the user starts with: one scene of one step.
std::unique_ptr<CORVShow> createNew();

} // namespace ShowFile
