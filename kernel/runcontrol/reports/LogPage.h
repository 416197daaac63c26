#pragma once

#include <string>

namespace quorvel {

// The page of a run: an HTML file in a folder of its own in the workbench of the installation. Errors are silent: a run
// goes on without its page.

// Starts the page with the templates "header.html" and "basefiles.html".
void CreateHtmlLog(const std::string& runID);

// Adds a template of the base-data folder to the page.
void AppendHtmlTemplate(const std::string& name);

}  // namespace quorvel
