using Draskel.Online;

namespace Draskel.Client;

/// <summary>How a raid has ended for the player, whether he was there or not. Pages, rating, maps and reports read this record, not a frame: the running
/// session may be another one by then.</summary>
public sealed record RaidResult(UnfinishedRaid Raid, PlayerFate Fate, IReadOnlyList<InventoryItem> CarriedOut)
{
    public RaidEnd End => Fate.End;

    /// <summary>The player has all that he had brought, after a raid that was called off.</summary>
    public bool GotAllBack => Raid.Kit == null || CarriedOut.Count == Raid.Kit.Losable.Count();
    public PlayData Mode { get; } = GameAssets.All.Find<PlayData>(Raid.Mode) ?? GameManager.Instance!.PlayData;

    /// <summary>The raid's name for <c>Rating</c>, which counts each raid once.</summary>
    public string Name => ReconnectInformation.Read(Raid.Place)?.Raid ?? $"{Raid.HeardAt:O}";
}
