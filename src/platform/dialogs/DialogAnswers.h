// Each kind of dialog keeps its own answers for tests; these forget them.
#pragma once

int ClearFileAnswers();
int ClearFolderAnswers();
int ClearColourAnswers();
int ClearFontAnswers();
int ClearPrintAnswers();
// For both print dialogs. False when the person is to be asked.
bool TakePrintAnswer(bool* accept);
