/*
 * Does the arithmetic on three floats that positions and directions need. The compound operators
 * build the whole new value from the old fields before they assign it, so a vector may be its own
 * operand. Lengths and distances come from Dot, and Cross passes its result through Normalize.
 * What counts as zero is left to IsZero throughout.
 */
#pragma once

#include <cmath>

#include "qo_lib/util.h"

namespace qo_lib {

// A position or direction. Lengths and differences below 0.000001 count as zero.
class QoVertex3 {
public:
    QoVertex3() = default;
    QoVertex3(float valueX, float valueY, float valueZ) : x(valueX), y(valueY), z(valueZ) {}

    // Callers that step through the pointer depend on x, y and z staying next to each other in
    // this order.
    operator float*() { return &x; }
    operator const float*() const { return &x; }
    float& operator[](int index) { return index == 0 ? x : index == 1 ? y : z; }
    const float& operator[](int index) const { return index == 0 ? x : index == 1 ? y : z; }

    float Modulus() const { return std::sqrt(Dot(*this)); }
    void Normalize();  // the zero vector becomes the unit diagonal
    float Dot(const QoVertex3& other) const { return x * other.x + y * other.y + z * other.z; }
    QoVertex3 Cross(const QoVertex3& other) const;  // normalised

    float DistanceSq(const QoVertex3& other) const { return DistanceSq(other.x, other.y, other.z); }
    float DistanceSq(float otherX, float otherY, float otherZ) const;
    float Distance(const QoVertex3& other) const { return std::sqrt(DistanceSq(other)); }
    float Distance(float otherX, float otherY, float otherZ) const {
        return std::sqrt(DistanceSq(otherX, otherY, otherZ));
    }

    QoVertex3& operator+=(const QoVertex3& other) { return *this = {x + other.x, y + other.y, z + other.z}; }
    QoVertex3& operator-=(const QoVertex3& other) { return *this = {x - other.x, y - other.y, z - other.z}; }
    QoVertex3& operator*=(float factor) { return *this = {x * factor, y * factor, z * factor}; }
    QoVertex3& operator/=(float divisor) {  // does nothing for zero
        if (!IsZero(divisor)) *this = {x / divisor, y / divisor, z / divisor};
        return *this;
    }

    // The tolerance applies to each axis by itself, so equality doesn't carry over: 0, 0.0000008
    // and 0.0000016 on one axis are equal as neighbours, but the first and the last differ.
    bool operator==(const QoVertex3& other) const {
        return IsZero(x - other.x) && IsZero(y - other.y) && IsZero(z - other.z);
    }
    // Without this, != would compare the addresses of the floats.
    bool operator!=(const QoVertex3& other) const { return !(*this == other); }

    float x = 0;
    float y = 0;
    float z = 0;
};

inline void QoVertex3::Normalize() {
    // One divided by the root of three, so that the three squares add up to 1.
    constexpr float kDiagonal = 0.5773502f;
    const float length = Modulus();
    if (IsZero(length)) {
        *this = {kDiagonal, kDiagonal, kDiagonal};
    } else {
        *this /= length;
    }
}

// (1, 0, 0) and (0, 1, 0) give (0, 0, 1). Parallel vectors have a zero product, so they give the
// diagonal from Normalize, not zero.
inline QoVertex3 QoVertex3::Cross(const QoVertex3& other) const {
    QoVertex3 product(y * other.z - other.y * z, z * other.x - other.z * x, x * other.y - other.x * y);
    product.Normalize();
    return product;
}

inline float QoVertex3::DistanceSq(float otherX, float otherY, float otherZ) const {
    const QoVertex3 difference(x - otherX, y - otherY, z - otherZ);
    return difference.Dot(difference);
}

}  // namespace qo_lib
