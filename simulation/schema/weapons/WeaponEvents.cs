namespace Draskel.Simulation;

/// An entity does something that the client shows with the effect of this name.
[Event(5)] public partial class EventEntityAction { public EntityHandle Entity; public string Description = ""; }

/// A weapon went into a character's hands.
[Event(119)] public partial class EventWeaponEquipped { public EntityHandle owner; public Weapon Weapon; }

/// A weapon left its character's hands.
[Event(120)] public partial class EventWeaponUnequipped { public EntityHandle owner; public Weapon Weapon; }

/// A weapon is wound up: the shot follows.
[Event(130)] public partial class EventWeaponAnticipation { public Weapon Weapon; public EntityHandle Source; }

/// A weapon fired, once for every shot of a burst.
[Event(131)] public partial class EventWeaponAction { public Weapon Weapon; public EntityHandle Source; }

/// A weapon is too hot to fire.
[Event(132)] public partial class EventWeaponOverheatingStarted { public Weapon Weapon; public EntityHandle Source; }

/// A weapon cooled down a little, in every tick.
[Event(133)] public partial class EventWeaponOverheatingProgressed { public Weapon Weapon; public EntityHandle Source; }

/// A weapon is cool again. Its reload follows.
[Event(134)] public partial class EventWeaponOverheatingEnded { public Weapon Weapon; public EntityHandle Source; }

/// A weapon gathered one more charge. `NormalizedCharge` goes up to 1.
[Event(135)]
public partial class EventWeaponChargeChanged
{
    public Weapon Weapon;
    public EntityHandle Source;
    public Fixed NormalizedCharge;
}

/// A reload begins.
[Event(136)] public partial class EventWeaponReloadingStarted { public Weapon Weapon; public EntityHandle Source; }

/// A reload went on, in every tick.
[Event(137)] public partial class EventWeaponReloadingProgressed { public Weapon Weapon; public EntityHandle Source; }

/// A weapon is loaded again.
[Event(138)] public partial class EventWeaponReloadingEnded { public Weapon Weapon; public EntityHandle Source; }

/// A ray left a weapon. `hit` is where it ended.
[Event(139)] public partial class EventWeaponHitScanFired { public EntityHandle Source; public FixedVector3 origin; public PhysicsHit hit; }

/// A ray met a wall, a shield or a body, hurt or not.
[Event(140)] public partial class EventWeaponHitScanHit { public EntityHandle Source; public PhysicsHit HitInfo; }

/// A weapon sent off a projectile.
[Event(141)]
public partial class EventWeaponProjectileFired
{
    public EntityHandle Source;
    public FixedVector3 origin;
    public EntityHandle ProjectileEntity;
    public Projectile Projectile;
}

/// A weapon that strikes a whole area went off.
[Event(142)] public partial class EventWeaponAreaOfEffectFired { public EntityHandle Source; public FixedVector3 origin; }

/// A weapon that strikes a whole area hit a target or its shield. Raised twice for a target with health.
[Event(143)] public partial class EventWeaponAreaOfEffectHit { public EntityHandle Source; public PhysicsHit HitInfo; }
