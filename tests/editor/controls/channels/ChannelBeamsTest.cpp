// Lamps with several beams, described with a careless hand: whatever was deleted, moved, pasted or inserted by mistake,
// once the channels are right again, each acts on its own beam.
#include "editor/model/ChannelBeams.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/ModeList.h"
#include "editor/formats/LibraryFile.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/CopiedObjects.h"
#include "editor/support/ApplicationFolder.h"
#include "tests/editor/ChannelTexts.h"

#include <QDirIterator>
#include <QMap>
#include <QRandomGenerator>

#include <gtest/gtest.h>

#include <functional>

namespace zephora {
namespace {

using T = ChannelType;

// One mode of a library, edited as the channel strip does it.
class Lamp
{
public:
    // One letter for each channel: "DRGBW" is a dimmer, red, green, blue and white.
    explicit Lamp(const QString& types)
    {
        for (const QChar type : types)
            insert(mode().channelCount(), typeOf(type));
    }
    // One mode of a library file, without fine channels.
    Lamp(const QString& path, int mode)
    {
        EXPECT_TRUE(loadZfl2File(fixture_, path));
        modes_.loadFixture(fixture_);
        modes_.selectMode(mode);
        // Goes backwards, so that a removal does not shift the channels still to be looked at. The
        // fine channels have to go because the tests below compare types only, and there a fine
        // channel looks like its coarse one.
        for (int i = count() - 1; i >= 0; --i)
            if (this->mode().channel(i).lsb) remove(i);
    }

    // Asked anew on each call and not kept, because reopen loads the modes again.
    CMode& mode() const { return modes_.currentMode(); }
    int count() const { return mode().channelCount(); }
    T typeAt(int index) const { return mode().channel(index).type; }
    QVector<T> types() const
    {
        QVector<T> types;
        for (int i = 0; i < count(); ++i)
            types += typeAt(i);
        return types;
    }
    int beamCount() const { return fixture_.beamCount(); }
    std::string beams() const { return zephora::beams(mode()); }

    void insert(int position, T type) { insertChannel(mode(), position, type, channelTypeName(type), fixture_); }
    void insertRgb(int position)
    {
        // The position moves on with each colour, so they stand in the order red, green, blue.
        for (const T type : {T::Red, T::Green, T::Blue})
            insert(position++, type);
    }
    void remove(int index)
    {
        // The removal runs inside deleteFromMode, and a channel copied before can still be pasted
        // afterwards. The beams are withdrawn from the fixture last, when the channel is gone, so
        // beamCount may fall here.
        deleteFromMode(mode(), [&] { removeChannel(mode(), index); });
        modes_.withdrawBeams(fixture_);
    }
    void move(int from, int to) { moveChannel(mode(), from, to); }
    void retype(int index, T type)
    {
        retypeChannel(mode(), mode().channel(index), type, channelTypeName(type), fixture_);
        modes_.withdrawBeams(fixture_);
    }
    // The copied channel is held in one place for all lamps, so it can be pasted into another lamp
    // too.
    void copy(int index) { copiedObjects().copiedChannel = &mode().channel(index); }
    void paste(int position) { insertChannelCopy(mode(), position, *copiedObjects().copiedChannel, fixture_); }
    // An empty list means all beams, which is not the same as a list that names every beam.
    void choose(int index, const QVector<quint8>& beams)
    {
        assignBeams(mode(), mode().channel(index), beams, fixture_);
    }
    void copyMode() { modes_.duplicateMode(mode()); }
    void reopen()
    {
        // The index is kept because the modes are loaded again below. The modes have to be
        // exported before the fixture is written, or the edits made in the list would be missing
        // from the file.
        const int shown = modes_.currentModeIndex();
        modes_.exportModes(fixture_);
        EXPECT_TRUE(readZfl2(fixture_, writeZfl2(fixture_)));
        modes_.loadFixture(fixture_);
        modes_.selectMode(shown);
    }

private:
    static T typeOf(QChar letter)
    {
        static const QMap<QChar, T> types{{'D', T::Dimmer}, {'S', T::Shutter}, {'O', T::Gobo},      {'R', T::Red},
                                          {'G', T::Green},  {'B', T::Blue},    {'W', T::WhiteAmber}};
        return types.value(letter);
    }

    CLibZFL fixture_;
    ModeList modes_;
};

// Each case builds a lamp, makes some edits and compares the beams of its channels, written from
// the first channel to the last. "all" stands for a channel that acts on all beams, and "0,1" for
// one that names its beams. A case without an edit checks the beams that follow from the order
// alone.
TEST(ChannelBeams, FollowTheOrderOfTheChannelsUnlessTheAuthorHasSetThem)
{
    struct Case
    {
        const char* title;
        const char* channels;
        std::function<void(Lamp&)> edit;
        const char* beams;
    };
    const Case cases[] = {
        {"Red is deleted, and Red2 copied to its place", "RGBRGB",
         [](Lamp& lamp) {
             // GBRGB is left, so the red copied from index 2 is the one of the second beam. At the
             // front it must take the first beam and not keep its old one.
             lamp.remove(0);
             lamp.copy(2);
             lamp.paste(0);
         },
         "0 0 0 1 1 1"},
        {"Red is deleted, RGB dropped there, and the surplus deleted", "RGBRGB",
         [](Lamp& lamp) {
             // GBRGB becomes RGBGBRGB, and the two removals at 3 take out the old green and blue.
             lamp.remove(0);
             lamp.insertRgb(0);
             lamp.remove(3);
             lamp.remove(3);
         },
         "0 0 0 1 1 1"},
        {"Red is deleted, appended and dragged to its place", "RGBRGB",
         [](Lamp& lamp) {
             lamp.remove(0);
             lamp.insert(5, T::Red);
             lamp.move(5, 0);
         },
         "0 0 0 1 1 1"},
        {"a channel is moved by Copy, Paste and Delete", "DDRGB",
         [](Lamp& lamp) {
             // The lamp becomes DDRGBD and then DRGBD. The copied dimmer is still the second one
             // and keeps beam 1.
             lamp.copy(1);
             lamp.paste(5);
             lamp.remove(1);
         },
         "0 all all all 1"},
        {"a bar is saved, and its mode copied for a common dimmer", "DD",
         [](Lamp& lamp) {
             lamp.reopen();
             // One dimmer alone acts on all beams, even in a copy of a mode in which it had a beam
             // of its own.
             lamp.copyMode();
             lamp.remove(1);
         },
         "all"},
        {"what the author has set is moved by Copy, Paste and Delete", "DD",
         [](Lamp& lamp) {
             // The beams are set against the order of the channels. They must move with their
             // channel, so the copy of the first keeps beam 1, and the result is 0 1.
             lamp.choose(0, {1});
             lamp.choose(1, {0});
             lamp.reopen();
             lamp.copy(0);
             lamp.paste(2);
             lamp.remove(0);
         },
         "0 1"},
        {"the same with the deletion first", "DD",
         [](Lamp& lamp) {
             lamp.choose(0, {1});
             lamp.choose(1, {0});
             lamp.reopen();
             lamp.copy(0);
             // The channel is already gone when its copy is pasted, so its beam has to be known
             // from the copy.
             lamp.remove(0);
             lamp.paste(1);
         },
         "0 1"},
        {"a dimmer for all beams beside one for each", "DDD",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             lamp.choose(1, {0});
             lamp.choose(2, {1});
             lamp.reopen();
             lamp.remove(1);
             // The one for beam 1 is left and is copied in front of itself. The copy then fills
             // the gap at beam 0.
             lamp.copy(1);
             lamp.paste(1);
         },
         "all 0 1"},
        {"a master dimmer comes before one for each beam", "DDRGBRGB",
         [](Lamp& lamp) {
             lamp.insert(0, T::Dimmer);
             lamp.choose(0, {});
             lamp.reopen();
             // There are three dimmers now, but the first is for all beams, so two beams are
             // enough.
             EXPECT_EQ(lamp.beamCount(), 2);
         },
         "all 0 1 0 0 0 1 1 1"},
        {"the same, with every beam ticked", "DDRGBRGB",
         [](Lamp& lamp) {
             lamp.insert(0, T::Dimmer);
             // Naming both beams is kept as "0,1" and not turned into "all".
             lamp.choose(0, {0, 1});
         },
         "0,1 0 1 0 0 0 1 1 1"},
        {"a master dimmer is for all beams before the last dimmer comes", "DSD",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             // The first shutter stays at all because it is the only one. Among the dimmers the
             // master is passed over, so the other two get 0 and 1.
             lamp.insert(3, T::Dimmer);
         },
         "all all 0 1"},
        {"a master dimmer comes last and is dragged to the front", "DD",
         [](Lamp& lamp) {
             lamp.choose(1, {});
             lamp.move(1, 0);
         },
         "all 0"},
        {"a master dimmer is dragged behind the one for the ring", "DRGBWDRGB",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             // The ring's dimmer moves up to index 4 and keeps beam 1, while the master stands
             // behind it at index 5.
             lamp.move(0, 5);
         },
         "0 0 0 0 1 all 1 1 1"},
        {"master colours come before those for each beam", "RGBWRGBW",
         [](Lamp& lamp) {
             lamp.insertRgb(0);
             for (int i = 0; i < 3; ++i)
                 lamp.choose(i, {});
         },
         "all all all 0 0 0 0 1 1 1 1"},
        {"a master of every kind comes before those for each beam, and the last is changed first", "DRGBWDRGBW",
         [](Lamp& lamp) {
             // Inserted from the last to the first, so the masters stand in the order DRGBW. Their
             // beams are then chosen backwards, because the result must not depend on which master
             // is changed first.
             lamp.insert(0, T::WhiteAmber);
             lamp.insertRgb(0);
             lamp.insert(0, T::Dimmer);
             for (int i = 4; i >= 0; --i)
                 lamp.choose(i, {});
         },
         "all all all all all 0 0 0 0 0 1 1 1 1 1"},
        {"one of the dimmers is for all beams by mistake, also in the file", "DDDD",
         [](Lamp& lamp) {
             lamp.choose(1, {});
             lamp.reopen();
             // The wrong choice has been through the file, and taking it back must still bring up
             // all four beams.
             lamp.choose(1, {1});
             EXPECT_EQ(lamp.beamCount(), 4);
         },
         "0 1 2 3"},
        {"a second dimmer is there by mistake, and its beam is changed before it is deleted", "DRGBDRGB",
         [](Lamp& lamp) {
             lamp.choose(4, {0});
             // The first dimmer is now the only one and acts on all beams. The colours keep
             // theirs.
             lamp.remove(4);
         },
         "all 0 0 0 1 1 1"},
        {"one dimmer is for two beams", "DDD",
         [](Lamp& lamp) {
             // What is chosen for one dimmer leaves the others alone: the third stays at beam 2,
             // although the second acts on it too.
             lamp.choose(1, {1, 2});
         },
         "0 1,2 2"},
        {"one dimmer is for two beams, another for all", "DDD",
         [](Lamp& lamp) {
             lamp.choose(0, {0, 2});
             lamp.choose(2, {});
         },
         "0,2 1 all"},
        {"one dimmer is for all beams, another for one that the author has set", "DDD",
         [](Lamp& lamp) {
             lamp.choose(1, {2});
             lamp.choose(2, {});
         },
         "0 2 all"},
        {"the first dimmer is for all beams, the other for the ring", "DRGBWDRGB",
         [](Lamp& lamp) { lamp.choose(0, {}); }, "all 0 0 0 0 1 1 1 1"},
        {"a library from before there were beams gets two dimmers more", "DD",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             lamp.choose(1, {});
             lamp.reopen();
             // With both dimmers for all beams the lamp has one beam after it is reopened. Further
             // dimmers must not raise that number, so they are for all beams as well.
             lamp.insert(2, T::Dimmer);
             lamp.insert(3, T::Dimmer);
             EXPECT_EQ(lamp.beamCount(), 1);
         },
         "all all all all"},
        {"the same with one that was a shutter and one from another lamp", "DDS",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             lamp.choose(1, {});
             lamp.retype(2, T::Dimmer);
             // The copy comes from a lamp that is destroyed before the end of the test, so it is
             // pasted while that lamp still exists.
             Lamp other("D");
             other.copy(0);
             lamp.paste(3);
         },
         "all all all all"},
        {"one of two master dimmers becomes a shutter, in a lamp with one beam", "DDD",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             lamp.choose(1, {});
             lamp.reopen();
             lamp.retype(0, T::Shutter);
             EXPECT_EQ(lamp.beamCount(), 1);
         },
         "all all 0"},
        {"white behind its colours", "RGBWRGBW", {}, "0 0 0 0 1 1 1 1"},
        {"white before its colours", "WRGBWRGB", {}, "0 0 0 0 1 1 1 1"},
        {"white and amber behind all colours", "RRGGBBWWWW", {}, "0 1 0 1 0 1 0 1 0 1"},
        {"white before all colours", "WWRGBRGB", {}, "0 1 0 0 0 1 1 1"},
        {"one white behind all colours", "RGBRGBW", {}, "0 0 0 1 1 1 1"},
        {"the channels of the first head are copied for the others", "DSWRGB",
         [](Lamp& lamp) {
             for (int i = 0; i < 6; ++i)
                 lamp.choose(i, {0});
             // Twice the six channels of the first head, each put at the end. The copies numbered
             // 0 to 5 get beam 1, and those from 6 to 11 get beam 2, although each was copied from
             // a channel set to beam 0.
             for (int i = 0; i < 12; ++i) {
                 lamp.copy(i % 6);
                 lamp.paste(lamp.count());
             }
         },
         "0 0 0 0 0 0 1 1 1 1 1 1 2 2 2 2 2 2"},
        {"the same for a dimmer beside its master", "DD",
         [](Lamp& lamp) {
             lamp.choose(0, {});
             lamp.choose(1, {0});
             lamp.copy(1);
             lamp.paste(2);
             lamp.paste(3);
         },
         "all 0 1 2"},
        {"the same in another mode, which has no dimmer yet", "D",
         [](Lamp& lamp) {
             lamp.choose(0, {0});
             lamp.copy(0);
             lamp.copyMode();
             // The new mode is empty after this. The first paste finds no dimmer there and takes
             // beam 0, and the next ones follow with 1 and 2.
             lamp.remove(0);
             for (int i = 0; i < 3; ++i)
                 lamp.paste(i);
         },
         "0 1 2"},
        {"the dimmer of the first head is dragged behind the next one", "D",
         [](Lamp& lamp) {
             lamp.choose(0, {0});
             lamp.insert(1, T::Dimmer);
             // With a second dimmer beside it, the beam follows the new order, although it was set
             // by hand for the first one.
             lamp.move(0, 1);
         },
         "0 1"},
        {"the next one is dragged before it", "D",
         [](Lamp& lamp) {
             lamp.choose(0, {0});
             lamp.insert(1, T::Dimmer);
             lamp.move(1, 0);
         },
         "0 1"},
        {"the only dimmer is for the first head, and dragged", "DS",
         [](Lamp& lamp) {
             lamp.choose(0, {0});
             // As the only dimmer it has no order to follow, so the chosen beam 0 stays and does
             // not become "all".
             lamp.move(0, 1);
         },
         "all 0"},
        {"a channel gets another type by mistake", "DDDSS",
         [](Lamp& lamp) {
             lamp.choose(2, {0, 1});
             // The choice of beams has to survive the time as a shutter, during which the two real
             // shutters keep 0 and 1.
             lamp.retype(2, T::Shutter);
             lamp.retype(2, T::Dimmer);
         },
         "0 1 0,1 0 1"},
    };
    for (const Case& test : cases) {
        Lamp lamp(test.channels);
        if (test.edit) test.edit(lamp);
        EXPECT_EQ(lamp.beams(), test.beams) << test.title;
    }
}

// Slips at random, and their repair by whatever a user may try: every channel that is wrong or missing is dropped anew,
// copied from its like or dragged to its place, and the surplus deleted.
class CarelessHand
{
public:
    // The types at this moment are what repair brings back, so the hand has to be made before the
    // first slip.
    explicit CarelessHand(Lamp& lamp) : lamp_(lamp), types_(lamp.types()) {}

    void slip()
    {
        // One to three slips, fewer if the lamp runs empty, since an empty lamp has no channel to
        // pick.
        for (int slips = 1 + below(3); slips > 0 && lamp_.count() > 0; --slips) {
            const int index = below(lamp_.count());
            switch (below(5)) {
            case 0:
                lamp_.remove(index);
                break;
            case 1:
                lamp_.move(index, below(lamp_.count()));
                break;
            case 2:
                lamp_.insertRgb(index);
                break;
            case 3:
                lamp_.retype(index, types_[below(types_.size())]);
                break;
            case 4:
                lamp_.copy(index);
                // One more than the count, so that the copy may also go to the end.
                lamp_.paste(below(lamp_.count() + 1));
                break;
            }
        }
    }

    void repair()
    {
        // Works from left to right. Everything before i is right already, and repairAt changes
        // nothing there, so one pass is enough. For the same reason the lamp never has fewer than
        // i channels here, and comparing with the count finds the missing ones at the end.
        for (int i = 0; i < types_.size(); ++i)
            if (i == lamp_.count() || lamp_.typeAt(i) != types_[i]) repairAt(i);
        // All wanted channels stand in front by now, so what is left behind them is surplus.
        while (lamp_.count() > types_.size())
            lamp_.remove(types_.size());
    }

    // Without a slip, by dragging or through the menu.
    void carry(int from, int to)
    {
        // Three ways with the same result: dragging, copying with the deletion first, and copying
        // with the deletion last.
        const int way = below(3);
        if (way == 0) return lamp_.move(from, to);
        lamp_.copy(from);
        if (way == 1) lamp_.remove(from);
        // With the deletion last, the original still counts. From 1 to 3 the copy goes to 4 and
        // moves to 3 when 1 is deleted. From 3 to 1 it goes to 1 and pushes the original to 4,
        // which is then deleted.
        lamp_.paste(way == 2 && to > from ? to + 1 : to);
        if (way == 2) lamp_.remove(from < to ? from : from + 1);
    }

    int below(int limit) { return random().bounded(limit); }

private:
    static QRandomGenerator& random()
    {
        // One generator with a fixed seed serves all hands, so a run can be repeated, and a new
        // hand goes on with the sequence instead of starting it again.
        static QRandomGenerator generator(1);
        return generator;
    }

    void repairAt(int place)
    {
        const QVector<T> present = lamp_.types();
        // Searched from the place on, not from the start, since dragging away an earlier channel
        // would spoil what is already repaired.
        const int like = present.indexOf(types_[place], place);
        // A way that is not possible here breaks out of the switch and ends at the insertion
        // below, as does the number 3. Whatever is drawn, the place gets its type.
        switch (below(4)) {
        case 0:
            if (place < lamp_.count()) return lamp_.retype(place, types_[place]);
            break;
        case 1:
            if (like >= 0) return carry(like, place);
            break;
        case 2:
            // Copying leaves the source where it is, so here a channel from the repaired part will
            // do as well.
            if (!present.contains(types_[place])) break;
            lamp_.copy(present.indexOf(types_[place]));
            return lamp_.paste(place);
        }
        lamp_.insert(place, types_[place]);
    }

    Lamp& lamp_;
    const QVector<T> types_;
};

void slipAndRepair(Lamp& lamp)
{
    const std::string before = lamp.beams();
    CarelessHand hand(lamp);
    hand.slip();
    // One time in twenty the damaged lamp goes through the file before it is repaired. An empty
    // one is not sent there.
    if (hand.below(20) == 0 && lamp.count() > 0) lamp.reopen();
    hand.repair();
    // The beams are the same as before, whatever way led back to the types. A failure leaves this
    // function only, which is why the callers check HasFailure in their loops.
    ASSERT_EQ(lamp.beams(), before);
}

TEST(ChannelBeams, AreRightAgainWhenTheChannelsAre)
{
    for (const char* channels : {"RGBRGB", "DSRGBWRGBW", "DDDD", "ORGBWWRGBWWRGBWW", "DRGBDRGB", "RRGGBBWW"}) {
        SCOPED_TRACE(channels);
        Lamp lamp(channels);
        // The lamp is not built anew between the rounds, so a small error would add up over 200 of
        // them.
        for (int slips = 0; slips < 200 && !HasFailure(); ++slips)
            slipAndRepair(lamp);
    }
}

TEST(ChannelBeams, OfTheShippedFixturesStayToo)
{
    for (QDirIterator files(applicationFolder() + "/Zephora/Generic", {"*.zfl2"}); files.hasNext();) {
        SCOPED_TRACE(files.next().toStdString());
        CLibZFL fixture;
        ASSERT_TRUE(loadZfl2File(fixture, files.filePath()));
        // Written before the mode list touches the fixture, to have something to compare with
        // after it is loaded and exported without an edit.
        const QByteArray content = writeZfl2(fixture);
        ModeList modes;
        modes.loadFixture(fixture);
        modes.exportModes(fixture);
        EXPECT_TRUE(writeZfl2(fixture) == content) << "merely by being opened";
        for (int mode = 0; mode < modes.modeCount(); ++mode) {
            // Loads the file again for each mode, so the slips in one mode do not reach the next.
            Lamp lamp(files.filePath(), mode);
            for (int slips = 0; slips < 5 && !HasFailure(); ++slips)
                slipAndRepair(lamp);
        }
    }
}

TEST(ChannelBeams, OfOtherChannelsStayWhenOneComesAndGoes)
{
    const QVector<QVector<quint8>> choices = {{}, {0}, {1}, {2}, {3}, {0, 1}, {2, 3}};
    Lamp lamp("DDDDRGBWRGBW");
    CarelessHand hand(lamp);
    for (int round = 0; round < 500 && !HasFailure(); ++round) {
        hand.slip();
        // Keeps the lamp between 1 and 20 channels. With none there would be no channel to choose
        // below, and without a limit the lamp could grow from round to round.
        if (lamp.count() == 0 || lamp.count() > 20) hand.repair();
        for (int i = hand.below(4); i > 0; --i) {
            const QVector<quint8>& chosen = choices[hand.below(choices.size())];
            // The lists are in rising order, so the last beam is the largest, and a choice that
            // names a beam the lamp does not have is skipped.
            if (chosen.isEmpty() || chosen.last() < lamp.beamCount()) lamp.choose(hand.below(lamp.count()), chosen);
        }
        // Reopened before the beams are noted, so that the comparison covers just one channel that
        // comes and goes.
        if (hand.below(20) == 0) lamp.reopen();

        const std::string before = lamp.beams();
        const int beamCount = lamp.beamCount();
        // The place may be the end, but the source must be an existing channel.
        const int place = hand.below(lamp.count() + 1);
        const int source = hand.below(lamp.count());
        const bool asCopy = hand.below(2);
        if (asCopy) {
            lamp.copy(source);
            lamp.paste(place);
        } else {
            lamp.insert(place, lamp.typeAt(source));
        }
        // The added channel stands at this place whether it was pasted or inserted, so this takes
        // out exactly that one.
        lamp.remove(place);
        ASSERT_EQ(lamp.beams(), before) << (asCopy ? "copy of " : "like ") << source << " at " << place;
        // The number of beams may fall when the channel goes, but a channel that came and went
        // must not leave an additional beam.
        ASSERT_LE(lamp.beamCount(), beamCount);
    }
}

TEST(ChannelBeams, StayWithAChannelThatIsCarriedThereAndBack)
{
    const QVector<QVector<quint8>> choices[] = {
        {{1}, {0}}, {{}, {0}, {1}}, {{0, 1}, {2, 3}}, {{3}, {2}, {1}, {0}}, {{2}}};
    for (int round = 0; round < 100 && !testing::Test::HasFailure(); ++round) {
        for (const auto& chosen : choices) {
            Lamp lamp("ORGBDDDD");
            // The four dimmers start at index 4, behind gobo and colours. Their beams are chosen
            // while all four are there, since a choice such as 3 needs four beams. The dimmers
            // without a choice are removed afterwards.
            for (int i = 0; i < chosen.size(); ++i)
                lamp.choose(4 + i, chosen[i]);
            while (lamp.count() > 4 + chosen.size())
                lamp.remove(4 + chosen.size());
            const std::string before = lamp.beams();
            CarelessHand hand(lamp);
            // A dimmer is carried, but it may go anywhere, also among the colours.
            const int from = 4 + hand.below(chosen.size());
            const int to = hand.below(lamp.count());
            hand.carry(from, to);
            // The way back is drawn anew, so a channel may go by dragging and return through the
            // menu. Either way its beam and those of the others must be as before.
            hand.carry(to, from);
            ASSERT_EQ(lamp.beams(), before) << from << " to " << to;
        }
    }
}

} // namespace
} // namespace zephora
