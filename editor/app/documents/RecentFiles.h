// The libraries that were opened or saved last, the newest first. The list is kept in the user's profile and written
// at every change.
#pragma once

#include <QStringList>

namespace zephora {

struct Settings;

class RecentFiles
{
public:
    static constexpr int kCapacity = 4;

    RecentFiles();

    const QStringList& paths() const { return paths_; }
    void add(const QString& path);
    void remove(const QString& path);
    // Removes the files of a format that the settings don't offer.
    void keepOffered(const Settings& settings);

    // The path as a menu shows it: folders are left out from the front until it is short enough.
    static QString displayName(const QString& path);

private:
    void write() const;

    QStringList paths_;
};

} // namespace zephora
