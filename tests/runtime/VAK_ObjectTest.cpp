/*
 * Covers what an object does besides its own work: owning children, telling static listeners of
 * its destruction, and writing log lines to a stream shared by all objects. The listener list and
 * the stream outlive a test, so each test takes out the local it has put in.
 */
#include "runtime/VAK_Object.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

struct Child : VAK_Object
{
    Child(VAK_Object& parent, std::string& log, char letter)
        : VAK_Object("Child"), parent(parent), log(log), letter(letter)
    {
        parent.addChild(this);
    }
    ~Child() override
    {
        log += letter;
        // This also runs while the parent is deleting its children, so the parent has to bear a
        // removal in the middle of that.
        parent.removeChild(this);
    }
    VAK_Object& parent;
    std::string& log;
    char letter;
};

struct Watcher : VAK_Object::DetoyedObjectListener
{
    void onObjectDestroyed(VAK_Object* object) override { last = object; }
    VAK_Object* last = nullptr;
};

} // namespace

TEST(VAK_Object, OwnsItsChildren)
{
    std::string log;
    {
        VAK_Object parent("Parent");
        new Child(parent, log, 'a');
        auto* b = new Child(parent, log, 'b');
        new Child(parent, log, 'c');
        VAK_Object stranger("Stranger");
        // An object that is no child must be left alone; this one lives on the stack and may not
        // be deleted.
        parent.deleteChild(&stranger);
        parent.deleteChild(b);
        EXPECT_EQ(log, "b");

        const VAK_Object copy(parent); // without children: nobody deletes them twice
        EXPECT_EQ(copy.getClassName(), "Parent");
    }
    // The parent deletes the remaining children in the order they were added, so "ac" follows the
    // "b" from before.
    EXPECT_EQ(log, "bac");
}

TEST(VAK_Object, AnnouncesItsEnd)
{
    Watcher watcher;
    VAK_Object::addDestroyedObjectListener(&watcher);
    auto* object = new VAK_Object("Object");
    delete object;
    // The object is gone by now; its address is compared but not followed.
    EXPECT_EQ(watcher.last, object);
    VAK_Object::removeDestroyedObjectListener(&watcher);
    {
        VAK_Object unseen("Object");
    }
    EXPECT_EQ(watcher.last, object);
}

TEST(VAK_Object, WritesLogLines)
{
    std::ostringstream log;
    VAK_Object object("Object");
    object.errorStream() << "nowhere";
    VAK_Object::setErrorStream(&log);
    object.logError("[Object::test]message");
    object.setLogSwitches(false, true, true);
    object.logError("unwanted");
    VAK_Object::setErrorStream(nullptr);

    ASSERT_GT(log.str().size(), 14u);
    // The first 14 characters are a time stamp such as "[00:01:05:042]", which differs from run to
    // run.
    EXPECT_EQ(log.str().substr(14), "[Erro][Object::test]message\n");
    EXPECT_EQ(VAK_Object::getTimeStamp(65042), "[00:01:05:042]");
    EXPECT_EQ(VAK_Object::getTimeStamp(3723004), "[01:02:03:004]");
    // Hours do not wrap at 24 and may take more than two digits.
    EXPECT_EQ(VAK_Object::getTimeStamp(123ull * 3600000), "[123:00:00:000]");
}
