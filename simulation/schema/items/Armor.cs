namespace Draskel.Simulation;

/// <summary>The state of a piece of armour.</summary>
[Record(Seed = 307)]
public partial struct Armor
{
    public ushort Level;
    private readonly short _gap;
    public int EffectLastOccurrenceFrameNumber;        // a tick of `frame.Clock`
    public int HealthRegenLastOccurrenceFrameNumber;   // a tick of `frame.Clock`
    public int LastTriggerFrameNumber;                 // a tick of `frame.Clock`
    public Bool32 HasBeenTriggered;                    // its effect comes after `EffectDelay`
    public Bool32 IsInitialized;                       // was put on
    public AssetRefArmorConfig Config;
    public EntityHandle Source;                        // the character that wears it
}

[AssetReference(typeof(ArmorConfig), Seed = 101)] public partial struct AssetRefArmorConfig;

/// <summary>Armour went into a character's slot.</summary>
[Signal] public interface ISignalOnArmorEquipped { void OnArmorEquipped(Frame frame, EntityHandle owner, ref Armor armor); }

/// <summary>Armour went from its slot into a grid.</summary>
[Signal] public interface ISignalOnArmorUnequipped { void OnArmorUnequipped(Frame frame, EntityHandle owner, ref Armor armor); }

/// <summary>Armour went into a character's slot.</summary>
[Event(122)] public partial class EventArmorEquipped { public EntityHandle Owner; public Armor Armor; }

/// <summary>Armour left its slot.</summary>
[Event(123)] public partial class EventArmorUnequipped { public EntityHandle Owner; public Armor Armor; }

/// <summary>An armour took effect.</summary>
[Event(144)] public partial class EventArmorEffectTriggered { public EntityHandle Owner; public AssetGuid Config; public Armor Armor; }

/// <summary>An armour's effect created an entity.</summary>
[Event(145)]
public partial class EventArmorSubEntitySpawned
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public Armor Armor;
    public EntityHandle SubEntity;
}
