// The XML text of library files (".zfl2"), which are scrambled as a whole. Callable from any thread.
#pragma once

#include <QByteArray>

#include <functional>

class QXmlStreamReader;

// Without what follows the root element. A program that writes over a longer file can leave the rest of that behind.
QByteArray upToRootEnd(const QByteArray& text);

// The text of a file that was scrambled with this key, up to the end of its root element. Empty for one of another key
// or kind: what comes out of it doesn't even begin like XML.
QByteArray unscrambleLibrary(const QByteArray& content, const QString& key);

// Calls `read` at the start of each child of ZFLLIBRARY; it reads up to the child's end. Returns whether the file is a
// whole library, which shows only at its end: what was read from another one is of no use.
bool readLibraryXml(const QByteArray& content, const std::function<void(QXmlStreamReader& xml)>& read);
