#pragma once

namespace warren {

class KindRule;

// The builder's rules for components. They also apply to derived components.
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
