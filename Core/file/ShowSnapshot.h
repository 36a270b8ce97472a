// What a show file holds of a show, as it was at one moment. Taking it (CORVShow::TakeSnapshot) needs the playback
// mutex, for a few milliseconds with the largest shows. Building the text takes longer, but needs no mutex and may run
// in any thread, while the lights go on and the show changes.
#pragma once

#include "Core/file/StepWriter.h"
#include "Core/show/CORVStep.h"

#include <QByteArray>
#include <QString>

#include <vector>

class ShowSnapshot
{
public:
    explicit ShowSnapshot(StepWriter stepWriter) : stepWriter_(std::move(stepWriter)) {}
    // A piece of the text, and the steps that follow it.
    void Append(const QString& text, std::vector<CORVStep> steps = {}) { parts_.push_back({text, std::move(steps)}); }

    // The whole text in UTF-8. False when there is not enough memory.
    bool Write(QByteArray& text) const;

private:
    struct Part
    {
        QString text;
        std::vector<CORVStep> steps;
    };

    QByteArray write(const Part& part) const;

    std::vector<Part> parts_;
    StepWriter stepWriter_;
};
