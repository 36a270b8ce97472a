// The syntax of ".x" files, in their text, binary and compressed forms: a tree of data objects.
#pragma once

#include <QByteArray>

#include <optional>
#include <vector>

namespace zephora {

struct XObject
{
    QByteArray type; // in lower case; empty for a reference to the object called `name`
    QByteArray name;
    std::vector<double> numbers;
    QByteArray text; // the last string among its members
    std::vector<XObject> children;
};

// An object whose children are those at the top of the file. Nothing for a damaged file or one of another format.
std::optional<XObject> parseXFile(const QByteArray& content);

} // namespace zephora
