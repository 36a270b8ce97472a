// Plays an animated picture file, stretched over the period, or shows a still one. Made in the GUI thread, where the
// file is read once; the tick only picks a picture.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectMovie : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Movie";

    // Lets the user choose the file. Null if none is chosen or, after a warning, if it can't be read.
    // Call it without holding effectMutex.
    static std::unique_ptr<QEffect> askForFile();
    // Without a readable file the frames are empty.
    explicit QEffectMovie(const QString& fileName);

    QString name() const override;

private:
    QImage renderFrame(int index) override;

    QString fileName_;
    std::vector<QImage> pictures_;
};
