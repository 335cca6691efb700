using System.Text.Json;
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Which battle pass the player is on, and when it begins and ends.</summary>
public sealed class BattlePasses
{
    private readonly RuleContext _rules;
    private readonly Rewards _rewards;
    private readonly Timers _timers;
    private readonly BattlePassData[] _all;

    /// <summary>The state of each pass that the player has ever begun.</summary>
    private readonly List<(string Id, BattlePass.StateBP State)> _progress = [];

    /// <summary>Saved records of the other passes that the player was on. If he sets his clock back, he continues with them.</summary>
    private readonly Dictionary<string, JsonObject> _others = [];
    private Buildings? _buildings;
    private InternetTimer? _timer;

    public BattlePasses(RuleContext rules, Rewards rewards, Timers timers)
    {
        (_rules, _rewards, _timers) = (rules, rewards, timers);
        _all = [.. rules.Assets.All.OfType<BattlePassData>().OrderBy(pass => pass.IsStarter).ThenBy(pass => pass.StartDate.Time)];
        Current = new(Starter);
        rewards.OnXPBattlePass += TryAddXP;
    }

    public event Action<BattlePass>? OnSetCurrentBattlePass;
    public event Action<RewardBP>? OnStaticCollectReward;

    /// <summary>A pass has begun, or goes on after a restart of the game. Its points count from now on. True: the player has never been on it before.</summary>
    public event Action<bool>? OnBegun;

    public BattlePass Current { get; private set; }

    private BattlePassData Starter => _all[^1];
    private DateTime Now => _timers.Now.DateTime;
    private bool IsBoardOpen => _buildings?.IsOpen(Buildings.BuildingMissionBoardId) == true;

    public void TryAddXP(int amount) => Current.AddXP(amount);
    public void TryResetXP() => Current.ResetXP();

    public void ResetCurrentBattlePass()
    {
        Current.Reset();
        OnSetCurrentBattlePass?.Invoke(Current);
    }

    /// <summary>Gives the player a reward. False: its step isn't reached, or he has collected it already.</summary>
    public bool Collect(RewardBP reward)
    {
        if (!reward.CanCollect) return false;
        reward.IsCollected = true;
        _rewards.CollectReward(reward.Reward);
        reward.Tell();
        OnStaticCollectReward?.Invoke(reward);
        return true;
    }

    /// <summary>Call it once timers and buildings are loaded. The pass begins when the mission board is open.</summary>
    public void Start(Buildings buildings)
    {
        _buildings?.OnSetId -= WaitForBoard;
        _buildings = buildings;
        buildings.OnSetId += WaitForBoard;
        Begin();
    }

    /// <summary>Called in every frame: seasons begin and end by the calendar.</summary>
    public void Check()
    {
        var data = Current.Data;
        if (data.TypeTime != BattlePassData.TimeBattlePass.Date) return;
        if (data.EndDate.Time < Now) End();
        else if (Current.CurrentState == BattlePass.StateBP.NoStarted && data.IsRunningAt(Now) && IsBoardOpen)
            Set(BattlePass.StateBP.OnGoing);
    }

    /// <summary>Replaces a pass that is over by the next season. The player first gets the rewards that he has earned and not collected. Returns how many those
    /// were. Null: the next season can't begin now, and nothing has changed.</summary>
    public int? TryBeginNext()
    {
        if (Current.CurrentState != BattlePass.StateBP.End || !IsBoardOpen || !IsNextRunning()) return null;
        var paid = Current.ListStep.SelectMany(step => step.Rewards).Count(Collect);
        Load(ToSave(), Choose(hasSave: true));
        Begin();
        return paid;
    }

    /// <summary>How long the pass still runs. Zero or less: it is over.</summary>
    public TimeSpan GetTimeLeft() =>
        _timer == null ? Current.Data.EndDate.Time - Now
        : _timer.State == InternetTimer.StateTimer.OnGoing ? _timer.RemainingTime
        : TimeSpan.Zero;

    public JsonObject ToSave()
    {
        var saved = Current.ToSave();

        // Saves write states with a small letter at the start.
        saved["DatasBattlePass"] = new JsonArray(
            [.. _progress.Select(pass => new JsonObject { ["IDBattlePass"] = pass.Id, ["State"] = JsonNamingPolicy.CamelCase.ConvertName($"{pass.State}") })]);
        saved["Others"] = new JsonArray([.. _others.Values.Select(pass => pass.DeepClone())]);
        return saved;
    }

    /// <summary>Loads the player's passes. Throws if the records can't be read: call it again with null then.</summary>
    public void FromSave(JsonNode? saved)
    {
        _progress.Clear();
        foreach (var record in saved?["DatasBattlePass"]?.AsArray() ?? [])
            _progress.Add(((string)record!["IDBattlePass"]!, Enum.Parse<BattlePass.StateBP>((string)record["State"]!, ignoreCase: true)));

        _others.Clear();
        foreach (var other in saved?["Others"]?.AsArray() ?? []) _others[(string)other!["IDBattlePass"]!] = other.DeepClone().AsObject();
        Load(saved, FindEnded((string?)saved?["IDBattlePass"]) is { } ended ? (ended, true) : Choose(hasSave: saved != null));
    }

    private void Load(JsonNode? saved, (BattlePassData Data, bool GoesOn) chosen)
    {
        var (data, goesOn) = chosen;
        var pass = new BattlePass(data);
        if (goesOn && saved != null) pass.FromSave(_others.GetValueOrDefault(data.Name) ?? saved.AsObject());
        _others.Remove(data.Name);
        if ((string?)saved?["IDBattlePass"] is { } last && last != data.Name)
        {
            _others[last] = new()
            {
                ["IDBattlePass"] = last, ["CurrentXP"] = saved["CurrentXP"]?.DeepClone(), ["ListStep"] = saved["ListStep"]?.DeepClone(),
            };
        }

        if (_timer != null) _timer.OnTimerEnd -= End;
        Current = pass;
        _timer = null;
        OnSetCurrentBattlePass?.Invoke(pass);
    }

    /// <summary>The player's last pass, if it is over, or else null. It stays until he is at home, where the next one begins and he gets the rewards that he had earned.</summary>
    private BattlePassData? FindEnded(string? last)
    {
        if (!_progress.Contains((last ?? "", BattlePass.StateBP.End))) return null;
        return Array.Find(_all, pass => pass.Name == last && (pass.TypeTime == BattlePassData.TimeBattlePass.Time || pass.EndDate.Time < Now));
    }

    // Called in every frame after the last season, so it allocates nothing.
    private bool IsNextRunning()
    {
        var now = Now;
        foreach (var pass in _all)
            if (pass != Current.Data && pass.TypeTime == BattlePassData.TimeBattlePass.Date && pass.IsRunningAt(now)) return true;
        return false;
    }

    /// <summary>Chooses the player's pass: the one that he is on, or else the first of these: the starter pass, if he hasn't finished it; the season that runs
    /// now; the last season. <c>GoesOn</c>: he keeps what he had reached on it.</summary>
    private (BattlePassData Data, bool GoesOn) Choose(bool hasSave)
    {
        var now = Now;
        foreach (var (running, _) in _progress.Where(static pass => pass.State == BattlePass.StateBP.OnGoing))
        {
            if (Array.Find(_all, pass => pass.Name == running) is not { } known) _rules.Complain($"BattlePass not found (ID : {running})");
            else if (known.TypeTime == BattlePassData.TimeBattlePass.Time || known.StartDate.Time <= now) return (known, true);
        }

        if (!_progress.Contains((Starter.Name, BattlePass.StateBP.End))) return (Starter, true);
        if (Array.Find(_all, pass => pass.TypeTime == BattlePassData.TimeBattlePass.Date && pass.IsRunningAt(now)) is { } season)
        {
            // A player who sets his clock forward and back finds his season as he left it.
            return (season, _progress.Exists(pass => pass.Id == season.Name));
        }

        if (hasSave && _all.Where(pass => pass.EndDate.Time < now).MaxBy(pass => pass.EndDate.Time) is { } last) return (last, true);
        _rules.Complain("There is no season for today, and none before it: add some to content/battle-passes.");
        return (_all[0], false);
    }

    private void Begin()
    {
        if (!IsBoardOpen) return;
        if (Current.Data.TypeTime == BattlePassData.TimeBattlePass.Date)
        {
            Check();
            return;
        }

        _timer = _timers.Find(Current.IdBattlePass);
        if (_timer is { State: InternetTimer.StateTimer.End })
        {
            End();
            return;
        }

        if (_timer == null)
        {
            _timer = _timers.Create(TimeSpan.FromSeconds(Current.Data.TimerBattlePass), Current.IdBattlePass);
            _timer.StartTimer();
        }

        Set(BattlePass.StateBP.OnGoing);
        _timer.OnTimerEnd -= End;
        _timer.OnTimerEnd += End;
    }

    private void End() => Set(BattlePass.StateBP.End);

    private void Set(BattlePass.StateBP state)
    {
        if (Current.CurrentState == state) return;
        Current.CurrentState = state;
        var known = _progress.FindIndex(pass => pass.Id == Current.IdBattlePass);
        if (known < 0) _progress.Add((Current.IdBattlePass, state));
        else _progress[known] = (Current.IdBattlePass, state);
        if (state == BattlePass.StateBP.OnGoing) OnBegun?.Invoke(known < 0);
    }

    private void WaitForBoard(Buildings.BuildingSaveData building)
    {
        if (building is not { Id: Buildings.BuildingMissionBoardId, State: Building.BuildingState.Open }) return;
        if (Current.CurrentState == BattlePass.StateBP.NoStarted) Begin();
    }
}
