#include <gmock/gmock.h>
#include <unistd.h>

#include "hub/proxy/ProtectedText.h"
#include "hub/proxy/ProxyDialog.h"
#include "hub/proxy/ProxyFile.h"
#include "hub/update/ProxyRelay.h"
#include "tests/hub/support/HubInstallation.h"
#include "tests/hub/support/Servers.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

constexpr auto File = "sys.basedata/proxySettings.PROX";

tPROXFile Loaded() {
  tPROXFile proxy;
  proxy.LoadFromFile();
  return proxy;
}

TEST(Proxy, ThePasswordOfAnOlderFileIsProtectedAtTheNextSaving) {
  const HubInstallation root;
  EXPECT_TRUE(Loaded().basicAuth);
  root.Write(File,
             "<QUORVEL_Datafile>\n<Header>\n<filetype>PROX Quorvel File</filetype>\n</Header>\n<proxyInfo>\n"
             "<ProxyPassword> secret </ProxyPassword>\n</proxyInfo>\n</QUORVEL_Datafile>\n");
  EXPECT_FALSE(Loaded().basicAuth);
  EXPECT_TRUE(Loaded().SaveToFile());
  EXPECT_THAT(root.Read(File), Not(HasSubstr("secret")));
  EXPECT_EQ(Loaded().passWord, "secret");
  EXPECT_EQ(Loaded().Filetype, "PROX Quorvel File");
  EXPECT_EQ(fs::status(root / "config/Quorvel/proxy.key").permissions(),
            fs::perms::owner_read | fs::perms::owner_write);

  const ScopedVariable otherUser("XDG_CONFIG_HOME", root / "other");
  EXPECT_EQ(Loaded().passWord, "");
  ProtectText("makes a key");
  EXPECT_EQ(Loaded().passWord, "");
}

TEST(Proxy, AProtectedTextIsNewEachTimeAndUselessWhenChanged) {
  const HubInstallation root;
  const std::string secret = " <ä> " + std::string(200, 'x');
  std::string text = ProtectText(secret);
  EXPECT_NE(ProtectText(secret), text);
  EXPECT_EQ(UnprotectText(text), secret);
  text[30] = text[30] == 'A' ? 'B' : 'A';
  EXPECT_EQ(UnprotectText(text), "");
  EXPECT_EQ(UnprotectText("AAAA"), "");
}

TEST(Proxy, TheDialogSavesOnlyWithOk) {
  const HubInstallation root;
  for (const bool ok : {false, true}) {
    const auto edit = [] {
      EXPECT_FALSE(Control<QLineEdit>("e_IP").isEnabled());
      Control<QCheckBox>("cb_UseProxy").click();
      EXPECT_TRUE(Control<QLineEdit>("e_IP").isEnabled());
      Type(Control<QLineEdit>("e_IP"), "proxy.invalid");
      Type(Control<QLineEdit>("e_Password"), "secret");
      Control<QSpinBox>("se_Port").setValue(8080);
      EXPECT_NE(Control<QLineEdit>("e_Password").displayText(), "secret");
    };
    InNextDialog(edit, ok ? QDialogButtonBox::Ok : QDialogButtonBox::Cancel);
    TdlgProxyOrganize::Execute();
    EXPECT_EQ(fs::exists(root / File), ok);
  }
  const tPROXFile proxy = Loaded();
  EXPECT_EQ(std::tie(proxy.useProxy, proxy.ip, proxy.port, proxy.passWord),
            std::tuple(true, "proxy.invalid", 8080, "secret"));
}

TEST(Proxy, TheDialogStaysOpenWhenNothingWasSaved) {
  const HubInstallation root;
  fs::remove(root / "sys.basedata");
  ScriptedUser user;
  const auto tryToSave = [] {
    Click("Button1");
    EXPECT_TRUE(Control<QPushButton>("Button1").isVisible());
  };
  InNextDialog(tryToSave, QDialogButtonBox::Cancel);
  TdlgProxyOrganize::Execute();
  EXPECT_THAT(user.Seen, testing::ElementsAre(HasSubstr("could not be saved")));
}

bool IsServed(QTcpSocket& client, const ProxyRelay& relay) {
  QEventLoop wait;
  QObject::connect(&client, &QTcpSocket::readyRead, &wait, &QEventLoop::quit);
  QObject::connect(&client, &QTcpSocket::disconnected, &wait, &QEventLoop::quit);
  client.connectToHost("127.0.0.1", QUrl(relay.Address().c_str()).port());
  client.write("GET http://help.invalid/ HTTP/1.0\r\n\r\n");
  wait.exec();
  return client.bytesAvailable() > 0;
}

TEST(Proxy, TheRelayKnowsItsUserByAddressAndPort) {
  ProxyServer proxy;
  tPROXFile settings;
  settings.ip = "127.0.0.1", settings.port = proxy.serverPort();
  const ProxyRelay relay(settings);
  QTcpSocket mine, mineToo, theirs;
  mine.bind(QHostAddress("127.0.0.1"));
  EXPECT_TRUE(IsServed(mine, relay));
  mineToo.bind(QHostAddress("127.0.0.2"));
  EXPECT_TRUE(IsServed(mineToo, relay));

  if (geteuid() != 0) return;  // only root can be somebody else
  const uid_t nobody = 65534;
  ASSERT_EQ(seteuid(nobody), 0);
  theirs.bind(QHostAddress("127.0.0.2"), mine.localPort());
  ASSERT_EQ(seteuid(0), 0);
  EXPECT_FALSE(IsServed(theirs, relay));
}

}  // namespace
}  // namespace quorvel
