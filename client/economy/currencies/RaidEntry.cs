namespace Draskel.Client;

/// <summary>The price of a raid. The player who has led the squad there pays when it begins, and gets it back if it is called off.</summary>
public static class RaidEntry
{
    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { Squad.IsLeader: true } || ResourceManager.Instance!.gold.CanRemove(raid.cost);

    /// <summary>Returns how much was paid. A leader who can't pay was stopped before, but not if his squad was already on its way: then it is 0.</summary>
    public static int Pay() => SocialManager.Instance!.Matchmaking.PaysEntry && ResourceManager.Instance!.gold.TryRemove(Price) ? Price : 0;
}
