using System.Globalization;
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>An upgrade in its tree: its requirements, and the step that is being built.</summary>
public abstract class TimedUpgrade : IChecked
{
    /// <summary>What happens to the upgrade's next step. <c>TimerOn</c>: it is being built. <c>TimerFinish</c>: it is built, but counts only when the player
    /// looks at its tree. <c>None</c> and <c>Done</c>: see <c>Rest</c>.</summary>
    public enum StateUpgrade { None = 0, TimerOn = 1, TimerFinish = 2, Done = 3 }
    public enum ReasonCantUpgrade { None = 0, NotUnlocked = 1, AlreadyInProcess = 2, CantBuy = 3, FullyUpgrade = 4 }

    private Requirement[] _requirements = [];
    private SkillTreeUpgrade _upgradeLink = null!;
    private SkillTrees _skills = null!;
    private UpgradeTree _tree = null!;

    /// <summary>The requirements are met, so the upgrade is open.</summary>
    public event Action? OnRequirementsValidate;

    /// <summary>A GUID. Timers, missions and the saves of a <c>SkillTree</c> know the upgrade by it.</summary>
    public required string IdUpgrade { get; init; }
    public int LvlFromStart { get; init; }
    public Requirement[] Requirements { get => _requirements; init => _requirements = value; }
    public required SkillTreeUpgrade UpgradeLink { get => _upgradeLink; init => _upgradeLink = value; }
    public StateUpgrade State { get; private set; }

    /// <summary>The timer of the step that is being built, or was built last.</summary>
    public InternetTimer? Timer { get; private set; }

    /// <summary>The upgrade's state once a built step counts as a new level: <c>None</c> in a <c>SkillTree</c>, <c>Done</c> in a
    /// <c>SkillTreeLinear</c>.</summary>
    protected abstract StateUpgrade Rest { get; }

    /// <summary>An upgrade that has been bought once stays open, whatever its requirements.</summary>
    public bool IsUnlocked() => _upgradeLink.CurrentLevel > 0 || Array.TrueForAll(_requirements, requirement => requirement.IsMet());
    public bool IsInProcess() => State == StateUpgrade.TimerOn;

    /// <summary>The step is paid and built, but counts only when the player opens the tree.</summary>
    public bool Waits => State == StateUpgrade.TimerFinish;

    /// <summary>Another upgrade of the tree that is being built now: this one has to wait for it. Null: there is none.</summary>
    public TimedUpgrade? BuiltBefore => IsInProcess() ? null : _tree.All.FirstOrDefault(other => other.IsInProcess());

    /// <summary>The player has enough money for the next step, whatever else prevents it.</summary>
    public bool CanPay => _upgradeLink.GetNextStep() is not { } step || Array.TrueForAll(step.Price, _skills.Player.Wallet.CanBuy);

    public void CheckRequirement()
    {
        if (IsUnlocked()) OnRequirementsValidate?.Invoke();
    }

    public bool CanUpgrade(out ReasonCantUpgrade reason)
    {
        // A built step that the player hasn't looked at yet also blocks the next one. Otherwise, he could pay for the same step a second time.
        var isBusy = State == StateUpgrade.TimerFinish || _tree.HasUpgradeInProcess();
        reason = _skills.DebugMode ? ReasonCantUpgrade.None
            : !IsUnlocked() ? ReasonCantUpgrade.NotUnlocked
            : isBusy ? ReasonCantUpgrade.AlreadyInProcess
            : _upgradeLink.GetNextStep() == null ? ReasonCantUpgrade.FullyUpgrade
            : !CanPay ? ReasonCantUpgrade.CantBuy
            : ReasonCantUpgrade.None;
        return reason == ReasonCantUpgrade.None;
    }

    /// <summary>Pays for the next step and begins to build it. Call it only if <c>CanUpgrade</c> allows it.</summary>
    public void StartNextStepUpgrade()
    {
        if (_upgradeLink.GetNextStep() is not { } step) return;
        Timer = _skills.Timers.Create(TimeSpan.FromSeconds(step.TimeToBuild), IdUpgrade);
        State = StateUpgrade.TimerOn;
        Timer.StartTimer();
        _upgradeLink.StartUpgrade();
        Timer.OnTimerEnd += OnTimerEnd;
        if (_skills.DebugMode) Timer.EndTimer();
    }

    /// <summary>Goes on with what was being built when the game was closed.</summary>
    public void CheckTimer()
    {
        if (State == StateUpgrade.TimerOn)
        {
            Timer = _skills.Timers.Find(IdUpgrade);

            // A step whose timer is missing from the save counts as built, since the player has paid for it.
            if (Timer is { State: InternetTimer.StateTimer.OnGoing }) Timer.OnTimerEnd += OnTimerEnd;
            else State = StateUpgrade.TimerFinish;
        }

        if (State == StateUpgrade.TimerFinish) UpgradeIfUIOpen();
    }

    public void Check(CheckReport report)
    {
        var tree = (UpgradeTree)report.Asset;
        var all = report.Assets.All.OfType<UpgradeTree>().SelectMany(other => other.All);
        if (!Guid.TryParseExact(IdUpgrade, "D", out _))
            report.Problem(nameof(IdUpgrade), $"has to be one of its own, by which saves know it for good. {Guid.NewGuid()} is free.");
        else if (all.FirstOrDefault(other => other.IdUpgrade == IdUpgrade) is { } first && first != this)
            report.Problem(nameof(IdUpgrade), $"is also that of {first.UpgradeLink.Name}. Write {Guid.NewGuid()} for the newer one: saves know the older one by its id.");
        if (UpgradeLink.Steps.Length == 0) report.Problem(nameof(UpgradeLink), "has no steps. Write at least one.");
        foreach (var step in UpgradeLink.Steps.Where(step => UpgradeLink.IsBelowZero ? step.Value >= 0 : step.Value <= 0))
        {
            report.Problem(nameof(UpgradeLink), string.Create(CultureInfo.InvariantCulture,
                $"has a step with the value {step.Value}. {UpgradeLink.Name} needs one {(UpgradeLink.IsBelowZero ? "below 0, as it shortens a time" : "above 0")}."));
        }

        var sum = default(UpgradeStats);
        UpgradeLink.CalculateAll(ref sum);
        foreach (var skill in typeof(UpgradeStats).GetFields().Where(skill => skill.IsDefined(typeof(WithoutRuleAttribute), false)))
        {
            if (!Equals(skill.GetValue(sum), skill.GetValue(default(UpgradeStats))))
                report.Problem(nameof(UpgradeLink),
                    $"raises {skill.Name}, which no rule reads: players would pay for nothing. Take this skill out, or write the rule and drop the [WithoutRule] of {skill.Name}.");
        }

        // `CanPay` tests each cost alone: two in one currency could together be more than the player has.
        if (UpgradeLink.Steps.Any(step => step.Price.DistinctBy(cost => cost.Currency).Count() < step.Price.Length))
            report.Problem(nameof(UpgradeLink), "names a currency twice in one price. Add them up.");
        foreach (var other in Requirements.OfType<RequirementUpgrade>().Where(other => tree.Find(other.UpgradeToCheckId) == null))
            report.Problem(nameof(Requirements), $"name {other.UpgradeToCheckId}, which isn't in this tree.");
        if (tree is SkillTreeLinear && Requirements.Any(requirement => requirement is RequirementUpgrade))
            report.Problem(nameof(Requirements), $"can't hold a {nameof(RequirementUpgrade)} in a track. Use {nameof(RequirementPreviousUpgrade)}.");
    }

    internal JsonObject ToSave() => new()
    {
        ["IDUpgrade"] = IdUpgrade, ["UpgradeLevel"] = _upgradeLink.CurrentLevel, ["StateUpgrade"] = (int)State,
    };

    /// <summary>Whether a saved record is this upgrade's.</summary>
    internal bool IsIn(JsonNode? record) => (string?)record?["IDUpgrade"] == IdUpgrade;

    /// <summary>The player's copy of the upgrade, with its saved level. It also gets the requirements of its category.</summary>
    internal TimedUpgrade For(SkillTrees skills, UpgradeTree tree, JsonNode? saved, params Requirement[] category)
    {
        var copy = (TimedUpgrade)MemberwiseClone();
        var level = Math.Clamp(LvlFromStart, 0, _upgradeLink.Steps.Length);
        if (saved != null)
        {
            level = Math.Max(level, (int)saved["UpgradeLevel"]!);
            copy.State = (StateUpgrade)((int?)saved["StateUpgrade"] ?? 0);
        }

        copy._skills = skills;
        copy._tree = tree;
        copy._upgradeLink = _upgradeLink.For(skills, level);
        copy._requirements = [.. category.Concat(_requirements).Select(requirement => requirement.For(skills.Player))];
        return copy;
    }

    /// <summary>Lets the requirements find the other upgrades that they depend on. Call it once the whole tree exists.</summary>
    internal void Link()
    {
        foreach (var requirement in _requirements) requirement.Init(this, _tree);
    }

    private void OnTimerEnd()
    {
        State = StateUpgrade.TimerFinish;
        Timer!.OnTimerEnd -= OnTimerEnd;
        UpgradeIfUIOpen();
    }

    private void UpgradeIfUIOpen()
    {
        if (_tree.IsOpen)
        {
            TryActivateUpgrade();
            return;
        }

        _tree.OnOpenSkillTree += TryActivateUpgrade;
        _skills.TellWaiting(this);
    }

    private void TryActivateUpgrade()
    {
        _tree.OnOpenSkillTree -= TryActivateUpgrade;
        if (State != StateUpgrade.TimerFinish) return;

        // The state changes first: a listener may save on the new level, and must not save that the step still waits.
        State = Rest;
        _upgradeLink.ApplyUpgrade();
        _skills.Tell(this);
    }
}
