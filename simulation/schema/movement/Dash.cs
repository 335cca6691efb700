namespace Draskel.Simulation;

/// <summary>Lets a character dash out of danger. Each dash costs a charge.</summary>
[Component]
public partial struct Dash
{
    public int CurrentCharges;
    [Allowed(0, 100)] public int MaxCharges;
    [WithoutRule] public Bool32 CooldownOn;
    public Bool32 IsDashing;
    [Allowed(0, 3600)] public Fixed CooldownDash;       // seconds for one charge
    [Allowed(0, 10)] public Fixed DurationDash;
    [Allowed(0, 100)] public Fixed SpeedDash;
    public Fixed TimeCooldownDash;   // seconds left until the next charge
    public Fixed TimeDash;           // seconds left
    public FixedVector3 DirectionDash;
}

/// <summary>A character begins to dash.</summary>
[Signal] public interface ISignalOnDashStarted { void OnDashStarted(Frame frame, EntityHandle source); }

/// <summary>A character tried to dash in vain: it has no charge, is dashing already, or is down or dead.</summary>
[Event(40)] public partial class EventDashAttempted { public EntityHandle Source; }

/// <summary>A character begins to dash.</summary>
[Event(41)] public partial class EventDashStarted { public EntityHandle Source; }

/// <summary>A dash is over.</summary>
[Event(42)] public partial class EventDashEnded { public EntityHandle Source; }

/// <summary>The next charge is nearer. <c>Progress</c> falls from 1 to 0.</summary>
[Event(43)] public partial class EventDashCooldownUpdate { public EntityHandle Source; public Fixed Progress; }

/// <summary>A charge came back.</summary>
[Event(44)] public partial class EventDashChargeRecovered { public EntityHandle Source; }
