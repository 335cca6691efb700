using Draskel.Online;

namespace Draskel.Client;

/// How a raid has ended for the player, whoever has seen it. Pages, rating, maps and reports read it, and no frame: that may be another session's by now.
public sealed record RaidResult(UnfinishedRaid Raid, PlayerFate Fate, IReadOnlyList<InventoryItem> CarriedOut)
{
    public RaidEnd End => Fate.End;

    /// It was called off, and nobody has taken anything of what he had brought.
    public bool GotAllBack => Raid.Kit == null || CarriedOut.Count == Raid.Kit.Losable.Count();
    public PlayData Mode { get; } = GameAssets.All.Find<PlayData>(Raid.Mode) ?? GameManager.Instance!.PlayData;

    /// For the server, which counts each raid once.
    public string Name => ReconnectInformation.Read(Raid.Place)?.Raid ?? $"{Raid.HeardAt:O}";
}
