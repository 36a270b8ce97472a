/*
 * Translates between a running position, the stored scene number and the name shown to the user.
 * The base class walks the positions; its subclasses do the arithmetic, and answer NoScene past
 * the last position.
 */
#include "StandAlone/show/VAK_SceneIndex.h"

#include "runtime/VAK_Text.h"

bool VAK_SceneIndex::nextPage()
{
    const unsigned page = currentPage();
    // hasNext comes first because past the end current() is NoScene, which belongs to no page.
    while (hasNext() && currentPage() == page)
        advance();
    return hasNext();
}

VAK_WString VAK_SimpleSceneIndex::sceneName(int sceneNumber) const
{
    return " Scene " + std::to_string(sceneNumber);
}

int VAK_SimpleSceneIndex::sceneNumberAt(unsigned position) const
{
    return position < count() ? int(position + 1) : NoScene;
}

int VAK_SimpleSceneIndex::sceneNumberIn(unsigned page, unsigned slot) const
{
    return page == 0 ? sceneNumberAt(slot) : NoScene;
}

VAK_PageSceneIndex::VAK_PageSceneIndex(unsigned count, unsigned scenesPerPage, unsigned stride)
    : VAK_SceneIndex("VAK_Bront1Net::SceneIndex", count), scenesPerPage(scenesPerPage), stride(stride)
{
}

VAK_WString VAK_PageSceneIndex::sceneName(int sceneNumber) const
{
    constexpr unsigned kLetters = 5;
    const unsigned page = pageOf(sceneNumber);
    const unsigned slot = (unsigned(sceneNumber) - 1) % stride;
    // With a stride of 99, scene 101 is on page 1, slot 1: "Page B1 Scene 2". Page 5 starts the
    // next row, A2.
    return formatString("Page %c%c Scene %u", 'A' + page % kLetters, '1' + page / kLetters, slot + 1);
}

unsigned VAK_PageSceneIndex::pageOf(int sceneNumber) const
{
    return (unsigned(sceneNumber) - 1) / stride;
}

int VAK_PageSceneIndex::sceneNumberAt(unsigned position) const
{
    // With 8 scenes per page and a stride of 99, position 9 gives 1 * 99 + 1 + 1 = 101.
    return position < count() ? int(position / scenesPerPage * stride + position % scenesPerPage + 1) : NoScene;
}

int VAK_PageSceneIndex::sceneNumberIn(unsigned page, unsigned slot) const
{
    return slot < stride ? int(page * stride + slot + 1) : NoScene;
}
