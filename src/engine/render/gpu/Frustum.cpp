/*
 * Finds the six planes as sums and differences of the matrix's rows, since clip space shows what
 * lies between -w and w on each axis.
 */
#include "engine/render/gpu/Frustum.h"

Frustum::Frustum(const Matrix4& m, float margin)
{
    Vector4 w(m[0][3], m[1][3], m[2][3], m[3][3]);
    for (int axis = 0; axis < 3; ++axis) {
        Vector4 row(m[0][axis], m[1][axis], m[2][axis], m[3][axis]);
        _sides[size_t(axis) * 2] = w + row + Vector4(0, 0, 0, margin);
        _sides[size_t(axis) * 2 + 1] = w - row + Vector4(0, 0, 0, margin);
    }
}
