/*
 * Builds a fixed-size dialog with two time editors, filled from one step when it opens. OK and
 * Cancel only end the run; takeEntries then writes into the caller's parameters just those times
 * whose editor reports an edit, so one dialog can serve several steps with different times.
 */
#include "views/editor/QDialogStepSettings.h"

#include "Core/show/CORVStep.h"
#include "support/QtTralex.h"
#include "widgets/basic/QControlTimeEditor.h"

#include <QDialogButtonBox>
#include <QGroupBox>
#include <QHBoxLayout>

QDialogStepSettings::QDialogStepSettings(const CORVStep& step, QWidget* parent) : QDialog(parent, Qt::Tool)
{
    setWindowTitle(QtTralex::tr(QStringLiteral("Step settings")));

    auto* layout = new QVBoxLayout(this);
    auto* times = new QHBoxLayout;
    layout->addLayout(times);
    const auto addEditor = [&](const char* title, const ORVTime& time) {
        auto* box = new QGroupBox(QtTralex::tr(QLatin1String(title)), this);
        auto* editor = new QControlTimeEditor(box, ORVTime(0), ORVTime(ORVTime::kMaxTicks));
        editor->setTime(time);
        (new QVBoxLayout(box))->addWidget(editor);
        times->addWidget(box);
        return editor;
    };
    fadeEditor_ = addEditor("Fade time", step.GetFadeTime());
    times->addStretch();
    waitEditor_ = addEditor("Wait time", step.GetWaitTime());

    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
    layout->addWidget(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    // The fade time can be typed over as soon as the dialog opens.
    fadeEditor_->setFocusAndSelectAll();
    setFixedSize(320, 130);
}

void QDialogStepSettings::takeEntries(CORVStepParam& parameters) const
{
    // The two times are tested separately: with only the fade edited, waitTime keeps the value
    // that the caller put into parameters.
    if (fadeEditor_->wasEdited()) parameters.fadeTime = ORVTime(fadeEditor_->time()).wholeTicks();
    if (waitEditor_->wasEdited()) parameters.waitTime = ORVTime(waitEditor_->time()).wholeTicks();
}
