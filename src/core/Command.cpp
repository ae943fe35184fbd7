/*
 * Fixes a command's document at construction; activating another later changes nothing.
 */
#include "core/Command.h"

#include "core/AppObject.h"

CCommand::CCommand(CDocumentHolder* target) : m_target(target ? target : GetAppSingleton().GetActiveDocumentHolder()) {}
