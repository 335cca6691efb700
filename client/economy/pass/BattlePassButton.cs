namespace Draskel.Client;

/// <summary>Shows at home how many rewards of the battle pass can be collected, and how many missions that bring more.</summary>
public sealed class BattlePassButton : Component
{
    public NotificationDotController notifDot { get; } = new();

    protected override void OnCreated()
    {
        BattlePassManager.OnChanged.Subscribe(this, Count);
        MissionManager.OnStaticMissionCompleted.Subscribe(this, _ => Count());
        MissionManager.OnStaticMissionEnded.Subscribe(this, _ => Count());
    }

    protected override void OnStarted() => Count();

    void Count()
    {
        if (BattlePassManager.Instance is { Passes: { } passes })
            notifDot.notificationCount = passes.Current.GetAvailableRewardCount() + BattlePassMissionUI.CountCompleted();
    }
}
