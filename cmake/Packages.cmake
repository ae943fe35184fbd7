# Every library we stand on, found once. tools/packages.txt lists the Debian packages that bring them.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

pkg_check_modules(DRAWING REQUIRED IMPORTED_TARGET cairo pangocairo gdk-pixbuf-2.0)
pkg_check_modules(SCREEN REQUIRED IMPORTED_TARGET xcb xcb-shm xcb-randr xcb-render xcb-sync xcb-xfixes xcb-cursor xcb-xkb
                  xkbcommon xkbcommon-x11)
pkg_check_modules(OPENGL REQUIRED IMPORTED_TARGET egl gl)
pkg_check_modules(XML REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(ZIP REQUIRED IMPORTED_TARGET libzip zlib)
pkg_check_modules(NET REQUIRED IMPORTED_TARGET libcurl)
pkg_check_modules(MODELS REQUIRED IMPORTED_TARGET assimp)
find_package(meshoptimizer REQUIRED)
