// How cameras move. Nothing here changes a view.
#pragma once

#include "libs/geometry/ViewCamera.h"

// Where a pointer touches a ball that fills the view; outside of it, the point on its rim.
CVector3 TrackballPoint(const CVector3& viewPoint);
// The turn that follows the pointer from one point of the ball to another: its axis in view coordinates, as long as the
// angle in radians. No turn where the points lie in one line with the centre.
CVector3 TrackballTurn(const CVector3& from, const CVector3& to, float pointerWay);
// Everything comes nearer by the factor, and the point stays where it is in the window.
CViewCamera ZoomAbout(const CViewCamera& camera, const CVector3& point, float factor);
// Between two cameras, at a share from 0 to 1: it turns on the short way.
CViewCamera MixCameras(const CViewCamera& from, const CViewCamera& to, float share);
// Looks at the same target from a side. view: 1 front, 2 back, 3 left, 4 right, 5 top, 6 bottom, 7 isometric.
CViewCamera GetStandardView(const CViewCamera& camera, int view);
