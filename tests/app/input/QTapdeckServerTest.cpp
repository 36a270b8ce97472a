/*
 * Tests the server that turns datagrams of a remote app into control messages, and the way such
 * messages reach the window's thread. The first fixture talks to a real server over the loopback
 * address; its messages are collected in the server's thread, so a test calls settle before it
 * looks at them. The second fixture needs no server: it sends from a second thread while its own
 * handles no events, then lets everything arrive at once.
 */
#include "app/input/QTapdeckServer.h"
#include "app/ORV.h"

#include <QCoreApplication>
#include <QUdpSocket>
#include <QtEndian>
#include <array>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <random>
#include <thread>

namespace {

constexpr int kPatience = 10000;

// The server on a free port, an app that talks to it, and the messages that came of it.
class QTapdeckServerTest : public testing::Test
{
protected:
    QTapdeckServerTest()
    {
        QObject::connect(
            &server, &QTapdeckServer::msgReceived, &server,
            [this](CControlMessage message) {
                // The direct connection runs this in the thread that emits the signal, hence the
                // lock.
                const std::lock_guard<std::mutex> lock(mutex);
                received.push_back(message);
            },
            Qt::DirectConnection);
        // Started after connecting, so that no message is missed, and before send needs the port,
        // which the system chooses because 0 was asked for.
        server.start();
        app.bind(QHostAddress::LocalHost);
    }

    void send(const QByteArray& text) { app.writeDatagram(text, QHostAddress::LocalHost, server.port()); }

    QByteArray answer()
    {
        // A datagram that is already there is taken without waiting. On a timeout the word
        // returned matches no expected answer.
        if (!app.hasPendingDatagrams() && !app.waitForReadyRead(kPatience)) return "nothing";
        QByteArray data(static_cast<int>(app.pendingDatagramSize()), 0);
        app.readDatagram(data.data(), data.size());
        return data;
    }

    // Requests are handled in their order: once this one is answered, so are all before it.
    void settle()
    {
        send("action=discover");
        answer();
    }

    QTapdeckServer server{0};
    QUdpSocket app;
    std::mutex mutex;
    std::vector<CControlMessage> received;
};

// Split once for every field, the value took so long that the answer to the next request came too late.
TEST_F(QTapdeckServerTest, ReadsALongValueOnceHoweverManyTypesFollow)
{
    // About 64000 bytes, just under the 65507 that fit into one UDP datagram over IPv4.
    send("action=update_element&value=0,255,255" + QByteArray(32000, ',') + QByteArray("&type=cw").repeated(4000));
    settle();
    const std::lock_guard<std::mutex> lock(mutex);
    ASSERT_EQ(received.size(), 1u);
    EXPECT_EQ(QRgb(received[0].value), qRgb(255, 0, 0));
}

TEST_F(QTapdeckServerTest, AnswersDiscoveryWithTheProgramsName)
{
    // The %1 has to come back untouched, which it would not if the name went through a later
    // QString::arg.
    QCoreApplication::setApplicationName("Corvane %1");
    send("action=discover");
    EXPECT_EQ(answer(), "action=alive&name=Corvane %1&learn_mode=1");
    EXPECT_FALSE(server.isReady());
}

TEST_F(QTapdeckServerTest, TurnsElementsIntoMessages)
{
    struct Case
    {
        const char* datagram;
        int id, type, value, event;
    };
    // Fields count in their order: with the type before the value, the value stays 0. A pt packs
    // two numbers, 10 * 65536 + 20 = 655380. A cw is hue, saturation and brightness turned into a
    // colour; a hue of 400 or missing parts give opaque black. Without a usable event the result
    // is 1.
    const Case cases[] = {
        {"action=update_element&id=12&value=200&type=sld&event=down", 12, 1, 200, 0},
        {"action=update_element&id=9&value=120,255,128&type=cw", 9, 3, -16744448, 1},
        {"action=update_element&id=3&value=400,255,255&type=cw", 3, 3, static_cast<int>(0xFF000000), 1},
        {"action=update_element&id=3&value=10&type=cw", 3, 3, static_cast<int>(0xFF000000), 1},
        {"action=update_element&id=4&value=10,20&type=pt&event=up", 4, 4, 655380, 2},
        {"action=update_element&id=5&type=sld&value=100", 5, 1, 0, 1},
        {"action=update_element&id=6&value=7&type=knob&event", 6, 0, 0, 1},
    };
    for (const Case& c : cases)
        send(c.datagram);
    settle();
    ASSERT_EQ(received.size(), std::size(cases));
    for (size_t i = 0; i < received.size(); ++i) {
        SCOPED_TRACE(cases[i].datagram);
        EXPECT_EQ(received[i].source, 3);
        EXPECT_EQ(received[i].id, cases[i].id);
        EXPECT_EQ(received[i].type, cases[i].type);
        EXPECT_EQ(received[i].value, cases[i].value);
        EXPECT_EQ(received[i].event, cases[i].event);
    }
    EXPECT_TRUE(server.isReady());
}

// The system announces such a datagram, and drops it when somebody wants to read it.
TEST_F(QTapdeckServerTest, HearsWhatFollowsADamagedDatagram)
{
    const int raw = ::socket(AF_INET, SOCK_RAW, IPPROTO_UDP);
    if (raw < 0) GTEST_SKIP() << "not allowed here";
    const std::uint16_t port = qToBigEndian(server.port());
    // Short ones are examined as soon as they arrive.
    constexpr std::uint16_t kSize = 200;
    // A UDP header of source port, target port, length and a checksum that does not fit, then
    // zeros. The system puts the IP header in front.
    const std::array<std::uint16_t, kSize / 2> datagram{port, port, qToBigEndian(kSize), 0xBAD};
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(::sendto(raw, datagram.data(), kSize, 0, reinterpret_cast<sockaddr*>(&address), sizeof address),
                  kSize);
        QThread::msleep(20); // it leaves no other trace
        send("action=discover");
        ASSERT_TRUE(answer().startsWith("action=alive"));
    }
    ::close(raw);
}

TEST_F(QTapdeckServerTest, TellsTheAppOfNewValues)
{
    // The server learns the app's address from a request; before one it would not know where to
    // send the value.
    settle();
    CControlMessage message;
    message.setRemote(CControlMessage::Slider, 7, 99);
    server.sendElementValue(message);
    EXPECT_EQ(answer(), "action=update_element&id=7&value=99");
}

TEST_F(QTapdeckServerTest, SurvivesAnyBytes)
{
    // The fixed seed gives the same datagrams on every run.
    std::mt19937 random(1);
    const QByteArray pieces[] = {"action", "=",  "&", "update_element", "value", "type",
                                 "cw",     "pt", ",", "\xff",           "",      "1"};
    for (int i = 0; i < 2000; ++i) {
        QByteArray data = i % 2 ? "action=update_element&" : "";
        for (int n = random() % 20; n > 0; --n)
            data += pieces[random() % std::size(pieces)];
        send(data);
        // Waits now and then so that unread datagrams do not pile up in the socket. No piece
        // spells "discover", so the answer read is the one to settle's own request.
        if (i % 50 == 0) settle();
    }
    send("action=discover");
    EXPECT_TRUE(answer().startsWith("action=alive"));
}

// While the window stands still, say behind a hanging updater.
class RemoteMessages : public testing::Test
{
protected:
    RemoteMessages()
    {
        // The receiver lives in the test's thread, so messages sent from another thread wait until
        // processEvents.
        QObject::connect(theApp(), &ORV::remoteMsgReceived, &control, [this](const CControlMessage& message) {
            // Bits 8 to 15 of the key hold the controller, note or program number. The value comes
            // scaled from 0-127 to 0-255: 64 arrives as 128, and 127 as 255.
            taken.append({message.getKey() >> 8 & 0xFF, message.getValue()});
        });
    }
    static void send(int status, int number, int value)
    {
        CControlMessage message;
        message.setMidiBytes(status, number, value);
        theApp()->eRemoteMsgReceived(message);
    }

    QVector<QPair<int, int>> taken;
    QObject control;
};

TEST_F(RemoteMessages, TheNewestLevelOfEachControlWinsAndNoPressIsLost)
{
    std::thread([] {
        for (int i = 1; i <= 100000; ++i) {
            send(0xB0, 1, i % 127 + 1);
            send(0xB0, 2, 64);
        }
        for (const int velocity : {100, 0, 100, 0})
            send(0x90, 60, velocity);
        for (int program = 0; program < 2; ++program)
            send(0xC0, 5, 0);
        send(0xB0, 1, 50); // with what the keys have changed
    }).join();
    QCoreApplication::processEvents();
    // Control 2 arrives once, ahead of the keys. Control 1 was moved again after them, so its
    // earlier levels are dropped and 50 arrives last, as 100. All presses, releases and both equal
    // program changes are kept in order.
    EXPECT_EQ(taken,
              (QVector<QPair<int, int>>{{2, 128}, {60, 200}, {60, 0}, {60, 200}, {60, 0}, {5, 0}, {5, 0}, {1, 100}}));
}

TEST_F(RemoteMessages, AFaderFindsRoomAfterAnyNumberOfPresses)
{
    std::thread([] {
        send(0xB0, 1, 10);
        for (int i = 0; i < 5000; ++i)
            send(0x90, 60, i % 2 ? 0 : 100);
        send(0xB0, 2, 127);
    }).join();
    QCoreApplication::processEvents();
    // The level sent before the 5000 key messages is still first, and the one sent after them is
    // neither lost nor overtaken.
    EXPECT_EQ(taken.first(), qMakePair(1, 20));
    EXPECT_EQ(taken.last(), qMakePair(2, 255));
}

} // namespace
