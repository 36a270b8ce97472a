/*
 * Plays the pictures of a file, which are all decoded when the object is created. askForFile()
 * gets the file name and rejects a file without readable pictures; renderFrame() spreads the
 * pictures evenly over the period.
 */
#include "scenebuilder/effects/matrix/QEffectMovie.h"

#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QCursor>
#include <QDir>
#include <QGuiApplication>
#include <QImageReader>
#include <QMovie>

// Opens dialogs, so it must not be called while an EffectLocker lives. Cancelling returns null
// silently, a failed load after a warning.
std::unique_ptr<QEffect> QEffectMovie::askForFile()
{
    QString filter = "Multimedia (";
    for (const QByteArray& format : QMovie::supportedFormats() + QImageReader::supportedImageFormats())
        filter += QString("*.%1 ").arg(QString(format));
    const QString fileName =
        Dialogs::openFileName(nullptr, QtTralex::tr("Open multimedia file"), QDir::homePath(), filter + ")");
    if (fileName.isEmpty()) return nullptr;

    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    auto movie = std::make_unique<QEffectMovie>(fileName);
    QGuiApplication::restoreOverrideCursor();
    if (!movie->pictures_.empty()) return movie;
    Dialogs::warning(nullptr, QtTralex::tr("Error"), QtTralex::tr("Unable to load the multimedia file !"));
    return nullptr;
}

QEffectMovie::QEffectMovie(const QString& fileName) : QEffectMatrixColor({}, {}), fileName_(fileName)
{
    if (fileName.isEmpty()) return;
    QImageReader reader(fileName);
    // A reader may report 0 for an animation that it can't count; one picture is tried then.
    const int count = reader.supportsAnimation() ? std::max(reader.imageCount(), 1) : 1;
    for (QImage picture; int(pictures_.size()) < count && reader.read(&picture);)
        pictures_.push_back(picture.convertToFormat(QImage::Format_ARGB32_Premultiplied));
}

QString QEffectMovie::name() const
{
    return kName + QString(": %1").arg(fileName_.section('/', -1));
}

QImage QEffectMovie::renderFrame(int index)
{
    // With 10 pictures and 50 ticks each stays for 5, so index 12 shows picture 2.
    return pictures_.empty() ? QImage() : pictures_[index * pictures_.size() / periodTicks()];
}
