// Turns the text of a pattern into a program. It keeps open groups in a list of its own, so no nesting is too
// deep.
#pragma once

#include <memory>
#include <string>

struct CRegexProgram;

// Throws CRegexSyntaxError.
std::unique_ptr<const CRegexProgram> CompilePattern(const std::wstring& pattern, uint32_t flags);
