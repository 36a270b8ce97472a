/*
 * Collects the generated steps in a list of its own and hands them to the show only at the end.
 * The order is askForScene, run and then commit, the last only if run returned true. The generator
 * is built and used under the effect lock, which is released between steps so that playback and
 * the GUI can go on. A Generation is good for one run, since commit moves its contents away.
 */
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

bool Generation::askForScene(QWidget* parent)
{
    // No overwrites the current step.
    QMessageBox question(QMessageBox::Question, QtTralex::tr("Generating effect"),
                         QtTralex::tr("Would you like to create a new scene ?"),
                         QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, parent);
    question.setDefaultButton(QMessageBox::Yes);
    const int answer = Dialogs::exec(question);
    // Without a new scene, run takes the show's current one.
    if (answer == QMessageBox::Yes) newScene_ = std::make_unique<CORVScene>();
    return answer != QMessageBox::Cancel;
}

bool Generation::run(QWidget* parent, EffectStack& effects, int ticks)
{
    const QList<EffectLayer*> layers = effects.layers();
    // Optional because it can be built only under the lock, after the checks, but has to outlive
    // that block.
    std::optional<StepGenerator> generator;
    {
        const EffectLocker locker("Generation::run ");
        const CORVShow& show = *theApp()->currentShow();
        if (layers.isEmpty() || !StepGenerator::canGenerate(show)) return false;
        // Not owned: the scene belongs to newScene_ or to the show.
        scene_ = newScene_ ? newScene_.get() : show.GetCurrentScene();
        generator.emplace(show, layers);
    }
    // Generators that simulate need their ticks in order.
    effects.setPaused(EffectStack::Generating, true);
    // Ends the pause on each way out, whether finished, aborted or by exception.
    const auto resume = qScopeGuard([&effects] { effects.setPaused(EffectStack::Generating, false); });

    const QORVTimerUnlocker unlocker;
    QProgressDialog progress(QtTralex::tr("Generating effect..."), QtTralex::tr("Abort"), 0, ticks, parent,
                             Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowTitleHint | Qt::WindowStaysOnTopHint |
                                 Qt::CustomizeWindowHint);
    progress.setWindowTitle(QCoreApplication::applicationName());
    // For a modal dialog setValue processes events, which is how a click on Abort gets through
    // during the loop.
    progress.setWindowModality(Qt::WindowModal);
    progress.setMinimumDuration(0);
    progress.show();
    for (int tick = 0; tick < ticks; ++tick) {
        progress.setValue(tick);
        // Those events can also change the effects. A removed layer may already be deleted, so
        // this has to be checked before the generator touches its pointers again.
        if (progress.wasCanceled() || effects.layers() != layers) return false;
        const EffectLocker locker("Generation::run ");
        append(generator->generate(tick, scene_));
    }
    return true;
}

// Merges as it goes: holding all steps first would take more time and memory than generating them.
void Generation::append(std::shared_ptr<CORVStep> step)
{
    // There is nothing to compare the first step with.
    if (tolerance_ == 0 || steps_.empty()) return steps_.push_back(std::move(step));
    CORVStepList lastTwo;
    // Takes the last kept step out, merges it with the new one and puts back whatever remains, so
    // earlier steps are not looked at again. The tolerance must fit into a byte: 256 would become
    // 0.
    lastTwo.push_back(std::move(steps_.back()));
    lastTwo.push_back(std::move(step));
    steps_.pop_back();
    for (std::shared_ptr<CORVStep>& kept : mergeSimilarSteps(std::move(lastTwo), static_cast<uchar>(tolerance_)))
        steps_.push_back(std::move(kept));
}

void Generation::commit()
{
    const QORVTimerLocker locker("Generation::commit ");
    QUndoStack& undoStack = *theApp()->undoStack();
    // The steps go in before the scene is moved into its command. Pushing a command also executes
    // it, and the undo stack owns it from then on.
    if (newScene_) {
        newScene_->AppendSteps(std::move(steps_));
        undoStack.push(new AddSceneCommand(std::move(newScene_), theApp()->currentShow()->GetNumberofScene()));
    } else {
        // scene_ is null until run has set it. The position is that of the step current now, which
        // need not be the one at the start of the run.
        const int position = scene_->GetStepIndex(scene_->GetCurrentStep());
        undoStack.push(new GenerateEffectCommand(scene_, std::move(steps_), position));
    }
}
