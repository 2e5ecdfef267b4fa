#pragma once

namespace warren {

class KindRule;

// What the builder must know of each component class, such as where its objects can be placed. The rule of a class also
// applies to classes that are derived from it.
namespace ComponentRules {

const KindRule& Entity();
const KindRule& Enemy();
const KindRule& Skeleton();
const KindRule& Engine();
const KindRule& River();
const KindRule& Piston();
const KindRule& RotatingSaw();
const KindRule& RotationalMovement();
const KindRule& PositionalMovement();
const KindRule& Toggle();
const KindRule& SpikesToggle();
const KindRule& ToggleEngine();
const KindRule& Freezable();
const KindRule& Charmable();
const KindRule& Ground();
const KindRule& GroundLinkable();
const KindRule& Hole();
const KindRule& Portal();
const KindRule& PortalWall();
const KindRule& Switch();
const KindRule& Container();
const KindRule& Explosion();
const KindRule& Character();

} // namespace ComponentRules

} // namespace warren
