#include "hub/proxy/ProxyDialog.h"

#include <climits>

#include "common/workspace/Installation.h"
#include "hub/proxy/ProxyFile.h"
#include "windows/Form.h"

namespace quorvel {

void TdlgProxyOrganize::Execute() {
  tPROXFile proxy;
  proxy.LoadFromFile();
  Form form;
  auto* useProxy = form.Check("cb_UseProxy", "Machine uses a proxy", proxy.useProxy).As<QCheckBox>();
  auto* userName = form.Text("e_UserName", proxy.userName).As<QLineEdit>();
  auto* password = form.Text("e_Password", proxy.passWord).As<QLineEdit>();
  password->setEchoMode(QLineEdit::Password);
  QWidget* group =
      Named("GroupBox1",
            Group("Proxy Settings", {{"Username:", userName},
                                     {"Password:", password},
                                     {"Server IP:", form.Text("e_IP", proxy.ip)},
                                     {"Port:", form.Spin("se_Port", proxy.port, INT_MIN, INT_MAX)},
                                     {form.Check("cb_BasicAuth", "use basic Authentication", proxy.basicAuth)}}));
  group->setEnabled(false);
  group->setMinimumWidth(510);
  QObject::connect(useProxy, &QCheckBox::toggled, group, &QWidget::setEnabled);

  const auto save = [&] {
    if (proxy.SaveToFile()) return true;
    User().Tell(Severity::Error,
                "The proxy settings could not be saved: there is no folder " + GetSysBasedataFolder() + ".");
    return false;
  };
  form.RunDialog("TdlgProxyOrganize", "Manage Proxy Settings", {Stack({useProxy, group})},
                 {{"Button1", "OK"}, {"Button2", "Cancel"}}, save);
}

}  // namespace quorvel
