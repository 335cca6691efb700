namespace Draskel.Lockstep;

/// <summary>Marks a component: a struct that entities can have. It has to be partial, and its fields have to be public. Private fields called <c>_gap</c> fill
/// the gaps between them.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class ComponentAttribute : Attribute
{
    /// <summary>At most one entity of a frame carries it.</summary>
    public bool Singleton { get; set; }

    /// <summary>The seed of the record's hash. Zero: a prime number that depends on the component's place in the order of names.</summary>
    public int Seed { get; set; }

    /// <summary>The fixed number of a component that belongs to the framework. It is below those of every game's components. Games don't set it.</summary>
    public int FrameworkIndex { get; set; } = -1;
}

/// <summary>Marks a struct that components, lists, signals and events can contain. It has to be written like a component.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute
{
    public int Seed { get; set; }
}

/// <summary>The block of values that every frame holds once.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class GlobalsAttribute : Attribute;

/// <summary>Marks an event, by which the simulation notifies the client of something that happened. <c>id</c>: its number, which no other event may
/// have.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class EventAttribute(int id) : Attribute
{
    public int Id { get; } = id;

    /// <summary>True: only verified ticks raise the event, never predicted ones.</summary>
    public bool Synced { get; set; }

    /// <summary>True: no code raises the event, so no method for that is generated. The declaration only keeps other events from taking its number.</summary>
    public bool Silent { get; set; }
}

/// <summary>Marks a command: an action of a player that is sent to every peer. Its fields are sent in the order in which they are declared.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CommandAttribute(int number, Sender sender) : Attribute
{
    public int Number { get; } = number;
    public Sender Sender { get; } = sender;
}

/// <summary>Marks a signal, by which systems notify each other. The interface has one method, whose first parameter is the frame. <c>frame.Signals</c> gets a
/// method of the same name, which raises the signal.</summary>
[AttributeUsage(AttributeTargets.Interface)]
public sealed class SignalAttribute : Attribute;

/// <summary>Marks a struct that refers to an asset of one class: <c>[AssetReference(typeof(ItemConfig))] public partial struct
/// AssetRefItemConfig;</c></summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class AssetReferenceAttribute(Type asset) : Attribute
{
    public Type Asset { get; } = asset;

    public int Seed { get; set; }
}

/// <summary>Designers can't write this field. On a struct: designers can't describe it at all. On a class: they can't write the fields that it adds to its base
/// class.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Struct | AttributeTargets.Class)]
public sealed class NotInPrototypeAttribute : Attribute;

/// <summary>The greatest distance from zero of a number, or the greatest length of a list. Frames from other machines with more are refused, since they could
/// hold up every tick. Lists without this attribute can have <c>FrameValidator.MostItems</c> items.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MostAttribute(int most) : Attribute
{
    public int Most { get; } = most;
}
