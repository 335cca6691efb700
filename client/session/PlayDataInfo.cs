using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>Which raids there are, and which one is chosen.</summary>
public sealed class PlayDataInfo
{
    private const string Otherwise = "desert";

    /// <summary>All raids, with the tutorial's.</summary>
    public PlayData[] AllPlayData { get; } = [.. GameAssets.All.All.OfType<PlayData>()];

    /// <summary>The raids that players may choose, in the order in which they are shown.</summary>
    public PlayData[] AvailablePlayData { get; init; } =
        [.. Content.Asset<StartContent>("start").Raids.Select(GameAssets.Find<PlayData>)];

    /// <summary>The raids into which another player may take this one along. Not the tutorial's, which would take the choice of raids from him.</summary>
    public IEnumerable<PlayData> SharedPlayData => AllPlayData.Where(static mode => mode.RaidId != PlayData.Intro);

    public PlayData? CurrentPlayData { get; private set; }

    /// <summary>The chosen raid is an easier version for new players, without keycards.</summary>
    public bool IsForNewcomers => CurrentPlayData is { } current && IsEasier(current);

    /// <summary>The last chosen raid, from the save.</summary>
    public string LastWorldSelectId { get; private set; } = Otherwise;

    /// <summary>True: only the player's squad plays the next raid, without other players, and without bots in their places.</summary>
    public bool SoloPlay { get; set; }

    public void SetCurrentPlayData(PlayData? playData) => CurrentPlayData = playData;
    public void SetCurrentPlayData(string id) => CurrentPlayData = GetPlayData(id);

    /// <summary>Null: no raid has this id.</summary>
    public PlayData? GetPlayData(string? id)
    {
        foreach (var playData in AllPlayData)
            if (playData.RaidId == id) return playData;
        return null;
    }

    /// <summary>Saves which raid is chosen. Until the player is connected, none is: then the choice from the last save is kept.</summary>
    public JsonObject ToSave() => new() { ["lastWorldSelect"] = CurrentPlayData?.RaidId ?? LastWorldSelectId };

    public void FromSave(JsonNode? section)
    {
        LastWorldSelectId = (string?)(section as JsonObject)?["lastWorldSelect"] ?? Otherwise;

        // The last raid may have been the tutorial's, which can't be chosen.
        if (!Array.Exists(AvailablePlayData, playData => playData.RaidId == LastWorldSelectId)) LastWorldSelectId = Otherwise;
        SoloPlay = false;
    }

    private bool IsEasier(PlayData mode) => Array.Exists(AvailablePlayData, raid => raid.FTUEVersion.Id == mode.Id);
}
