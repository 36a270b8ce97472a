/*
 * Converts between attribute text and values for both directions of the library exchange. The
 * reader's overloads for colours, keys and indexes all go through number, and the writer's end in
 * the one for strings, so each side has a single place where text is handled.
 */
#include "Core/library/ZflAttributes.h"

#include "Core/patch/ColorTools.h"
#include "Core/show/CControlMessage.h"
#include "support/AnsiText.h"

#include <QXmlStreamWriter>

#include <cmath>
#include <limits>

int ZflReader::number(const char* name) const
{
    const QStringRef text = attributes_.value(QLatin1String(name));
    bool isNumber = false;
    // Read with 64 bits and then cut to 32, so that an unsigned 4294967295 arrives as -1.
    const qint64 value = text.toLongLong(&isNumber);
    return isNumber ? static_cast<int>(value) : leadingBits(text.toLatin1().constData());
}

double ZflReader::real(const char* name) const
{
    const double value = attributes_.value(QLatin1String(name)).toDouble();
    // "nan" and what no integer can hold are broken, too.
    return std::abs(value) <= std::numeric_limits<int>::max() ? value : 0;
}

void ZflReader::operator()(const char* name, QString& value) const
{
    value = attributes_.value(QLatin1String(name)).toString();
    correctLatin1(value);
}

void ZflReader::operator()(const char* name, QColor& value) const
{
    const int stored = number(name);
    value = order_ == ZflColorOrder::RedLow ? colorFromColorRef(stored) : QColor(static_cast<QRgb>(stored));
}

void ZflReader::operator()(const char* name, CControlMessage& value) const
{
    if (const int key = number(name)) value.setKey(key);
}

void ZflReader::index(const char* name, int& value) const
{
    // Reading a missing index as 0 would point at the first entry instead of keeping the caller's
    // -1 for none.
    if (attributes_.hasAttribute(QLatin1String(name))) value = number(name);
}

void ZflWriter::operator()(const char* name, int value) const
{
    (*this)(name, QString::number(value));
}

void ZflWriter::operator()(const char* name, const QString& value) const
{
    writer_.writeAttribute(QLatin1String(name), value);
}

// rgb() sets the alpha byte to 255, which would make the number negative; masked, pure red is
// 16711680.
void ZflWriter::operator()(const char* name, const QColor& value) const
{
    (*this)(name, order_ == ZflColorOrder::RedLow ? colorToColorRef(value) : static_cast<int>(value.rgb() & RGB_MASK));
}

void ZflWriter::operator()(const char* name, const CControlMessage& value) const
{
    if (!value.isNull()) (*this)(name, value.getKey());
}

void ZflWriter::index(const char* name, int value) const
{
    if (value >= 0) (*this)(name, value);
}
