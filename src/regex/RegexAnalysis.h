// What can be known of a pattern before any text is seen. It finishes a program that the parser has built:
// joins are taken out, and repetitions, choices and the search learn which characters can follow. All of it
// only saves work; nothing here changes what matches.
#pragma once

struct CRegexProgram;

void AnalyseProgram(CRegexProgram& program);
