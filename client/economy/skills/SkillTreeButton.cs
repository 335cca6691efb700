namespace Draskel.Client;

/// <summary>Shows at home that a skill is ready, or that the next one can be learnt.</summary>
public sealed class SkillTreeButton : Component
{
    public NotificationDotController NotifDot { get; } = new();

    public void UpdateSkillTreeNotification()
    {
        if (SkillTreeManager.Instance is not { IsInit: true, Skills: var skills }) return;
        var isNew = skills.All.Any(static tree => tree.All.Any(static upgrade => upgrade.Waits))
            || skills.GetNextAvailableUpgrade()?.CanUpgrade(out _) == true;
        NotifDot.NotificationCount = isNew ? 1 : 0;
    }

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, UpdateSkillTreeNotification);
    protected override void OnStarted() => UpdateSkillTreeNotification();
}
