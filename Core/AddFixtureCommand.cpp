/*
 * Builds new fixtures once, at construction, and hands them to the show to keep; redo and undo
 * then only insert or delete the same objects. Both constructors walk a DMX address forward and
 * pass each place to addFixture(), which creates, names and lists the fixture. The first looks
 * only at the end of the universe, so channels that are already taken come to light in
 * insertFixtures(). The second asks the show for free channels beforehand.
 */
#include "Core/AddFixtureCommand.h"

#include "Core/CORVShow.h"
#include "Core/CZFLFixture.h"
#include "Core/ColorTools.h"
#include "support/QtTralex.h"

#include <QLocale>

namespace {

// The keys that call the fixtures, in the order in which they lie on the keyboard.
QString shortcutKeys()
{
    // The whole locale is compared, not only its language, so a variant for another country than
    // the language's default gets the last row.
    if (QLocale() == QLocale(QLocale::French))
        return QStringLiteral("azertyuiopqsdfghjklmwxcvbnAZERTYUIOPQSDFGHJKLMWXCVBN0123456789+-*/");
    if (QLocale() == QLocale(QLocale::German))
        return QStringLiteral("qwertzuiopasdfghjklyxcvbnmQWERTZUIOPASDFGHJKLYXCVBNM0123456789+-*/");
    return QStringLiteral("qwertyuiopasdfghjklzxcvbnmQWERTYUIOPASDFGHJKLZXCVBNM0123456789+-*/");
}

constexpr ShowCommand::Holders kHolders{"AddFixtureCommand::redo", "AddFixtureCommand::undo"};

} // namespace

AddFixtureCommand::AddFixtureCommand(CZFLFixture* libraryFixture, const CDmxAddr& start, int firstNumber, int count,
                                     QUndoCommand* parent)
    : FixtureListCommand(kHolders, Refresh::All, QtTralex::tr("Add ") + libraryFixture->GetName(), parent)
{
    const QString keys = shortcutKeys();
    const int channels = libraryFixture->GetNbChannel();
    CDmxAddr address = start;
    for (int number = firstNumber; number < firstNumber + count; ++number) {
        if (!address.HasRoomFor(channels)) address = address.StartOfNextUniverse();
        // Number 1 gets the first key. There are 66 keys, so number 67 starts over with the first.
        // Numbers have to begin at 1 or above, or the index turns negative.
        addFixture(libraryFixture, address, number)->SetShortcut(keys.at((number - 1) % keys.size()));
        address = address + channels;
    }
}

AddFixtureCommand::AddFixtureCommand(const QList<CORVFixture*>& models, const CDmxAddr& start, int firstNumber,
                                     QUndoCommand* parent)
    : FixtureListCommand(kHolders, Refresh::All, QtTralex::tr("Add Fixture(s)"), parent)
{
    CDmxAddr next = start;
    int number = firstNumber;
    for (const CORVFixture* model : models) {
        const int channels = model->GetNbChannel();
        CDmxAddr place = next;
        // The search moves up one channel at a time and stays within the universe.
        while (place.HasRoomFor(channels) && !show().IsAddressFree(place, channels))
            place.SetAddress(place.GetAddress() + 1);
        // `next` and `number` stay as they are, so a smaller model may still fit and the numbering
        // has no gap.
        if (!place.HasRoomFor(channels)) {
            ++modelsWithoutRoom_;
            continue;
        }
        addFixture(model->GetZFLFixture(), place, number++);
        // Starting behind the fixture just placed keeps the new ones apart, since they join the
        // show only in apply().
        next = place + channels;
        if (!next.HasRoomFor(channels)) next = next.StartOfNextUniverse();
    }
}

CORVFixture* AddFixtureCommand::addFixture(CZFLFixture* libraryFixture, const CDmxAddr& address, int number)
{
    CORVFixture* fixture = show().Keep(std::make_unique<CORVFixture>(libraryFixture));
    fixture->SetName(QStringLiteral("%1.%2").arg(libraryFixture->GetName(), QString::number(number)));
    fixture->SetAddress(address);
    fixture->SetColor(number % kMarkingColorCount);
    fixtures_.append(fixture);
    return fixture;
}

void AddFixtureCommand::apply()
{
    insertFixtures();
    // The count was fixed at construction, so every redo warns again, once for each model left
    // out.
    for (int i = 0; i < modelsWithoutRoom_; ++i)
        warnAboutRoom();
}
