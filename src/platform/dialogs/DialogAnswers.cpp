/*
 * Adds up the counts that each kind of dialog reports while forgetting its answers.
 */
#include "platform/dialogs/DialogAnswers.h"

#include "platform/dialogs/CommonDialogs.h"

int ClearCommonDialogAnswers() {
    return ClearFileAnswers() + ClearFolderAnswers() + ClearColourAnswers() + ClearFontAnswers() +
           ClearPrintAnswers();
}
