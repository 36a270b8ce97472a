// What a library loses as a text library (".zfl"). To find it, the library is written to memory, read back and
// compared; what comes back in another form with the same effect isn't lost.
#pragma once

#include "editor/support/Words.h"

#include <QStringList>
#include <QVector>

namespace zephora {

class CLibZFL;

struct TextLosses
{
    struct Loss
    {
        Word::Id what;     // as the editor calls it
        QStringList names; // of the channels or presets that lose it; empty for a property of the fixture
    };

    QVector<Loss> losses;
    // The format uses commas and square brackets itself, and writes others in names.
    QStringList changedNames;

    // Whether the other ones include all of these.
    bool isPartOf(const TextLosses& others) const;
};

// In all modes, of which the format has a file each. One that can't be written at all doesn't count.
TextLosses findTextLosses(const CLibZFL& fixture);

} // namespace zephora
