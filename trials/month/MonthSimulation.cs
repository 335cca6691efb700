using System.Text.Json;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Raids;

namespace Draskel.Trials.Month;

/// <summary>Plays the game as a sensible player would who comes back every evening. The results of his raids are drawn from those of raids that were really
/// played (<c>RaidResultPool</c>). Everything between the raids goes by the rules of the game.</summary>
public sealed partial class MonthSimulation
{
    private static readonly TimeSpan BetweenRaids = TimeSpan.FromMinutes(3);

    private readonly AssetDatabase _assets;
    private readonly RaidResultPool _raids;
    private readonly SimulatedAccount _account;
    private readonly PlayData[] _maps;
    private readonly Dictionary<string, int> _goldFrom = new() { ["raids"] = 0, ["missions"] = 0, ["pass"] = 0, ["free"] = 0 };
    private readonly List<int> _mapsOpenedOnDay = [];
    private readonly List<string> _bought = [];
    private readonly double _skill;
    private readonly int _raidsADay;
    private string? _source;
    private int _day, _daysWithNothingToBuy, _daysWithoutWeapon, _unpaid, _lost, _searches;
    private bool _couldBuy;

    public MonthSimulation(AssetDatabase assets, StartContent start, RaidResultPool raids, int seed, int raidsADay, double skill)
    {
        _assets = assets;
        _raids = raids;
        _raidsADay = raidsADay;
        _skill = skill;
        _account = new(assets, seed);
        _maps = [.. start.Raids.Select(name => assets.Find<PlayData>(name)!)];
        _account.Stash.AddInventoryItems(start.StarterItems.Select(name => ItemDatabase.Make(assets.Find<ItemConfig>(name)!)));
        _account.Wallet.Gold.Moved += (_, asked, _) =>
        {
            if (asked > 0 && _source != null) _goldFrom[_source] += asked;
        };
        Seed = seed;
    }

    public int Seed { get; }
    public IReadOnlyList<string> Complaints => _account.Complaints;
    public int DaysWithNothingToBuy => _daysWithNothingToBuy;
    public IReadOnlyList<int> MapsOpenedOnDay => _mapsOpenedOnDay;
    public IReadOnlyDictionary<string, int> GoldFrom => _goldFrom;

    /// <summary>The share of the gold for all upgrades that is still to be spent.</summary>
    public double UpgradesLeft
    {
        get
        {
            var upgrades = _account.Skills.All.SelectMany(tree => tree.All).Select(upgrade => upgrade.UpgradeLink).ToArray();
            return GoldOf(upgrades, upgrade => upgrade.CurrentLevel) / (double)GoldOf(upgrades, _ => 0);

            static int GoldOf(IEnumerable<SkillTreeUpgrade> upgrades, Func<SkillTreeUpgrade, int> done) =>
                upgrades.Sum(upgrade => upgrade.Steps.Skip(done(upgrade)).Sum(step => step.Price.Sum(cost => cost.Amount)));
        }
    }

    /// <summary>Plays a day, and returns in one line what happened.</summary>
    public string PlayDay()
    {
        _day++;
        _couldBuy = false;
        var hadWeapon = _raidsADay == 0;
        _bought.Clear();
        Visit();
        if (_raidsADay == 0) OnlyCollect();
        for (var i = 0; i < _raidsADay; i++)
        {
            hadWeapon |= PlayRaid();
            _account.Wait(BetweenRaids);
            Visit();
        }

        if (!_couldBuy) _daysWithNothingToBuy++;
        if (!hadWeapon) _daysWithoutWeapon++;
        var line = $"day {_day,2}  level {_account.Progress.Levels.CurrentLevelDisplay,2}  {_account.Wallet.Gold.Amount,6} gold  "
            + $"{Map.RaidId,-8}{string.Join(", ", _bought)}";
        Sleep();
        return line;
    }

    public string ToJson(int days) => JsonSerializer.Serialize(new
    {
        Seed, Days = days, Level = _account.Progress.Levels.CurrentLevelDisplay, DaysWithNothingToBuy, MapsOpenedOnDay,
        GoldLeft = _account.Wallet.Gold.Amount, UpgradesLeft = Math.Round(UpgradesLeft, 2), DaysWithoutWeapon = _daysWithoutWeapon,
        Unpaid = _unpaid, Lost = _lost, GoldFrom,
    }, JsonSerializerOptions.Web);

    /// <summary>Plays the day of a player who has played only his first raid. He comes home five times a day, each time when there are new gifts.</summary>
    private void OnlyCollect()
    {
        if (_day == 1) AddExperience(0);
        for (var i = 0; i < 5; i++)
        {
            Visit();
            _account.Wait(TimeSpan.FromSeconds(_account.Rules.Only<ShopTable>().RefreshTime + 1));
        }
    }

    /// <summary>The last map that is open, where the next keycard lies.</summary>
    private PlayData Map => _maps[_mapsOpenedOnDay.Count];

    /// <summary>Closes the game until the next evening. After the restart everything has to be there again.</summary>
    private void Sleep()
    {
        var before = Owned();
        _account.Restart();
        if (!before.SequenceEqual(Owned())) _lost++;
        var evening = _account.Timers.Now.Date.AddDays(1).AddHours(18);
        _account.Wait(evening - _account.Timers.Now.DateTime);
    }

    private string[] Owned() =>
    [
        .. _account.Stash.Items.Select(item => _account.Rules.ConfigOf(item)!.ItemId).Order(),
        .. _account.Wallet.Resources.Select(resource => $"{resource.Amount}"),
    ];

    /// <summary>Plays a raid. False: the player had no weapon but the one that everybody is given.</summary>
    private bool PlayRaid()
    {
        var map = Map;
        var random = _account.Rules.Random;
        if (!_account.Wallet.Gold.TryRemove(map.Cost)) map = _maps[0];
        var loadout = Dress();
        var hadWeapon = !loadout.Weapon.IsNull();

        var outcome = _raids.Draw(map.RaidId, isOut: random.Next() < _skill, random);
        _account.Wait(TimeSpan.FromSeconds(outcome.Seconds));
        DoMissions(outcome);
        _source = "raids";
        if (outcome.IsOut) ComeHome(outcome, loadout);
        else _account.Belongings.LostLoadouts.Add(loadout, map.Name, _account.Timers.Now.DateTime);
        if (map == Map) Search(outcome.HasKeyCard);
        _source = null;
        AddExperience(outcome.Xp);
        return hadWeapon;
    }

    /// <summary>Advances the missions. The table of results doesn't say how many enemies the player has killed and how many boxes he has opened, so both are
    /// estimated from his experience points.</summary>
    private void DoMissions(Outcome outcome)
    {
        const int xpOfKill = 7, xpOfCrate = 60;
        _source = "missions";
        Tell(1, new RaidStarted(1));
        Tell(outcome.Xp / xpOfKill, new EnemyKilled(default));
        Tell(outcome.Xp / xpOfCrate, new CrateOpened(CrateType.Solo));
        if (outcome.Coins > 0) Tell(1, new GoldPickedUp(outcome.Coins));
        Tell(1, outcome.IsOut ? new Extracted() : new Died());
        _source = null;

        void Tell(int times, Deed deed)
        {
            for (var i = 0; i < times; i++) _account.Missions.Tell(deed);
        }
    }

    private void ComeHome(Outcome outcome, LoadoutInfo loadout)
    {
        _account.Wallet.Gold.Add(outcome.Coins);
        var finds = outcome.Trinkets.Concat(outcome.Things).Select(name => ItemDatabase.Make(_assets.Find<ItemConfig>(name)!));
        _account.Stash.AddInventoryItems(loadout.Items.Concat(finds));
    }

    /// <summary>Opens the next map if a keycard was found, or after enough raids. The first raid is a lesson and doesn't count.</summary>
    private void Search(bool hasKeyCard)
    {
        if (_account.Progress.Story.Chapter == Chapter.Arrival || _mapsOpenedOnDay.Count == _maps.Length - 1) return;
        _searches++;
        if (!Map.OpensNext(hasKeyCard, _searches)) return;
        _mapsOpenedOnDay.Add(_day);
        _searches = 0;
    }

    /// <summary>Adds a raid's experience points. The first raid always brings the second level, and ends the story.</summary>
    private void AddExperience(int xp)
    {
        var levels = _account.Progress.Levels;
        levels.AddXpBonus(new("Raid", "Raid") { Xp = xp });
        if (_account.Progress.Story.Chapter == Chapter.Arrival)
        {
            levels.AddXpBonusLevelUp2();
            _account.Progress.Story.Set(Story.LastChapter);
        }

        levels.AddXPDirect(levels.GetTotalXpBonus());
        levels.CleanBonus();
    }

    /// <summary>Puts the most valuable item into each unlocked slot, except the outfit's.</summary>
    private LoadoutInfo Dress()
    {
        var worn = new List<(EquipmentSlotType, InventoryItem)>();
        foreach (var slot in LoadoutSlot.All.Where(slot => slot.CanBeLost && EquipmentSlots.IsUnlocked(_account.Skills.Totals, slot.Slot)))
        {
            if (_account.Stash.GetInventory(slot.ItemType) is not { InventoryItems.Count: > 0 } grid) continue;
            var best = grid.InventoryItems.MaxBy(item => _account.Rules.Balancing.GetPriceShop(_account.Rules.ConfigOf(item)));
            grid.RemoveItem(best);
            worn.Add((slot.Slot, best));
        }

        return new(worn);
    }
}
