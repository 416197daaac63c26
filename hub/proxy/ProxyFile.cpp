#include "hub/proxy/ProxyFile.h"

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "common/workspace/Installation.h"
#include "hub/proxy/ProtectedText.h"

namespace quorvel {
namespace {

std::string FileName() { return ExistingPath(GetSysBasedataFolder() + "/proxySettings.PROX"); }

}  // namespace

bool tPROXFile::LoadFromFile() {
  TDataXStorage file;
  if (file.InitXFileReader(FileName()) != 1) return false;
  file.Collectelements("Header");
  Filetype = file.GetTagValueAsString(0, "filetype", "");
  Version = file.GetTagValueAsInt(0, "version", 1);
  EncryptionLevel = file.GetTagValueAsInt(0, "encryptionlevel", 0);

  file.Collectelements("proxyInfo");
  useProxy = file.GetTagValueAsBool(0, "UseProxy", false);
  basicAuth = file.GetTagValueAsBool(0, "BasicAuth", false);
  userName = file.GetTagValueAsString(0, "ProxyUsername", "");
  const std::string protectedPassword = file.GetTagValueAsString(0, "ProxyPasswordProtected", "");
  passWord = protectedPassword.empty() ? file.GetTagValueAsString(0, "ProxyPassword", "")  // of an older file
                                       : UnprotectText(protectedPassword);
  ip = file.GetTagValueAsString(0, "ProxyIP", "");
  port = file.GetTagValueAsInt(0, "ProxyPort", 0);
  return true;
}

bool tPROXFile::SaveToFile() const {
  if (!FolderExists(GetSysBasedataFolder())) return false;
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "PROX Quorvel File",
                             .Version = 1,
                             .Remark = "This file is to be used to configure proxy settings"});
  file.InitXFileWriter(FileName());
  file.InitNewElement("proxyInfo");
  file.AddTagAsBool("UseProxy", useProxy);
  file.AddTagAsBool("BasicAuth", basicAuth);
  file.AddTagAsString("ProxyUsername", userName);
  file.AddTagAsString("ProxyPassword", "");
  file.AddTagAsString("ProxyPasswordProtected", ProtectText(passWord));
  file.AddTagAsString("ProxyIP", ip);
  file.AddTagAsInt("ProxyPort", port);
  file.FinalizeElement();
  file.FinalizeXDataFile();
  return true;
}

}  // namespace quorvel
