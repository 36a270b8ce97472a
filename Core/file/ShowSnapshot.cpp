#include "Core/file/ShowSnapshot.h"

#include <QtConcurrentMap>

#include <exception>

bool ShowSnapshot::Write(QByteArray& text) const
{
    try {
        // Steps are nearly all of a large file, so they are written several scenes at a time.
        // Not blockingMapped: its threads read a counter without its lock.
        struct Writing
        {
            const Part* part;
            QByteArray text;
        };
        std::vector<Writing> writings;
        for (const Part& part : parts_)
            writings.push_back({&part, {}});
        QtConcurrent::blockingMap(writings, [this](Writing& writing) { writing.text = write(*writing.part); });
        text.clear();
        for (const Writing& writing : writings)
            text += writing.text;
        return true;
    } catch (const std::exception& error) {
        qWarning("CORVShow::SaveFile: %s", error.what());
        return false;
    }
}

QByteArray ShowSnapshot::write(const Part& part) const
{
    QByteArray text = part.text.toUtf8();
    for (const CORVStep& step : part.steps)
        stepWriter_.write(step, text);
    return text;
}
