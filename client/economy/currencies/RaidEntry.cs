namespace Draskel.Client;

/// What a raid costs. The squad's leader pays when it begins.
public sealed class RaidEntry : Component
{
    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => !SocialManager.Instance!.IsLeader || ResourceManager.Instance!.gold.CanRemove(Price);

    protected override void OnCreated() => GameManager.OnStateChange.Subscribe(this, static state =>
    {
        // Who can't pay was stopped before; a squad that is already on its way isn't. Who comes back has paid.
        if (state == GameManager.State.Game && SocialManager.Instance!.IsLeader && !MultiplayerManager.Instance!.IsReturning)
            ResourceManager.Instance!.gold.TryRemove(Price);
    });
}
