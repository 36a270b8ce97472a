#include "Core/ShowSnapshot.h"

#include <QXmlStreamWriter>
#include <QtConcurrent>

#include <exception>
#include <functional>

bool ShowSnapshot::Write(QByteArray& text) const
{
    try {
        text.clear();
        // Steps are nearly all of a large file, so they are written several scenes at a time.
        const std::function<QByteArray(const Part&)> writePart = [this](const Part& part) { return write(part); };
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
    QString steps;
    QXmlStreamWriter xml(&steps);
    xml.setAutoFormatting(true);
    // The elements around the steps give them their indentation; the first step ends the last start tag.
    for (const char* element : {"KWMFILE", "SCENES", "SCENE"})
        xml.writeStartElement(QLatin1String(element));
    const int start = steps.size() + 1;
    for (const CORVStep& step : part.steps)
        step.WriteXml(xml, fixtures_);
    return (part.text + steps.midRef(start)).toUtf8();
}
