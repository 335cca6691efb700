using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>All upgrades that the player can learn, and the sum of what he has learnt.</summary>
public sealed class SkillTrees
{
    internal const string NoCharacter = "Network Error";

    /// <summary>The slots that every player can use from the start.</summary>
    private static readonly UpgradeStats Basics = new() { ArmorSlotUnlock = true, GearSlotUnlock = 1, QuickItemSlotUnlock = 1 };

    private readonly UpgradeTree[] _all;

    public SkillTrees(RuleContext rules, Progress player, Timers timers)
    {
        (Rules, Player, Timers) = (rules, player, timers);
        Templates = TreesIn(rules.Assets);
        _all = [.. Templates.Select(tree => tree.For(this, null))];
        Calculate();
    }

    /// <summary>The level of a skill has changed. <c>Totals</c> is up to date already.</summary>
    public event Action<SkillTreeUpgrade>? OnApplyUpgradeStatic;

    /// <summary>The totals may have changed, and have to be sent to the player's character in the headquarters.</summary>
    public event Action? OnSendUpgrades;

    /// <summary>A step was built, and waits until the player looks at its tree.</summary>
    public event Action<TimedUpgrade>? OnStepWaits;

    /// <summary>A step was built and counts now.</summary>
    public event Action<TimedUpgrade>? OnStepDone;

    /// <summary>The trees as designers wrote them, without a player's levels. Each <c>SkillTree</c> comes before each <c>SkillTreeLinear</c>.</summary>
    public IReadOnlyList<UpgradeTree> Templates { get; }

    /// <summary>The player's own trees, in the order of <c>Templates</c>.</summary>
    public IReadOnlyList<UpgradeTree> All => _all;

    /// <summary>The sum of all that the player has learnt.</summary>
    public UpgradeStats Totals { get; private set; }

    /// <summary>The health of a player who has learnt nothing.</summary>
    public int BasicHealth => Beginner.Find<HealthPrototype>()!.MaxValue;

    /// <summary>How many cells the backpack has before the player has learnt anything.</summary>
    public int BasicCells => Beginner.Find<InventoryPrototype>() is { } backpack ? backpack.InitWidth * backpack.InitHeight : 0;

    /// <summary>True: every upgrade can be started, and is built at once.</summary>
    public bool DebugMode { get; set; }

    /// <summary>The player's character, for texts that show what a skill changes. Null: he is in no session.</summary>
    public Func<(Frame Frame, EntityHandle Entity)?> Character { get; set; } = static () => null;

    private EntityPrototype Beginner => Rules.Assets.Find<EntityPrototype>("player")!;

    internal RuleContext Rules { get; }
    internal Progress Player { get; }
    internal Timers Timers { get; }

    public SkillTree? GetCurrentSkillTree(UpgradeTree.TypeSkillTree type) => Find<SkillTree>(type);
    public SkillTreeLinear? GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree type) => Find<SkillTreeLinear>(type);

    public TimedUpgrade? Find(string upgradeId) => _all.Select(tree => tree.Find(upgradeId)).FirstOrDefault(upgrade => upgrade != null);

    /// <summary>The upgrade's name in analytics, such as <c>Player_1</c>.</summary>
    public string GetIndexUpgrade(string idUpgrade)
    {
        foreach (var tree in _all)
        {
            var rows = tree is SkillTree { Categories: var categories }
                ? categories.Select(category => (category.Name, Upgrades: (TimedUpgrade[])category.Upgrades))
                : [($"{tree.Type}", [.. tree.All])];
            foreach (var (name, upgrades) in rows)
            {
                var place = Array.FindIndex(upgrades, upgrade => upgrade.IdUpgrade == idUpgrade);
                if (place >= 0) return $"{name}_{place + 1}";
            }
        }

        return "Fail_index";
    }

    /// <summary>The next upgrade that the player can begin on his own track, if he has the money. Null: there is none now.</summary>
    public TimedUpgrade? GetNextAvailableUpgrade()
    {
        var next = Find<SkillTreeLinear>(UpgradeTree.TypeSkillTree.Player)?.All.FirstOrDefault(upgrade =>
            upgrade.State is TimedUpgrade.StateUpgrade.None or TimedUpgrade.StateUpgrade.TimerOn && upgrade.IsUnlocked());
        return next?.IsInProcess() == true ? null : next;
    }

    /// <summary>How many cells a grid of the stash has gained by upgrades.</summary>
    public int GetStashCells(ClientInventory.TypeInventory grid) =>
        _all.SelectMany(tree => tree.All).Select(upgrade => upgrade.UpgradeLink).OfType<SkillTreeUpgradeStashSlots>()
            .Where(upgrade => upgrade.TypeInventory == grid).Sum(upgrade => upgrade.Cells);

    /// <summary>Loads the player's levels in a tree. If the record can't be read, it throws and changes nothing.</summary>
    public void Load(UpgradeTree template, JsonNode? saved)
    {
        var place = Templates.ToList().IndexOf(template);
        _all[place] = template.For(this, saved);
        Calculate();
    }

    /// <summary>Goes on with the upgrades that were being built when the game was closed. Call it once trees and timers are loaded.</summary>
    public void SetTimerUpgrades()
    {
        foreach (var tree in _all) tree.SetTimerUpgrades();
    }

    public void UnlockAllPlayer() => Find<SkillTreeLinear>(UpgradeTree.TypeSkillTree.Player)?.UnlockAllUpgrades();

    public void CleanAll()
    {
        foreach (var tree in _all) tree.CleanAllUpgrades();
    }

    /// <summary>The totals of a player who has learnt everything.</summary>
    internal static UpgradeStats MostOf(AssetDatabase assets)
    {
        var totals = Basics;
        foreach (var upgrade in TreesIn(assets).SelectMany(static tree => tree.All)) upgrade.UpgradeLink.CalculateAll(ref totals);
        return totals;
    }

    internal void Calculate()
    {
        var totals = Basics;
        foreach (var tree in _all)
        {
            foreach (var upgrade in tree.All) upgrade.UpgradeLink.CalculateUpgrade(ref totals);
        }

        Totals = totals;
    }

    /// <summary>Reads a component of the player's character. False: there is none.</summary>
    internal bool TryRead<T>(out T part) where T : unmanaged, IComponent<T>
    {
        part = default;
        return Character() is var (frame, entity) && frame.TryGet(entity, out part);
    }

    internal void Tell(SkillTreeUpgrade changed)
    {
        OnApplyUpgradeStatic?.Invoke(changed);
        OnSendUpgrades?.Invoke();
    }

    internal void TellWaiting(TimedUpgrade built) => OnStepWaits?.Invoke(built);
    internal void Tell(TimedUpgrade done) => OnStepDone?.Invoke(done);

    private static UpgradeTree[] TreesIn(AssetDatabase assets) =>
        [.. assets.All.OfType<UpgradeTree>().OrderBy(static tree => tree is SkillTreeLinear).ThenBy(static tree => tree.Type)];

    private T? Find<T>(UpgradeTree.TypeSkillTree type) where T : UpgradeTree
    {
        if (_all.OfType<T>().FirstOrDefault(tree => tree.Type == type) is { } found) return found;
        Rules.Complain($"SkillTree not found ({type})");
        return null;
    }
}
