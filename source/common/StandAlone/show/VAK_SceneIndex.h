#pragma once

#include "runtime/VAK_WString.h"

// Hands out the numbers under which a model stores its scenes, one after the other, and names them for the user.
class VAK_SceneIndex : public VAK_Object
{
public:
    static constexpr int NoScene = -1;

    void reset() { position = 0; }
    bool hasNext() const { return position < count(); }
    int current() const { return sceneNumberAt(position); }
    // Returns the current number and advances.
    int next() { return sceneNumberAt(position++); }
    void advance() { ++position; }
    // Advances to the first scene of the next page; false when there is none.
    bool nextPage();
    int last() const { return sceneNumberAt(count() - 1); }
    VAK_WString currentName() const { return sceneName(current()); }
    unsigned currentPage() const { return pageOf(current()); }

    unsigned count() const { return sceneCount; }
    virtual VAK_WString sceneName(int sceneNumber) const = 0;
    // Pages, positions and slots count from 0.
    virtual unsigned pageOf(int sceneNumber) const = 0;
    virtual int sceneNumberAt(unsigned position) const = 0;
    virtual int sceneNumberIn(unsigned page, unsigned slot) const = 0;

protected:
    VAK_SceneIndex(std::string className, unsigned count) : VAK_Object(std::move(className)), sceneCount(count) {}

private:
    unsigned sceneCount;
    unsigned position = 0;
};

// 1, 2, 3 and so on, all on one page.
class VAK_SimpleSceneIndex : public VAK_SceneIndex
{
public:
    explicit VAK_SimpleSceneIndex(unsigned count) : VAK_SceneIndex("VAK_SimpleSceneIndex", count) {}

    VAK_WString sceneName(int sceneNumber) const override;
    unsigned pageOf(int) const override { return 0; }
    int sceneNumberAt(unsigned position) const override;
    int sceneNumberIn(unsigned page, unsigned slot) const override;
};

// Pages of `scenesPerPage` numbers that begin `stride` apart: 1 to 8, 100 to 107. Both are at least 1.
class VAK_PageSceneIndex : public VAK_SceneIndex
{
public:
    VAK_PageSceneIndex(unsigned count, unsigned scenesPerPage, unsigned stride);

    // The pages are A1 to E1, then A2.
    VAK_WString sceneName(int sceneNumber) const override;
    unsigned pageOf(int sceneNumber) const override;
    int sceneNumberAt(unsigned position) const override;
    int sceneNumberIn(unsigned page, unsigned slot) const override;

private:
    unsigned scenesPerPage;
    unsigned stride;
};
