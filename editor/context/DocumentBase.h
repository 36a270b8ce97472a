// An open library as the controls see it: its fixture type, its name and whether it has unsaved changes. Reading and
// saving are added by CZephoraDoc.
#pragma once

#include "editor/model/CLibZFL.h"

#include <QDateTime>
#include <QObject>

namespace zephora {

// "2014-11-27 09:30:00" in local time, or kNoDate for an invalid time.
QString formatTimestamp(const QDateTime& time);
constexpr char kNoDate[] = "NULL";

class DocumentBase : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // Empty until the document is first saved.
    QString pathName() const { return pathName_; }
    void setPathName(const QString& path);
    // The file's name, or "Untitled".
    QString title() const;

    bool IsModified() const { return modified_; }
    void SetModifiedFlag(bool modified = true);

    // Brings the files that the library server gets up to date. Returns false if one couldn't be written; the user has
    // been told.
    virtual bool saveForUpload() { return true; }

    // The properties are edited in place. The modes are edited in the channel strip of the view; these here are the
    // ones last read or exported from it.
    CLibZFL library;

    // When the library's two files were last written, here and on the library server, as formatTimestamp gives it.
    QString zflStamp = kNoDate;
    QString zfl2Stamp = kNoDate;
    QString serverDateZfl = kNoDate;
    QString serverDateZfl2 = kNoDate;
    // Where the server's copies can be downloaded; empty if it has none.
    QString serverPathZfl;
    QString serverPathZfl2;

signals:
    // The path or the modified flag has changed.
    void stateChanged();

private:
    QString pathName_;
    bool modified_ = false;
};

} // namespace zephora
