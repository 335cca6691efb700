namespace Draskel.Lockstep;

/// A record that entities carry. The struct has to be partial, with public fields and no gaps between them.
[AttributeUsage(AttributeTargets.Struct)]
public sealed class ComponentAttribute : Attribute
{
    /// At most one entity of a frame carries it.
    public bool Singleton { get; set; }

    /// The seed of the record's hash. Zero: the next free prime in the order of names.
    public int Seed { get; set; }

    /// The framework's own components have fixed numbers, below those of every game. Games leave it alone.
    public int FrameworkIndex { get; set; } = -1;
}

/// A record inside components, lists, signals and events. The same rules as for components hold.
[AttributeUsage(AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute
{
    public int Seed { get; set; }
}

/// The block of values that every frame holds once.
[AttributeUsage(AttributeTargets.Struct)]
public sealed class GlobalsAttribute : Attribute;

/// A notice from the raid to the program that shows it. The number is part of its identity.
[AttributeUsage(AttributeTargets.Class)]
public sealed class EventAttribute(int id) : Attribute
{
    public int Id { get; } = id;

    /// Only verified frames raise it.
    public bool Synced { get; set; }

    /// Declared for its number only: no code raises it, so it gets no raise operation.
    public bool Silent { get; set; }
}

/// A wish of a player that travels to every peer. Its fields travel in the order in which they are declared.
[AttributeUsage(AttributeTargets.Class)]
public sealed class CommandAttribute(int number, Sender sender) : Attribute
{
    public int Number { get; } = number;
    public Sender Sender { get; } = sender;
}

/// A notice between systems: the interface's one method takes the frame first. Frames get a raise operation of the same name.
[AttributeUsage(AttributeTargets.Interface)]
public sealed class SignalAttribute : Attribute;

/// Names one asset of a kind: `[AssetReference(typeof(ItemConfig))] public partial struct AssetRefItemConfig;`
[AttributeUsage(AttributeTargets.Struct)]
public sealed class AssetReferenceAttribute(Type asset) : Attribute
{
    public Type Asset { get; } = asset;

    public int Seed { get; set; }
}

/// Designers don't describe the field, the whole record, or what this class adds to an asset.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Struct | AttributeTargets.Class)]
public sealed class NotInPrototypeAttribute : Attribute;

/// A frame from another machine is refused when this number is further from zero, or this list longer: all machines would go through it
/// in every tick. Lists without it hold no more than `FrameCheck.MostItems`.
[AttributeUsage(AttributeTargets.Field)]
public sealed class MostAttribute(int most) : Attribute
{
    public int Most { get; } = most;
}
