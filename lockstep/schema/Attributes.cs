namespace Draskel.Lockstep;

/// <summary>A record that entities carry. The struct has to be partial, with public fields and no gaps between them.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class ComponentAttribute : Attribute
{
    /// <summary>At most one entity of a frame carries it.</summary>
    public bool Singleton { get; set; }

    /// <summary>The seed of the record's hash. Zero: the next free prime in the order of names.</summary>
    public int Seed { get; set; }

    /// <summary>The framework's own components have fixed numbers, below those of every game. Games leave it alone.</summary>
    public int FrameworkIndex { get; set; } = -1;
}

/// <summary>A record inside components, lists, signals and events. The same rules as for components hold.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute
{
    public int Seed { get; set; }
}

/// <summary>The block of values that every frame holds once.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class GlobalsAttribute : Attribute;

/// <summary>A notice from the raid to the program that shows it. The number is part of its identity.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class EventAttribute(int id) : Attribute
{
    public int Id { get; } = id;

    /// <summary>Only verified frames raise it.</summary>
    public bool Synced { get; set; }

    /// <summary>Declared for its number only: no code raises it, so it gets no raise operation.</summary>
    public bool Silent { get; set; }
}

/// <summary>A wish of a player that travels to every peer. Its fields travel in the order in which they are declared.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CommandAttribute(int number, Sender sender) : Attribute
{
    public int Number { get; } = number;
    public Sender Sender { get; } = sender;
}

/// <summary>A notice between systems: the interface's one method takes the frame first. Frames get a raise operation of the same name.</summary>
[AttributeUsage(AttributeTargets.Interface)]
public sealed class SignalAttribute : Attribute;

/// <summary>Names one asset of a kind: <c>[AssetReference(typeof(ItemConfig))] public partial struct AssetRefItemConfig;</c></summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class AssetReferenceAttribute(Type asset) : Attribute
{
    public Type Asset { get; } = asset;

    public int Seed { get; set; }
}

/// <summary>Designers don't describe the field, the whole record, or what this class adds to an asset.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Struct | AttributeTargets.Class)]
public sealed class NotInPrototypeAttribute : Attribute;

/// <summary>A frame from another machine is refused when this number is further from zero, or this list longer: all machines would go through it
/// in every tick. Lists without it hold no more than <c>FrameCheck.MostItems</c>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MostAttribute(int most) : Attribute
{
    public int Most { get; } = most;
}
