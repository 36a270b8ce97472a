// A stored path: backslashes, any letter case. On the disk, a text that starts with a backslash counts from the root of
// the file system and a relative one from the application folder; drives and servers don't exist.
#pragma once

#include <QString>

namespace zephora {

class CPath
{
public:
    virtual ~CPath() = default;

    // Empty if there is no path.
    const QString& text() const { return text_; }
    // Where the file or folder is, or would be made, in this system's spelling. Empty if it can't be on this machine.
    QString nativePath() const;

    // Ignores letter case; a path without text comes first.
    int CompareTo(const CPath& other) const { return text_.compare(other.text_, Qt::CaseInsensitive); }
    virtual bool IsValid() const;
    void Clear() { text_.clear(); }

    // Returns true if nothing is there afterwards. Refuses "..", and removes a link rather than its target.
    virtual bool Remove() const = 0;
    virtual bool Exists() const = 0;

protected:
    explicit CPath(QString text) : text_(std::move(text)) {}
    CPath(const CPath&) = default;
    CPath& operator=(const CPath&) = default;

private:
    QString text_;
};

} // namespace zephora
