namespace Draskel.Client;

/// Says at home that the next skill can be begun.
public sealed class SkillTreeButton : Component
{
    public NotificationDotController notifDot { get; } = new();

    public void UpdateSkillTreeNotification()
    {
        if (SkillTreeManager.Instance is { IsInit: true, Skills: var skills })
            notifDot.notificationCount = skills.GetNextAvailableUpgrade()?.CanUpgrade(out _) == true ? 1 : 0;
    }

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, UpdateSkillTreeNotification);
    protected override void OnStarted() => UpdateSkillTreeNotification();
}
