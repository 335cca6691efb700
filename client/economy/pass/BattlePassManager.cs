namespace Draskel.Client;

/// <summary>Saves the battle pass, and notifies screens of the player's progress.</summary>
public sealed class BattlePassManager : Manager<BattlePassManager>
{
    private bool _hasBegun;
    private int _secondsLeft = -1;
    private string _timeLeft = "";

    /// <summary>The points, the rewards or the pass itself have changed.</summary>
    public static Notice OnChanged { get; } = new();
    public static Notice<BattlePass> OnSetCurrentBattlePass { get; } = new();
    public static Notice<RewardBP> OnStaticCollectReward { get; } = new();

    /// <summary>Null before the first frame.</summary>
    public BattlePasses Passes { get; private set; } = null!;
    public BattlePass Current => Passes.Current;

    /// <summary>How long the pass still lasts, in words that change once a second.</summary>
    public string TimeLeft
    {
        get
        {
            var left = Math.Max(0, (int)Passes.GetTimeLeft().TotalSeconds);
            if (left != _secondsLeft)
            {
                _secondsLeft = left;
                _timeLeft = left > 0 ? Extender.ToDHMS(left) : "Last Chance";
            }
            return _timeLeft;
        }
    }

    /// <summary>Whether the player has finished the lesson about the battle pass.</summary>
    public bool BattlePassTutorialDone { get; set; }

    public void TryAddXP(int amount) => Passes.TryAddXP(amount);
    public void TryResetXP() => Passes.TryResetXP();
    public void ResetCurrentBattlePass() => Passes.ResetCurrentBattlePass();

    /// <summary>Takes the reward from the pass and gives it to the player in one save. It appears at <c>from</c>.</summary>
    public bool TryCollect(RewardBP reward, UiRect from)
    {
        if (!reward.CanCollect) return false;
        RewardManager.Instance!.RewardParent = from;
        Passes.Collect(reward);

        // The lesson counts as finished with the first reward. Otherwise, a player whose program ends before he closes the pass would get the lesson again.
        BattlePassTutorialDone = true;
        SaveManager.Instance?.TrySave();
        return true;
    }

    protected override void OnStarted()
    {
        Passes = new(GameAssets.Rules, RewardManager.Instance!.Rewards, TimerManager.Instance!.Timers);
        Passes.OnStaticCollectReward += reward =>
        {
            OnStaticCollectReward.Raise(reward);
            OnChanged.Raise();
        };
        Passes.OnSetCurrentBattlePass += Follow;
        Follow(Current);
        SaveManager.Keep(this, "BattlePass", Passes.ToSave, saved =>
        {
            Passes.FromSave(saved);
            _hasBegun = false;
        });
        SaveManager.Keep(this, "BattlePassTutorialDone", () => BattlePassTutorialDone, saved => BattlePassTutorialDone = (bool?)saved ?? false);
    }

    protected override void OnFrame()
    {
        Passes.Check();
        if (_hasBegun) TurnSeason();
        else if (TimerManager.Instance is { IsInit: true } && BuildingsManager.Instance is { IsInit: true } headquarters)
        {
            _hasBegun = true;
            Passes.Start(headquarters.Buildings);
        }
    }

    /// <summary>Begins the next season while the player is at home, but not while he looks at the pass: he may just be collecting the last rewards.</summary>
    private void TurnSeason()
    {
        if (!GameManager.IsAtHome || UIManager.Instance is not { } screens) return;
        if (screens.GetScreen<BattlePassScreen>() is { IsOpen: true } || Passes.TryBeginNext() is not { } paid) return;
        SaveManager.Instance?.TrySave();
        var news = paid > 0 ? "All that you had won is yours now" : "There is a new battle pass";
        UIManager.Notify(null, $"{Current.Data.Title} has begun", news, screens.ShowPopup<BattlePassScreen>);
    }

    private void Follow(BattlePass pass)
    {
        pass.OnXpAdded -= OnChanged.Raise;
        pass.OnXpReset -= OnChanged.Raise;
        pass.OnXpAdded += OnChanged.Raise;
        pass.OnXpReset += OnChanged.Raise;
        OnSetCurrentBattlePass.Raise(pass);
        OnChanged.Raise();
    }
}
