/*
 * Tests the internet check against a small server on this machine: the second site is tried when
 * the first fails, and a success is reused for a while.
 */
#include "screens/web/InternetConnectionCheck.h"

#include "engine/World.h"
#include "engine/web/LocalServer.h"
#include "engine/web/WebRequest.h"

class InternetConnectionCheckTest : public World {
protected:
    static bool Ask(bool force = false)
    {
        // Stays -1 until the callback sets 0 or 1, which tells "no answer yet" from "no internet".
        int answer = -1;
        InternetConnectionCheck::RequireInternet({nullptr, [&](bool hasInternet) { answer = hasInternet; }},
                                                 force);
        // The request needs real time as well as frames, so each turn sleeps a millisecond; after
        // 3000 turns the wait is given up.
        for (int i = 0; i < 3000 && answer < 0; ++i, usleep(1000))
            PlayFrame(0.01f);
        EXPECT_GE(answer, 0);
        return answer == 1;
    }
};

TEST_F(InternetConnectionCheckTest, TheSecondSiteIsAskedAndASuccessCountsForAWhile)
{
    if (!WebRequest::isNetworkReachable())
        GTEST_SKIP() << "this machine has no network at all";
    LocalServer site("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    auto& settings = InternetConnectionCheck::settings();
    settings.primaryTestServer = settings.secondaryTestServer = "http://127.0.0.1:1/";
    // This failure is not kept, as the next question reaches the server without being forced.
    EXPECT_FALSE(Ask());
    settings.secondaryTestServer = site.url;
    EXPECT_TRUE(Ask());
    EXPECT_TRUE(Ask());
    EXPECT_EQ(site.requests, 1);
    EXPECT_TRUE(Ask(true));
    EXPECT_EQ(site.requests, 2);
    Play(11);
    EXPECT_TRUE(Ask());
    EXPECT_EQ(site.requests, 3);
    // The simulated loss wins even over the success of a moment ago.
    settings.simulateLoss = true;
    EXPECT_FALSE(Ask());
}
