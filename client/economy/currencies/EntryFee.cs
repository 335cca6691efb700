namespace Draskel.Client;

/// <summary>The price of a raid. The player who has led the squad there pays when it begins, and gets it back if it is called off.</summary>
public static class EntryFee
{
    public static int Price => GameManager.Instance!.PlayData.Cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { Squad.IsLeader: true } || ResourceManager.Instance!.Gold.CanRemove(raid.Cost);

    /// <summary>Pays the entry and returns how much was paid. 0: this player doesn't pay, or had too little money when his squad was already on its
    /// way.</summary>
    public static int Pay() => SocialManager.Instance!.Matchmaking.PaysEntry && ResourceManager.Instance!.Gold.TryRemove(Price) ? Price : 0;
}
