namespace Draskel.Client;

/// What a raid costs. The squad's leader pays when it begins.
public sealed class RaidEntry : Component
{
    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { IsLeader: true } || ResourceManager.Instance!.gold.CanRemove(raid.cost);

    protected override void OnCreated() => GameManager.OnStateChange.Subscribe(this, static state =>
    {
        // Who can't pay was stopped before; a squad that is already on its way isn't. Who comes back has paid.
        if (state == GameManager.State.Game && SocialManager.Instance!.IsLeader && !MultiplayerManager.Instance!.IsReturning)
            ResourceManager.Instance!.gold.TryRemove(Price);
    });
}
