namespace Draskel.Simulation;

/// <summary>One hit, on its way from what dealt it to the rules that apply it.</summary>
[Record(Seed = 331), NotInPrototype]
public partial struct DamageInfo
{
    public Element Element;
    public ElementColor ElementColor;
    public Heaviness Heaviness;
    public int Value;                   // rules may change it before it is applied
    public Bool32 IsCritical;
    public Bool32 IsDirectDamage;       // can't be dodged, and also hurts characters that dash or were just hit
    public Bool32 IsSecondary;          // for display only
    public EntityHandle Source;
    public EntityHandle Target;
    private readonly int _gap;
    public Fixed CriticalHitDamageMultiplier;
    public Fixed LifeStealPercentage;   // of the damage, given to the source as health
    public FixedVector3 Position;
}

public enum Element { Neutral, Fire, Ice, Poison, Electricity }

/// <summary>The colour of the numbers that fly up from a hit.</summary>
public enum ElementColor { None, White, Black, Red, Green, Blue, Cyan, Magenta, Yellow, Orange, Purple, Pink, Brown }

/// <summary>How strongly a hit is shown.</summary>
public enum Heaviness { Light, Medium, Heavy }

/// <summary>Something deals damage. Each handler gets its own copy, without the changes of other handlers.</summary>
[Signal] public interface ISignalOnDamage { void OnDamage(Frame frame, DamageInfo damageInfo); }

/// <summary>A hit hurt an entity. <c>DamageInfo</c> has the final damage, which may be more than the health that was left.</summary>
[Event(50)] public partial class EventDamaged { public DamageInfo DamageInfo; public Bool32 IsArmorHit; }
