#include "scenebuilder/generate/Generation.h"

#include "Core/commands/scenes/AddSceneCommand.h"
#include "Core/commands/steps/GenerateEffectCommand.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/generate/EffectStack.h"
#include "scenebuilder/generate/StepGenerator.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QProgressDialog>
#include <QScopeGuard>
#include <QUndoStack>

#include <optional>

bool Generation::run(QWidget* parent, EffectStack& effects, int ticks)
{
    const QList<EffectLayer*> layers = effects.layers();
    if (Dialogs::question(parent, QtTralex::tr("Generating effect"),
                          QtTralex::tr("Would you like to create a new scene ?"),
                          QMessageBox::Yes | QMessageBox::No) == QMessageBox::Yes)
        newScene_ = std::make_unique<CORVScene>();

    std::optional<StepGenerator> generator;
    {
        const EffectLocker locker("Generation::run ");
        const CORVShow& show = *theApp()->currentShow();
        if (effects.layers() != layers || !StepGenerator::canGenerate(show)) return false;
        scene_ = newScene_ ? newScene_.get() : show.GetCurrentScene();
        generator.emplace(show, layers);
    }
    // Generators that simulate need their ticks in order.
    effects.setPaused(EffectStack::Generating, true);
    const auto resume = qScopeGuard([&effects] { effects.setPaused(EffectStack::Generating, false); });

    const QORVTimerUnlocker unlocker;
    QProgressDialog progress(QtTralex::tr("Generating effect..."), QtTralex::tr("Abort"), 0, ticks, parent,
                             Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowTitleHint | Qt::WindowStaysOnTopHint |
                                 Qt::CustomizeWindowHint);
    progress.setWindowTitle(QCoreApplication::applicationName());
    progress.setWindowModality(Qt::WindowModal);
    progress.setMinimumDuration(0);
    progress.show();
    for (int tick = 0; tick < ticks; ++tick) {
        progress.setValue(tick);
        if (progress.wasCanceled() || effects.layers() != layers) return false;
        const EffectLocker locker("Generation::run ");
        steps_.push_back(generator->generate(tick, scene_));
    }
    return true;
}

void Generation::commit(int tolerance)
{
    if (tolerance > 0) {
        // Nobody else sees these steps.
        const QORVTimerUnlocker unlocker;
        steps_ = mergeSimilarSteps(std::move(steps_), static_cast<uchar>(tolerance));
    }
    const QORVTimerLocker locker("Generation::commit ");
    QUndoStack& undoStack = *theApp()->undoStack();
    if (newScene_) {
        newScene_->AppendSteps(std::move(steps_));
        undoStack.push(new AddSceneCommand(std::move(newScene_), theApp()->currentShow()->GetNumberofScene()));
    } else {
        const int position = scene_->GetStepIndex(scene_->GetCurrentStep());
        undoStack.push(new GenerateEffectCommand(scene_, std::move(steps_), position));
    }
}
