namespace Draskel.Simulation;

/// <summary>An entity does something that players should notice. The client shows <c>Description</c> above the entity.</summary>
[Event(5)] public partial class EventEntityAction { public EntityHandle Entity; public string Description = ""; }

/// <summary>A weapon went into a character's hands.</summary>
[Event(119)] public partial class EventWeaponEquipped { public EntityHandle Owner; public Weapon Weapon; }

/// <summary>A weapon left its character's hands. Not raised if the weapon goes into the backpack because another one takes its place.</summary>
[Event(120)] public partial class EventWeaponUnequipped { public EntityHandle Owner; public Weapon Weapon; }

/// <summary>A weapon begins to wind up. The shot follows.</summary>
[Event(130)] public partial class EventWeaponAnticipation { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A weapon fired, once for every shot of a burst.</summary>
[Event(131)] public partial class EventWeaponAction { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A weapon is too hot to fire.</summary>
[Event(132)] public partial class EventWeaponOverheatingStarted { public Weapon Weapon; public EntityHandle Source; }

/// <summary>An overheated weapon rests. Raised in every tick of that time.</summary>
[Event(133)] public partial class EventWeaponOverheatingProgressed { public Weapon Weapon; public EntityHandle Source; }

/// <summary>An overheated weapon has rested for long enough. Its reload follows, unless an item loads it at once.</summary>
[Event(134)] public partial class EventWeaponOverheatingEnded { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A weapon gathered one more shot for its charge, or lost the whole charge. <c>NormalizedCharge</c>: from 0 to 1.</summary>
[Event(135)]
public partial class EventWeaponChargeChanged
{
    public Weapon Weapon;
    public EntityHandle Source;
    public Fixed NormalizedCharge;
}

/// <summary>A reload begins.</summary>
[Event(136)] public partial class EventWeaponReloadingStarted { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A weapon is being reloaded. Raised in every tick of the reload.</summary>
[Event(137)] public partial class EventWeaponReloadingProgressed { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A reload is over, or was interrupted.</summary>
[Event(138)] public partial class EventWeaponReloadingEnded { public Weapon Weapon; public EntityHandle Source; }

/// <summary>A ray left a weapon. <c>Hit</c> is where it ended.</summary>
[Event(139)] public partial class EventWeaponHitScanFired { public EntityHandle Source; public FixedVector3 Origin; public PhysicsHit Hit; }

/// <summary>A ray met a wall, a shield or a body. Also raised if this did no damage, for example because the body is a mate's.</summary>
[Event(140)] public partial class EventWeaponHitScanHit { public EntityHandle Source; public PhysicsHit HitInfo; }

/// <summary>A weapon sent off a projectile.</summary>
[Event(141)]
public partial class EventWeaponProjectileFired
{
    public EntityHandle Source;
    public FixedVector3 Origin;
    public EntityHandle ProjectileEntity;
    public Projectile Projectile;
}

/// <summary>A weapon that strikes a whole area fired.</summary>
[Event(142)] public partial class EventWeaponAreaOfEffectFired { public EntityHandle Source; public FixedVector3 Origin; }

/// <summary>A weapon that strikes a whole area hit a target or its shield. Raised twice for a target with health.</summary>
[Event(143)] public partial class EventWeaponAreaOfEffectHit { public EntityHandle Source; public PhysicsHit HitInfo; }
