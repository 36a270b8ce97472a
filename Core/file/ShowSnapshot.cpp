#include "Core/file/ShowSnapshot.h"

#include <QtConcurrent>

#include <exception>
#include <functional>

bool ShowSnapshot::Write(QByteArray& text) const
{
    try {
        // Steps are nearly all of a large file, so they are written several scenes at a time.
        const std::function<QByteArray(const Part&)> writePart = [this](const Part& part) { return write(part); };
        text.clear();
        for (const QByteArray& part : QtConcurrent::blockingMapped<QVector<QByteArray>>(parts_, writePart))
            text += part;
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
