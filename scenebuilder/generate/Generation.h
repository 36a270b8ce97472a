// One run of Generate, from the question to the undo command. GUI thread; the lights go on throughout, so none of these
// functions may be called with effectMutex held.
#pragma once

#include "Core/show/CORVScene.h"

class EffectStack;
class QWidget;

class Generation
{
public:
    // Similar steps are merged up to the tolerance; 0 keeps every one.
    explicit Generation(int tolerance) : tolerance_(tolerance) {}

    // Asks whether the steps go into a new scene. False when the user doesn't answer: nothing is to change then.
    bool askForScene(QWidget* parent);
    // Generates them behind a progress dialog. Returns false if the user aborts, or if the effects are taken away
    // meanwhile.
    bool run(QWidget* parent, EffectStack& effects, int ticks);
    // Puts the steps into the show with one undo command.
    void commit();

private:
    void append(std::shared_ptr<CORVStep> step);

    int tolerance_;
    std::unique_ptr<CORVScene> newScene_;
    CORVScene* scene_ = nullptr;
    CORVStepList steps_;
};
