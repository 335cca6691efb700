/*
 * Keeps two counts of item units and compares them: those that should exist, built from signed
 * entries with a reason, and those that a frame really holds. Begin enters the frame's first
 * stock, after which callers report each gain or loss through Enter. FindFault then counts the
 * frame anew and checks it against the sums. The same count also looks for faults in the grids and
 * for ids that occur twice.
 */
using System.Runtime.InteropServices;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Items;

/// <summary>How many units of every item there have to be, and why. Gold in purses counts as coins.</summary>
public sealed class ItemLedger(AssetDatabase content)
{
    private readonly Dictionary<AssetGuid, int> _due = [];
    private readonly Dictionary<AssetGuid, int> _found = [];
    private readonly Dictionary<(AssetGuid Item, string Reason), int> _entries = [];
    private readonly HashSet<int> _ids = [];
    private readonly AssetGuid _coin = AssetGuid.Of("coin");

    public IEnumerable<AssetGuid> Items => _due.Keys.OrderBy(NameOf, StringComparer.Ordinal);

    public string NameOf(AssetGuid item) => content.Find<ItemConfig>(item)?.Name ?? "nothing";

    public int Due(AssetGuid item) => _due.GetValueOrDefault(item);

    public int Sum(AssetGuid item, string reason) => _entries.GetValueOrDefault((item, reason));

    /// <summary>
    /// The sign gives the direction: a stack of 3 with sign -1 enters -3. An empty item has a stack
    /// of 0 and so enters nothing, which lets callers pass a default item.
    /// </summary>
    public void Enter(string reason, in InventoryItem item, int sign) => Enter(reason, item.Config.Id, item.StackSize * sign);

    public void Enter(string reason, AssetGuid item, int units)
    {
        if (item.IsNone || units == 0) return;
        // An item stays a key after its sum returns to 0, so FindFault still expects exactly 0 of
        // it.
        CollectionsMarshal.GetValueRefOrAddDefault(_due, item, out _) += units;
        CollectionsMarshal.GetValueRefOrAddDefault(_entries, (item, reason), out _) += units;
    }

    /// <summary>Enters all items that the frame holds now.</summary>
    public void Begin(Frame frame)
    {
        // A fault in the first stock isn't reported here, since the result is dropped.
        Count(frame);
        foreach (var (item, units) in _found) Enter("at first", item, units);
    }

    /// <summary>Compares the frame's items with the ledger, and returns the first fault. Null: there is none.</summary>
    public string? FindFault(Frame frame)
    {
        // Count only adds to the ids. Without this, every item still there from the last count
        // would seem to be a duplicate.
        _ids.Clear();
        var fault = Count(frame);
        foreach (var (item, units) in _due)
        {
            // With 30 units at first and 10 taken out, 20 are due; if 25 are found, the fault
            // reads "25 of 20". Wrong numbers are returned before any fault that Count noticed.
            if (_found.GetValueOrDefault(item) != units) return $"{_found.GetValueOrDefault(item)} of {units} {NameOf(item)} are there";
        }

        foreach (var (item, units) in _found)
        {
            // Zero is skipped because Count makes an entry for coins even if all purses are empty.
            if (units != 0 && !_due.ContainsKey(item)) return $"{units} {NameOf(item)} came from nowhere";
        }

        return fault;
    }

    private string? Count(Frame frame)
    {
        _found.Clear();
        string? fault = null;
        foreach (var entity in frame.Each<Inventory>())
        {
            var inventory = frame.Ref<Inventory>(entity);
            var cells = 0;
            foreach (ref var item in frame.Heap.List(inventory.InventoryItems))
            {
                Add(item);
                cells += item.GetRotateSizeX(frame) * item.GetRotateSizeY(frame);
                if (!inventory.BoundaryCheck(frame, item, item.X, item.Y))
                    fault ??= $"{NameOf(item.Config.Id)} lies outside of the grid of {entity}";
            }

            // The cells are summed item by item, so items that overlap add their shared cells
            // twice, and the sum no longer matches the occupied slots.
            if (fault == null && inventory.GetOccupiedSlots(frame) != cells) fault = $"items lie upon each other in the grid of {entity}";
        }

        foreach (var entity in frame.Each<PlayerCharacter>())
        {
            AddWorn<WeaponSlot>(entity);
            AddWorn<ArmorSlot>(entity);
            AddWorn<DroneSlot>(entity);
            AddWorn<PassiveItemSlot1>(entity);
            AddWorn<PassiveItemSlot2>(entity);
            AddWorn<QuickActionItemSlot1>(entity);
            AddWorn<QuickActionItemSlot2>(entity);
            AddWorn<OutfitSlot>(entity);
        }

        foreach (var entity in frame.Each<Pickable>()) Add(frame.Ref<Pickable>(entity).InventoryItem);
        foreach (var entity in frame.Each<PlayerLink>())
            CollectionsMarshal.GetValueRefOrAddDefault(_found, _coin, out _) += frame.Ref<PlayerLink>(entity).Gold;
        return fault;

        void AddWorn<T>(EntityHandle entity) where T : unmanaged, IEquipmentSlot<T>
        {
            if (frame.Has<T>(entity)) Add(T.ItemOf(ref frame.Ref<T>(entity)));
        }

        void Add(in InventoryItem item)
        {
            if (item.IsNull()) return;
            CollectionsMarshal.GetValueRefOrAddDefault(_found, item.Config.Id, out _) += item.StackSize;
            // The ids are shared by grids, worn slots and pickables, so a copy is noticed wherever
            // it lies.
            if (!_ids.Add(item.InstanceId)) fault ??= $"two items have the id {item.InstanceId}; one is {NameOf(item.Config.Id)}";
        }
    }
}
