// A summary of a text library, read without building its channels. For callers outside the programs.
#pragma once

#include <QString>

class QDataStream;

namespace zephora {

struct CLibZFL2002Fast
{
    // Returns false if the line makes the file unreadable.
    bool parseLine(const QString& line);

    qint32 version = 5;
    QString kind;
    qint32 reserved = 0;
    qint32 channelCount = 0;
};

bool readZflSummary(const QString& path, CLibZFL2002Fast& summary);

QDataStream& operator<<(QDataStream& stream, const CLibZFL2002Fast& summary);
QDataStream& operator>>(QDataStream& stream, CLibZFL2002Fast& summary);

} // namespace zephora
