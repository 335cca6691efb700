namespace Draskel.Client;

/// <summary>Shows at home how much of the battle pass the player can collect now: its rewards, and the points of completed missions.</summary>
public sealed class BattlePassButton : Component
{
    public NotificationDotController NotifDot { get; } = new();

    protected override void OnCreated()
    {
        BattlePassManager.OnChanged.Subscribe(this, Count);
        MissionManager.OnStaticMissionCompleted.Subscribe(this, _ => Count());
        MissionManager.OnStaticMissionEnded.Subscribe(this, _ => Count());
    }

    protected override void OnStarted() => Count();

    private void Count()
    {
        if (BattlePassManager.Instance is { Passes: { } passes })
            NotifDot.NotificationCount = passes.Current.GetAvailableRewardCount() + BattlePassMissionUI.CountCompleted();
    }
}
