using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>Which raids there are, and which one is chosen.</summary>
public sealed class PlayDataInfo
{
    const string Otherwise = "desert";

    /// <summary>All raids, with the tutorial's.</summary>
    public PlayData[] playDatas { get; } = [.. GameAssets.All.All.OfType<PlayData>()];

    /// <summary>The raids that players may choose, in the order in which they are shown.</summary>
    public PlayData[] availablePlayDatas { get; init; } =
        [.. Content.Asset<StartContent>("start").Raids.Select(GameAssets.Find<PlayData>)];

    /// <summary>The raids into which another player may take this one along. Not the tutorial's, which would take the choice of raids from him.</summary>
    public IEnumerable<PlayData> sharedPlayDatas => playDatas.Where(static mode => mode.id != PlayData.Intro);

    public PlayData? currentPlayData { get; private set; }

    /// <summary>The chosen raid is an easier version for new players, without keycards.</summary>
    public bool IsForNewcomers => currentPlayData is { } current && IsEasier(current);

    /// <summary>The last chosen raid, from the save.</summary>
    public string lastWorldSelect_ID { get; private set; } = Otherwise;

    /// <summary>True: only the player's squad plays the next raid, without other players, and without bots in their places.</summary>
    public bool soloPlay { get; set; }

    public void SetCurrentPlayData(PlayData? playData) => currentPlayData = playData;
    public void SetCurrentPlayData(string id) => currentPlayData = GetPlayData(id);

    /// <summary>Null: no raid has this id.</summary>
    public PlayData? GetPlayData(string? id)
    {
        foreach (var playData in playDatas)
            if (playData.id == id) return playData;
        return null;
    }

    /// <summary>Saves which raid is chosen. Until the player is connected, none is: then the choice from the last save is kept.</summary>
    public JsonObject ToSave() => new() { ["lastWorldSelect"] = currentPlayData?.id ?? lastWorldSelect_ID };

    public void FromSave(JsonNode? section)
    {
        lastWorldSelect_ID = (string?)(section as JsonObject)?["lastWorldSelect"] ?? Otherwise;

        // The last raid may have been the tutorial's, which can't be chosen.
        if (!Array.Exists(availablePlayDatas, playData => playData.id == lastWorldSelect_ID)) lastWorldSelect_ID = Otherwise;
        soloPlay = false;
    }

    bool IsEasier(PlayData mode) => Array.Exists(availablePlayDatas, raid => raid.FTUEVersion.Id == mode.Id);
}
