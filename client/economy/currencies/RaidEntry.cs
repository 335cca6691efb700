namespace Draskel.Client;

/// What a raid costs. Whoever has led the squad there pays when it begins, and has it back if it is called off.
public static class RaidEntry
{
    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { Squad.IsLeader: true } || ResourceManager.Instance!.gold.CanRemove(raid.cost);

    /// Who can't pay was stopped before; a squad that is already on its way isn't. Answers how much it was.
    public static int Pay() => SocialManager.Instance!.Matchmaking.PaysEntry && ResourceManager.Instance!.gold.TryRemove(Price) ? Price : 0;
}
