/*
 * Declares the data of a small farming game, which other tests fill, dump, record and compare.
 * Attributes mark what each type is: record, component, globals, event, signal or command. Seeding
 * recurs in several of them, so a change to it reaches the component, the signal, an event and the
 * command alike.
 */
using System.Runtime.CompilerServices;

namespace Draskel.Lockstep.Tests;

// A small schema with a field of every kind.

public enum Crop { None = 0, Wheat = 3, Corn = 4 }

[AssetFolder("fields")]
public sealed class FieldConfig : Asset;

[AssetReference(typeof(FieldConfig), Seed = 101)]
public partial struct AssetRefFieldConfig;

[Record(Seed = 521)]
public partial struct Seeding
{
    public short Depth;
    public ushort Rows;
    public Crop Crop;
    public Fixed Distance;
}

[Record(Seed = 307)]
public partial struct Basket
{
    public int ItemsOld;
    public HeapList<int> Items;
}

[InlineArray(2)]
public struct Owners
{
    /// <summary>
    /// InlineArray(2) repeats this one field twice, so there are the owners [0] and [1] and no room
    /// for a third.
    /// </summary>
    private QString128 _owner;
}

[Component]
public partial struct Field
{
    public short Furrows;
    /// <summary>
    /// Furrows fills two bytes, but Crop is an int enum and starts at a multiple of four. This
    /// field names the two bytes between them.
    /// </summary>
    private readonly short _gap;
    public Crop Crop;
    public Bool32 IsFenced;
    public PlayerHandle Farmer;
    /// <summary>
    /// The entries lie in the frame's heap and are reached through Heap.List, so the component
    /// itself keeps a fixed size.
    /// </summary>
    public HeapList<Seeding> Seedings;
    public HeapDictionary<EntityHandle, Fixed> Harvests;
    public EntityHandle Scarecrow;
    public AssetRefFieldConfig Config;
    public Fixed Area;
    public FixedVector2 Size;
    public FixedVector3 Gate;
    public FixedQuaternion Slope;
    public Seeding Latest;
    public QString64 Name;
    public Owners Owners;

    [NotInPrototype]
    public HeapList<EntityHandle> Visitors;
    private readonly int _gap2;
}

[Component(Singleton = true)]
public partial struct Barn;

[Component]
public partial struct Well
{
    [Most(50_000)] public int Depth;
}

[Globals]
public partial struct FarmGlobals
{
    public int Season;
    public HeapList<int> Prices;
    public Fixed Rain;
}

[Event(0)]
public partial class EventHarvested
{
    public Seeding Seeding;
    public Bool32 IsDry;
    public string Song = "";
}

[Event(1, Synced = true)]
public partial class EventSeasonChanged
{
    public int Season;
}

[Event(6)]
public partial class EventFestival;

[Event(200, Silent = true)]
public partial class EventForgotten;

[Signal]
public interface ISignalOnRain
{
    /// <summary>
    /// Since litres is passed by ref, a handler can change the number that the sender goes on with.
    /// </summary>
    void OnRain(Frame frame, Seeding seeding, ref int litres);
}

[Command(3, Sender.Anybody)]
public partial class PlantCommand
{
    public Crop Crop;
    public Seeding Seeding;
    public string Song = "";
    public AssetRefFieldConfig Config;
}

public static class SeedingStream
{
    /// <summary>
    /// The order of these calls is the order in the stream, so both ends must agree on it.
    /// </summary>
    public static void Serialize(this BitStream stream, ref Seeding seeding)
    {
        stream.Serialize(ref seeding.Depth);
        stream.Serialize(ref seeding.Rows);
    }
}
