namespace Draskel.Simulation;

/// <summary>What enemies may carry.</summary>
[Record, NotInPrototype]
public partial struct LootTable
{
    public HeapList<LootTableEntry> Entries;
}

[Record, NotInPrototype]
public partial struct LootTableEntry
{
    [Allowed(0, 1000000)] public Fixed Weight;
    public InventoryItem Item;
}
