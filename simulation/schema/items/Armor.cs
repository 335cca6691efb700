namespace Draskel.Simulation;

/// The state of a piece of armour.
[Record(Seed = 307)]
public partial struct Armor
{
    public ushort Level;
    private readonly short _gap;
    public int EffectLastOccurrenceFrameNumber;        // a tick of `frame.Clock`
    public int HealthRegenLastOccurrenceFrameNumber;   // a tick of `frame.Clock`
    public int LastTriggerFrameNumber;                 // a tick of `frame.Clock`
    public Bool32 HasBeenTriggered;                    // its effect comes once
    public Bool32 IsInitialized;                       // was put on
    public AssetRefArmorConfig Config;
    public EntityHandle Source;                        // the character that wears it
}

[AssetReference(typeof(ArmorConfig), Seed = 101)] public partial struct AssetRefArmorConfig;

/// Armour went into a character's slot.
[Signal] public interface ISignalOnArmorEquipped { void OnArmorEquipped(Frame frame, EntityHandle owner, ref Armor armor); }

/// Armour is about to leave its slot for the backpack.
[Signal] public interface ISignalOnArmorUnequipped { void OnArmorUnequipped(Frame frame, EntityHandle owner, ref Armor armor); }

/// Armour went into a character's slot.
[Event(122)] public partial class EventArmorEquipped { public EntityHandle owner; public Armor Armor; }

/// Armour left its slot.
[Event(123)] public partial class EventArmorUnequipped { public EntityHandle owner; public Armor Armor; }

/// An armour's effect went off.
[Event(144)] public partial class EventArmorEffectTriggered { public EntityHandle Owner; public AssetGuid Config; public Armor Armor; }

/// An armour's effect created an entity.
[Event(145)]
public partial class EventArmorSubEntitySpawned
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public Armor Armor;
    public EntityHandle SubEntity;
}
