namespace Draskel.Client;

/// <summary>The skills that the player learns between raids. Saves his trees, and updates his character in the headquarters.</summary>
public sealed class SkillTreeManager : Manager<SkillTreeManager>
{
    // The backpack cells and pockets that the character already has in this session. `UpgradeStatsCommand` adds cells, so only the missing ones are sent.
    private int _givenCells, _givenPockets;
    private bool _hasSession;

    /// <summary>Skills for which <c>Remind</c> runs.</summary>
    private readonly HashSet<TimedUpgrade> _reminded = [];

    /// <summary>An upgrade has a new level, in any of the trees.</summary>
    public static Notice<SkillTreeUpgrade> OnApplyUpgradeStatic { get; } = new();

    /// <summary>Raised when it may have changed which skills are ready, or can be learnt.</summary>
    public static Notice OnChanged { get; } = new();

    /// <summary>Null before the first frame.</summary>
    public SkillTrees Skills { get; private set; } = null!;

    /// <summary>Whether the skills that the player was learning when he last saved have their timers again.</summary>
    public bool IsInit { get; private set; }

    /// <summary>The upgrades with which the character begins each session.</summary>
    public UpgradeStats UpgradeStats => Skills.Totals;

    /// <summary>Pays the next step and begins it, in one save.</summary>
    public bool TryUpgrade(TimedUpgrade upgrade, out TimedUpgrade.ReasonCantUpgrade reason)
    {
        if (!upgrade.CanUpgrade(out reason)) return false;
        upgrade.StartNextStepUpgrade();
        OnChanged.Raise();
        SaveManager.Instance?.TrySave();
        return true;
    }

    public void SendUpgradesToSimulation()
    {
        if (!Q.IsRunning) return;
        var stats = UpgradeStats;
        var (cells, pockets) = (stats.BackpackSlotModifier, stats.PocketSlotUnlock);
        stats.BackpackSlotModifier = (ushort)Math.Max(0, cells - _givenCells);
        if (pockets == _givenPockets) stats.PocketSlotUnlock = 0;
        (_givenCells, _givenPockets) = (Math.Max(_givenCells, cells), pockets);
        MultiplayerManager.Send(new UpgradeStatsCommand { Upgrades = stats });
    }

    /// <summary>Creates the skill trees. Not in <c>OnCreated</c>, because they read other managers, which exist only now.</summary>
    protected override void OnStarted()
    {
        var player = new Progress(ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, GameManager.Instance!.Story);
        Skills = new(GameAssets.Rules, player, TimerManager.Instance!.Timers)
        {
            Character = static () => Q.IsRunning && Q.FP.Exists(Q.Me) ? (Q.FP, Q.Me) : null,
        };
        Skills.OnApplyUpgradeStatic += upgrade =>
        {
            EnlargeStash();
            OnApplyUpgradeStatic.Raise(upgrade);
            OnChanged.Raise();
        };
        Skills.OnSendUpgrades += SendUpgradesToSimulation;
        Skills.OnStepDone += Track;
        Skills.OnStepWaits += built =>
        {
            OnChanged.Raise();
            if (_reminded.Add(built)) Run(Remind(built));
        };
        LevelManager.OnLevelUpPlayer.Subscribe(this, OnChanged.Raise);
        GameManager.Instance.OnStoryIndexSet.Subscribe(this, _ => OnChanged.Raise());
        ResourceManager.OnAmountChanged.Subscribe(this, (_, _, _) => OnChanged.Raise());
        for (var i = 0; i < Skills.Templates.Count; i++) Keep(i);
    }

    protected override void OnGameStarted(Game game)
    {
        _givenCells = UpgradeStats.BackpackSlotModifier;
        _givenPockets = UpgradeStats.PocketSlotUnlock;
        _hasSession = true;
    }

    protected override void OnFrame()
    {
        if (IsInit || TimerManager.Instance is not { IsInit: true }) return;
        IsInit = true;
        Skills.SetTimerUpgrades();
        EnlargeStash();
        OnChanged.Raise();

        // The save may be read after the session has started. Then the character in the headquarters doesn't have his skills yet.
        if (_hasSession) SendUpgradesToSimulation();
    }

    private void Keep(int place)
    {
        var tree = Skills.Templates[place];

        // Saves hold these names, which must stay even if the classes are renamed.
        var kind = tree is SkillTreeLinear ? "SkillTreeLinear" : "SkillTree";
        SaveManager.Keep(this, $"{kind}_{tree.Type}", () => Skills.All[place].ToSave(), saved =>
        {
            Skills.Load(tree, saved);
            IsInit = false;
        });
    }

    private void EnlargeStash()
    {
        if (PlayerDataManager.Instance is not { Stash: var stash }) return;
        foreach (var grid in stash.Inventories)
            if (Skills.GetStashCells(grid.Type) is > 0 and var cells) stash.ResizeInventory(grid.Type, grid.BasicCountSlots() + cells);
    }

    /// <summary>Reminds the player at home whenever this skill is ready, because he has to put it to use himself. He is reminded again after each raid: he might have
    /// missed the banner, and would go on without what he has paid for.</summary>
    private static IEnumerator<Wait> Remind(TimedUpgrade skill)
    {
        var title = $"Ready: {skill.UpgradeLink.Name}";
        while (true)
        {
            yield return Wait.Until(() => skill.Waits && GameManager.IsAtHome && UIManager.Instance is { IsClear: true, IsNotifying: false });
            UIManager.Notify(null, title, "Open your skills to put it to use", () => UIManager.Instance!.GetScreen<SkillTreeScreen>()!.Show(skill),
                isTrue: () => skill.Waits);

            // If the player sets out before the banner's turn has come, the banner waits for him at home, and is no reason for another one.
            yield return Wait.Until(() => !skill.Waits || (GameManager.IsInRaid && !UIManager.Instance!.HasNotification(title)));
        }
    }

    private void Track(TimedUpgrade done)
    {
        SaveManager.Instance?.TrySave();
        if (done is not SkillTreeLinearUpgrade) return;
        Tracking.TrackEvent("HQ_Skill_upgrade", new()
        {
            ["skill_index"] = Skills.GetIndexUpgrade(done.IdUpgrade), ["skill_id"] = done.IdUpgrade,
            ["skill_name"] = done.UpgradeLink.Name,
        });
    }
}
