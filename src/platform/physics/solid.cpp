#include "platform/physics/solid.h"

#include <BulletCollision/CollisionShapes/btConvexInternalShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btSubSimplexConvexCast.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include "platform/physics/bullet_types.inl"

namespace kv {
namespace {

// A Solid as Bullet sees it: the arms are its core, and the radius its margin. Unlike Bullet's own
// shapes it bears the shear and the mirroring that a chain of scaled bones brings.
class SolidShape final : public btConvexInternalShape {
public:
    explicit SolidShape(const Solid& shown) : solid(shown) {
        m_shapeType = CUSTOM_CONVEX_SHAPE_TYPE;
        m_collisionMargin = solid.radius;
    }

    btVector3 localGetSupportingVertexWithoutMargin(const btVector3& direction) const override {
        Vector3 corner;
        for (const Vector3& arm : solid.arms) corner += Dot(arm, FromBullet(direction)) < 0.f ? -arm : arm;
        return ToBullet(corner);
    }
    void batchedUnitVectorGetSupportingVertexWithoutMargin(const btVector3* directions, btVector3* corners, int count) const override {
        for (int i = 0; i < count; ++i) corners[i] = localGetSupportingVertexWithoutMargin(directions[i]);
    }
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
    const char* getName() const override { return "Solid"; }

private:
    const Solid& solid;
};

btTransform At(Vector3 place) { return btTransform(btMatrix3x3::getIdentity(), ToBullet(place)); }

}  // namespace

bool Solid::Touches(const Solid& other) const {
    const SolidShape own(*this), theirs(other);
    btGjkEpaSolver2::sResults gap;
    if (!btGjkEpaSolver2::Distance(&own, At(center), &theirs, At(other.center), ToBullet(center - other.center), gap)) {
        return true;  // the cores themselves overlap
    }
    return gap.distance <= radius + other.radius;
}

std::optional<Solid::Hit> Solid::HitBy(Vector3 from, Vector3 to) const {
    const Solid point;
    const SolidShape tip(point), own(*this);
    btVoronoiSimplexSolver simplex;
    btConvexCast::CastResult result;
    btSubsimplexConvexCast cast(&tip, &own, &simplex);
    if (!cast.calcTimeOfImpact(At(from), At(to), At(center), At(center), result)) return std::nullopt;
    if (result.m_fraction <= 0.f || result.m_fraction > 1.f) return std::nullopt;
    return Hit{result.m_fraction, FromBullet(result.m_normal)};
}

}  // namespace kv
