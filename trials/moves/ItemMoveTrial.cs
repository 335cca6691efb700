using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Moves;

/// <summary>A player who never stops moving his things, at home and in raids, while his program is killed now and then. After each move everything is counted.</summary>
public sealed partial class ItemMoveTrial : IDisposable
{
    private const int MovesBetweenRestarts = 200;

    private readonly AssetDatabase _content;
    private readonly Random _random;
    private readonly ItemConfig[] _items;
    private readonly SortedDictionary<string, int> _counts = new(StringComparer.Ordinal);
    private PlayedAccount _account;
    private ItemMoveLedger _ledger;

    /// <summary>The last save, and the ledger that has to be right after this save is loaded.</summary>
    private string _save = "";
    private ItemMoveLedger _saved;
    private int _nextRestart;
    private int _seed;

    public ItemMoveTrial(AssetDatabase content, int seed)
    {
        _content = content;
        _random = new Random(seed);
        _seed = seed;
        _items = [.. content.All.OfType<ItemConfig>().Where(IsForPlayers).OrderBy(item => item.Name, StringComparer.Ordinal)];
        _account = new(content) { Skills = new() { ArmorSlotUnlock = true, GearSlotUnlock = 1, QuickItemSlotUnlock = 1 } };
        _ledger = _saved = new(_account.Rules);
        foreach (var item in _items)
        {
            if (item.ItemType is not (ItemType.Coin or ItemType.Trinket)) Receive(New(item));
        }

        Earn(_account.Wallet.Gold, "gold", 5000);
        Earn(_account.Wallet.Scraps, "scraps", 500);
        Earn(_account.Wallet.HardCurrency, "gems", 500);
        GoHome();
        Save();
        _nextRestart = _random.Next(1, MovesBetweenRestarts);
    }

    public int Moves { get; private set; }
    public int Restarts { get; private set; }
    public int Lost => _ledger.LostUnits;
    public int Doubled => _ledger.DoubledUnits;

    /// <summary>How often each kind of move was made, and some other figures, such as how many upgrades were lost in raids.</summary>
    public IReadOnlyDictionary<string, int> Counts => _counts;

    /// <summary>Makes one move and checks what it has led to. Returns what went wrong, or null.</summary>
    public string? Move()
    {
        var name = _stay == Stay.Home ? MoveAtHome() : MoveInRaid();
        Moves++;
        _counts[name] = _counts.GetValueOrDefault(name) + 1;

        // Runs 0 to 3 ticks, so that the next move often comes before the session has carried out this one.
        for (var ticks = _random.Next(4); ticks > 0; ticks--)
        {
            if (Step() is { } misplaced) return $"Move {Moves}, {name}: {misplaced}.";
        }

        if (_random.Next(40) == 0) Save();
        if (Check(name) is { } fault) return fault;
        if (Moves % MovesBetweenRestarts == 0) _nextRestart = Moves + _random.Next(1, MovesBetweenRestarts);
        if (Moves != _nextRestart) return null;
        Restart();
        return Check($"{name}, and a restart");
    }

    public void Dispose() => _account.Dispose();

    private static bool IsForPlayers(ItemConfig item) =>
        item.ItemType is not (ItemType.Drone or ItemType.Heal or ItemType.Resource) && (item.IsDroppable || item is not WeaponConfig);

    private static InventoryItem New(ItemConfig config) =>
        InventoryItem.FromConfig(config, config.ItemType, Accounts.ItemIdGenerator.Next(), 1);

    /// <summary>Runs one tick, and checks that an item from the stash now lies in the cell where it was put, rotated as the player held it. Returns what is
    /// wrong, or null.</summary>
    private string? Step()
    {
        var put = _account.UnderWay.FirstOrDefault() as AddNewInventoryItemCommand;
        _account.Step();
        if (put is not { InventoryItem: var item }) return null;
        var kept = item.IsRotated ? "kept place and turn" : "kept place";
        _counts[kept] = _counts.GetValueOrDefault(kept) + 1;
        return ItemCounter.In(_account.Frame, put.Owner).Any(IsPutItem)
            ? null : $"{_account.Rules.ConfigOf(item)} doesn't lie at {put.X}, {put.Y}, where it was put";

        bool IsPutItem(InventoryItem other) =>
            (other.Config, other.X, other.Y, other.IsRotated) == (item.Config, put.X, put.Y, item.IsRotated);
    }

    private string? Check(string name)
    {
        if (_account.Refused is [var refused, ..]) return $"Move {Moves}, {name}: {_account.Rules.ConfigOf(refused)} isn't let in.";
        var there = new ItemCounter(_account.Rules);
        there.AddStash(_account.Belongings.Stash);
        if (_stay == Stay.Decided) there.Add(_account.Belongings.LoadoutInfo.Items);
        else there.AddSession(_account);
        return _ledger.FindFault(_account, there) is { } fault ? $"Move {Moves}, {name}: {fault}." : null;
    }

    private void Receive(InventoryItem item)
    {
        Bring(item);
        _account.Belongings.Stash.Keep([item]);
    }

    private void Earn(Resource resource, string name, int amount)
    {
        _ledger.Enter(name, amount);
        resource.Add(amount);
    }

    private void Save()
    {
        _save = _account.Save();
        _saved = _ledger.Copy();
        if (_stay == Stay.Raid) Keep(_saved, [.. _brought, .. OutfitLeft]);
    }

    /// <summary>The player's outfit, which is all that he can't lose.</summary>
    private InventoryItem[] OutfitLeft => [ItemCounter.WornBy(_account)[(int)EquipmentSlotType.Outfit]];

    /// <summary>Removes all items from the ledger but these and those in the stash.</summary>
    private void Keep(ItemMoveLedger ledger, IEnumerable<InventoryItem> items)
    {
        var left = new ItemCounter(_account.Rules);
        left.AddStash(_account.Belongings.Stash);
        left.Add(items);
        ledger.Keep(left);
    }

    private void Restart()
    {
        Restarts++;
        var skills = _account.Skills;
        _account.Dispose();
        _account = new(_content) { Skills = skills };
        _account.Load(_save);
        _ledger = _saved.Copy();
        GoHome();

        // The program was killed during a raid, and the raid ended with it: the player gets back what he had brought.
        if (_account.Raid != null) _account.Settle(RaidEnd.CalledOff);
    }

    private T One<T>(IReadOnlyList<T> all) => all[_random.Next(all.Count)];
}
