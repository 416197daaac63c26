#include <gmock/gmock.h>

#include <QTest>

#include "hub/StartBarWindow.h"
#include "hub/update/UpdateClient.h"
#include "hub/update/UpdateNotes.h"
#include "tests/hub/support/Certificates.h"
#include "tests/hub/support/HubInstallation.h"
#include "tests/hub/support/Servers.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto Offline = "You seem to be offline";
constexpr auto Failed = "Automatic Update failed. Please download the updated version manually from our website.";

TEST(UpdateAnswer, CountsOnlyWithTheCheckValueOfItsRequest) {
  const std::string value = std::to_string(CheckValue(123456));
  const std::pair<std::string, tSrvResponse> cases[] = {
      {"x~true~" + value + "~Update", {true, true, "Update"}},
      {"x~false~" + value + "~You are up to date\r\n", {true, false, "You are up to date"}},
      {"x~TRUE~" + value + "~a \"b\"\r\nc~more", {true, false, "a \"b\",c"}},
      {"x~true~" + std::to_string(CheckValue(123457)) + "~Update", {}},
      {"x~true~" + value + "x~Update", {}},
      {"x~true~" + value, {}},
      {"", {}}};
  for (const auto& [answer, response] : cases) EXPECT_EQ(ReadCheckAnswer(answer, 123456), response) << answer;
}

TEST(UpdateNotes, KeepOnlyTextWithHeadingsParagraphsAndLists) {
  std::string tables;
  for (int n = 0; n < 1000; ++n) tables += "<table><tr><td>";
  const std::pair<std::string, std::string> cases[] = {
      {"<!DOCTYPE html><head><title>T</title><STYLE>p { }</style></head><H1 class=x>News</H1>One <b>bold</b> word."
       "<p>Two<br/>lines",
       "<H1>News</H1><P>One bold word.</P><P>Two<BR>lines</P>"},
      {"<ul><li>a</li>\n<li>b<ol><li>c</ol></ul>end", "<UL><LI>a</LI><LI>b</LI><LI>c</LI></UL><P>end</P>"},
      {"x < y &amp; &lt;z<!-- <p>no --><script>if (a<b) c</script> <img src=/dev/zero", "<P>x &lt; y &amp; &lt;z</P>"},
      {tables + "deep", "<P>deep</P>"},
      {"<", "<P>&lt;</P>"},
      {"<!--", ""}};
  for (const auto& [page, simple] : cases) EXPECT_EQ(SimplifiedPage(page), simple);
  for (const char* part : {"text", "<br>", "<li>a", "<"}) {
    std::string page;
    while (page.size() < 4'000'000) page += part;
    EXPECT_LT(SimplifiedPage(page).size(), 100'100u);
  }
}

// An update server and a help site that offer a good update, until a test spoils something.
class Update : public testing::Test {
 protected:
  static void SetUpTestSuite() { certificates = std::make_unique<Certificates>(); }
  static void TearDownTestSuite() { certificates.reset(); }

  Update() {
    updateServer.Present(*certificates / "server");
    updateServer.respond = [this](QTcpSocket& client, const QByteArray& head) {
      const int seed = QRegularExpression("seed=(\\d+)").match(head).captured(1).toInt();
      client.write(
          Answer200("x~" + offer + "~" + QByteArray::number(CheckValue(seed + seedError)) + "~<b>Fine</b> so"));
    };
    helpSite.respond = [this](QTcpSocket& client, const QByteArray& head) {
      client.write(head.contains("/help/updates ") ? Answer200(notes) : setupAnswer);
      if (hangsUp) client.disconnectFromHost();
    };
    SetPublisher("publisher");
  }

  void SetPublisher(const std::string& name) {
    root.SetOnline({{"updateHost", updateServer.Host()},
                    {"helpHost", helpSite.Host()},
                    {"publisher", name.empty() ? "" : certificates->Hash(name)}});
  }

  // Goes the road as a user who wants the update and closes the downloader after a failure. True when the bar closed.
  bool Go(bool silent = false) {
    user.Seen.clear();
    QTimer person;
    QObject::connect(&person, &QTimer::timeout, [this] {
      QWidget* dialog = QApplication::activeModalWidget();
      if (dialog && dialog->objectName() == "TupdateInfoFrm")
        inNotes(*dialog);
      else if (dialog && (!user.Seen.empty() || cancels()))
        dialog->close();
    });
    person.start(1);
    TfrmStartBar bar(options);
    bar.show();
    bar.CheckForUpdate(silent);
    return !bar.isVisible();
  }

  bool LeftNoDownload() const { return std::filesystem::is_empty(root / "tmp"); }

  static inline std::unique_ptr<Certificates> certificates;
  HubInstallation root;
  ScriptedUser user;
  ClientOptions options{*certificates / "root.pem"};
  SecureServer updateServer;
  WebServer helpSite;
  const QByteArray setup = certificates->SignedProgram("publisher");
  QByteArray offer = "true", notes = "<h1>News</h1>", setupAnswer = Answer200(setup);
  int seedError = 0;
  bool hangsUp = false;
  std::function<void(QWidget&)> inNotes = [](QWidget& dialog) { Click(dialog, "Button1"); };
  std::function<bool()> cancels = [] { return false; };
};

TEST_F(Update, AGoodOneIsStartedAndEndsTheHub) {
  EXPECT_TRUE(Go(true));
  EXPECT_THAT(user.Seen, IsEmpty());
  ASSERT_THAT(user.Opened, ElementsAre(testing::EndsWith("/QuorvelV4_recent_setup.exe")));
  EXPECT_EQ(ReadFileBytes(user.Opened[0]), setup.toStdString());
  EXPECT_EQ(std::filesystem::status(std::filesystem::path(user.Opened[0]).parent_path()).permissions(),
            std::filesystem::perms::owner_all);
  EXPECT_THAT(updateServer.requests.value(0).toStdString(),
              testing::ContainsRegex(
                  "^GET /update/checkVersion\\?usrVersionStr=V4.4.6%20Summer21&usrVersionMain=4&usrVersionSub=4"
                  "&usrVersionSubSub=6&seed=[0-9]{5,6} HTTP/1.0\r\n"));
}

TEST_F(Update, GoesThroughTheProxyAndNeverAroundIt) {
  ProxyServer proxy;
  tPROXFile settings;
  settings.useProxy = true, settings.userName = "me", settings.passWord = "wrong";
  settings.ip = "127.0.0.1", settings.port = proxy.serverPort();
  settings.SaveToFile();
  EXPECT_FALSE(Go());
  EXPECT_THAT(user.Seen, ElementsAre(Offline));
  EXPECT_THAT(updateServer.requests, IsEmpty());

  settings.passWord = "secret";
  settings.SaveToFile();
  EXPECT_TRUE(Go());
  const std::string seen = proxy.requests.join().toStdString();
  EXPECT_THAT(seen, testing::HasSubstr("CONNECT " + updateServer.Host()));
  EXPECT_THAT(seen, testing::HasSubstr("GET http://" + helpSite.Host() +
                                       "/public/files/stable/QuorvelV4_recent_setup.exe HTTP/1.0"));
  EXPECT_FALSE(updateServer.requests.join().contains("Authorization"));
}

TEST_F(Update, TheListOfRevokedCertificatesComesThroughAProxyWithAPassword) {
  ProxyServer proxy;
  const QByteArray list =
      Answer200(certificates->RevocationList()).replace("\r\n\r\n", "\r\nContent-Type: application/pkix-crl\r\n\r\n");
  proxy.respond = [&, forward = proxy.respond](QTcpSocket& client, const QByteArray& head) {
    const bool isForList = head.contains("lists.invalid") && head.contains(" bWU6c2VjcmV0\r\n");
    isForList ? void(client.write(list)) : forward(client, head);
  };
  tPROXFile settings;
  settings.useProxy = true, settings.userName = "me", settings.passWord = "secret";
  settings.ip = "127.0.0.1", settings.port = proxy.serverPort();
  settings.SaveToFile();
  setupAnswer = Answer200(certificates->SignedProgram("publisherWithList"));
  SetPublisher("publisherWithList");
  EXPECT_TRUE(Go());
}

TEST_F(Update, AServerThatCannotProveItselfIsNoServer) {
  for (const std::string name : {"serverOfOtherRoot", "serverOfOtherName", "server"}) {
    updateServer.Present(*certificates / name);
    seedError = name == "server";
    EXPECT_FALSE(Go());
    EXPECT_THAT(user.Seen, ElementsAre(Offline)) << name;
    EXPECT_EQ(updateServer.requests.size(), seedError);
    Go(true);
    EXPECT_THAT(user.Seen, IsEmpty());
  }
  EXPECT_THAT(helpSite.requests, IsEmpty());
}

TEST_F(Update, WithoutOneTheServersMessageIsShownOnlyOnRequest) {
  offer = "false";
  Go(true);
  EXPECT_THAT(user.Seen, IsEmpty());
  Go();
  EXPECT_THAT(user.Seen, ElementsAre("<b>Fine</b> so"));
}

TEST_F(Update, ABadDownloadStartsNothing) {
  const struct {
    const char* what;
    QByteArray answer;
    std::string publisher = "publisher";
  } cases[] = {{"changed byte", Answer200(QByteArray(setup).replace(700, 1, "x"))},
               {"bytes behind the signature", Answer200(setup + "12345678")},
               {"bytes beside the signature", Answer200(Certificates::WithBytesInItsTable(setup, "PAYLOAD!PAYLOAD!"))},
               {"the signature alone, before other bytes", Answer200(Certificates::SignatureOf(setup) + "PAYLOAD!")},
               {"no signature", Answer200(Certificates::UnsignedProgram())},
               {"other publisher", Answer200(certificates->SignedProgram("otherPublisher"))},
               {"other root", Answer200(certificates->SignedProgram("publisherOfOtherRoot")), "publisherOfOtherRoot"},
               {"not for code", Answer200(certificates->SignedProgram("notForCode")), "notForCode"},
               {"no publisher set", Answer200(setup), ""},
               {"error page", Answer200("<html>Sorry</html>")},
               {"error status", Answer200(setup).replace("200 OK", "500 No")},
               {"cut off", Answer200(setup + "x").chopped(1)},
               {"endless redirection", "HTTP/1.0 302 Found\r\nLocation: /again\r\n\r\n"}};
  hangsUp = true;
  for (const auto& bad : cases) {
    SCOPED_TRACE(bad.what);
    setupAnswer = bad.answer;
    SetPublisher(bad.publisher);
    EXPECT_FALSE(Go());
    EXPECT_THAT(user.Seen, ElementsAre(Failed));
    EXPECT_THAT(user.Opened, IsEmpty());
    EXPECT_TRUE(LeftNoDownload());
  }
  EXPECT_EQ(helpSite.requests.join().count("GET /again "), 5);
}

TEST_F(Update, TheHubStaysWhenTheSetupDoesNotStart) {
  user.CanOpen = false;
  EXPECT_FALSE(Go());
  EXPECT_THAT(user.Seen, ElementsAre(Failed));
}

TEST_F(Update, ClosingTheDownloaderCancelsItAndClosingTheNotesStartsNone) {
  setupAnswer.chop(100);  // and the rest never comes
  cancels = [this] { return helpSite.requests.join().contains("setup.exe"); };
  EXPECT_FALSE(Go());
  EXPECT_TRUE(LeftNoDownload());

  inNotes = [](QWidget& dialog) { dialog.close(); };
  EXPECT_FALSE(Go());
  EXPECT_EQ(helpSite.requests.join().count("setup.exe"), 1);
  EXPECT_THAT(user.Seen, IsEmpty());
  EXPECT_THAT(user.Opened, IsEmpty());
}

TEST_F(Update, TheNotesLoadNothingElse) {
  const std::string file = root.Write("private.txt", "secret");
  notes = ("<img src=" + file + "><link rel=stylesheet type=\"text/css\" href=" + file + "><h1>News</h1>").c_str();
  inNotes = [](QWidget& dialog) {
    const QString text = Control<QTextBrowser>(dialog, "Notes").toPlainText();
    if (text.isEmpty()) return;
    EXPECT_EQ(text, "News");
    dialog.close();
  };
  Go();
}

TEST_F(Update, FollowsRedirectionsButNotOutOfTheSecureConnection) {
  helpSite.respond = [](QTcpSocket& client, const QByteArray& head) {
    client.write(head.startsWith("GET /moved ") ? "HTTP/1.1 200 OK\r\n\r\nto the end"
                                                : "HTTP/1.1 301 Moved\r\nlocation: /moved\r\n\r\n");
    client.disconnectFromHost();
  };
  updateServer.respond = [this](QTcpSocket& client, const QByteArray&) {
    client.write(("HTTP/1.0 302 Found\r\nLocation: http://" + helpSite.Host() + "/\r\n\r\n").c_str());
  };
  const tQuorhttp client(HubVersion, options);
  EXPECT_FALSE(client.checkUpdate().connected);
  EXPECT_THAT(helpSite.requests, IsEmpty());
  EXPECT_EQ(client.getNotes(), "to the end");
}

TEST_F(Update, ASilentServerNeitherFreezesTheBarNorGetsASecondCheck) {
  options.patience = std::chrono::hours(1);
  TfrmStartBar bar(options);
  bar.show();
  updateServer.respond = [&](QTcpSocket&, const QByteArray&) {
    Click(bar, "Label5");
    Click(bar, "ToolButton1");
  };
  Click(bar, "Label5");
  EXPECT_EQ(updateServer.requests.size(), 1);
  EXPECT_THAT(user.Seen, IsEmpty());

  updateServer.respond = [](QTcpSocket&, const QByteArray&) {};
  options.patience = std::chrono::milliseconds(50);
  Go();
  EXPECT_THAT(user.Seen, ElementsAre(Offline));
}

TEST_F(Update, AsksNobodyWhileTheHostsAreEmpty) {
  ProxyServer proxy;
  tPROXFile settings;
  settings.useProxy = true, settings.ip = "127.0.0.1", settings.port = proxy.serverPort();
  settings.SaveToFile();
  root.SetOnline({{"updateHost", ""}});
  Go();
  EXPECT_THAT(user.Seen, ElementsAre(Offline));
  EXPECT_FALSE(tQuorhttp(HubVersion).getUpdate());
  EXPECT_THAT(proxy.requests, IsEmpty());
}

}  // namespace
}  // namespace quorvel
