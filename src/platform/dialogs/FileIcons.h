// The small pictures of the file dialogs, drawn at the display's scale.
#pragma once

#include "platform/kernel/Types.h"

enum class EFileIcon { Folder, File, Home, Desktop, Drive, Count };
// The caller destroys it.
HIMAGELIST CreateFileIcons();
