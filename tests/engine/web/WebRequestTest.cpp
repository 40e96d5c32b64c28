/*
 * Sends real requests to a local server and checks both directions: what the server was asked and
 * what the callback received. Answer starts one request, and Until runs frames until its callback
 * has come, so a check sees a finished response.
 */
#include "engine/web/WebRequest.h"

#include "engine/World.h"
#include "engine/web/LocalServer.h"

class WebRequestTest : public World {
protected:
    /// Frames in real time until something has answered.
    template <class Done>
    static void Until(Done done)
    {
        // With a sleep of one millisecond a round, it waits at least five seconds before it gives
        // up.
        for (int i = 0; i < 5000 && !done(); ++i, usleep(1000))
            Frames();
        ASSERT_TRUE(done());
    }

    template <class Ask>
    static WebResponse Answer(Ask ask)
    {
        WebResponse answer;
        bool isDone = false;
        ask(WebRequest::Callback(nullptr, [&](const WebResponse& response) {
            answer = response;
            isDone = true;
        }));
        // The callback must not run inside the asking call itself; it may come only once frames
        // run.
        EXPECT_FALSE(isDone);
        Until([&] { return isDone; });
        return answer;
    }
};

TEST_F(WebRequestTest, FormsAndTextsReachTheServerAndItsAnswerComesBack)
{
    LocalServer server("HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello");
    EXPECT_EQ(Answer([&](auto callback) { WebRequest::Get(server.url, callback); }).text, "hello");
    WebRequest::Form form{{"name", "a&b=c"}, {"note", "hi"}};
    EXPECT_TRUE(Answer([&](auto callback) { WebRequest::Post(server.url, form, callback); }).success());
    // An & or = inside a value is escaped, to %26 and %3D, or the server would read "a&b=c" as two
    // fields.
    EXPECT_TRUE(server.asked.ends_with("\r\n\r\nname=a%26b%3Dc&note=hi")) << server.asked;
    Answer([&](auto callback) { WebRequest::Put(server.url, "body", callback); });
    EXPECT_TRUE(server.asked.starts_with("PUT ") && server.asked.ends_with("\r\n\r\nbody")) << server.asked;
}

TEST_F(WebRequestTest, FailuresAreToldApart)
{
    LocalServer server("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    EXPECT_FALSE(Answer([&](auto callback) { WebRequest::Get(server.url, callback); }).success());
    EXPECT_FALSE(Answer([&](auto callback) { WebRequest::Get("http://127.0.0.1:1/", callback); }).success());
    // A file address has to end as a failure too, whether or not that file exists.
    EXPECT_FALSE(Answer([&](auto callback) { WebRequest::Get("file:///etc/hostname", callback); }).success());
}
