// Makes geometry on items from points, and gives it back. A run is a count and then as many indices of points, for example
// 3, 0, 2, 3, 3, 2, 0, 1 for two triangles; the next one follows at once.
#pragma once

#include "libs/store/StoreItem.h"

// Each run is a face with convex outline, counter-clockwise from outside. The none item, and nothing made, for runs that
// are cut off or name points that are not there, and for points that are not finite.
CStoreItem AddShell(const CStoreItem& item, const std::vector<CVector3>& points,
                    const std::vector<int>& runs);
// rows x columns points, row by row. An image on it has its upper left corner at the first point.
CStoreItem AddGrid(const CStoreItem& item, const std::vector<CVector3>& points, int rows, int columns);
// From each point to the next. Colour, width and pattern are the item's.
CStoreItem AddPolyline(const CStoreItem& item, const std::vector<CVector3>& points);

// Of one entity: its different points, and its triangles, lines or single points as runs. Made for each call.
bool GetEntityGeometry(const CStoreItem& entity, std::vector<CVector3>* points, std::vector<int>* runs);
bool GetEntityPoint(const CStoreItem& entity, int index, CVector3* point);
// The entities directly below an item, in the order of their creation.
std::vector<CStoreItem> GetEntities(const CStoreItem& item);
