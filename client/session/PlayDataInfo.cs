using System.Text.Json.Nodes;

namespace Draskel.Client;

/// Which raids there are, and which one is chosen.
public sealed class PlayDataInfo
{
    const string Otherwise = "desert";

    /// All raids, with the tutorial's.
    public PlayData[] playDatas { get; } = [.. GameAssets.All.All.OfType<PlayData>()];

    /// The raids that players may choose, in the order in which they are shown.
    public PlayData[] availablePlayDatas { get; init; } =
        [.. Content.Asset<StartContent>("start").Raids.Select(GameAssets.Find<PlayData>)];

    /// The raids into which another player may take this one along. Not the tutorial's, which would take the choice of raids from him.
    public IEnumerable<PlayData> sharedPlayDatas => playDatas.Where(static mode => mode.id != PlayData.Intro);

    public PlayData? currentPlayData { get; private set; }

    /// The chosen raid is an easier version for new players, without keycards.
    public bool IsForNewcomers => currentPlayData is { } current && IsEasier(current);

    /// The last chosen raid, from the save.
    public string lastWorldSelect_ID { get; private set; } = Otherwise;

    /// The next raid is played without opponents from outside, and without bots in their places.
    public bool soloPlay { get; set; }

    public void SetCurrentPlayData(PlayData? playData) => currentPlayData = playData;
    public void SetCurrentPlayData(string id) => currentPlayData = GetPlayData(id);

    /// Called in each frame of a raid, so it allocates nothing.
    public PlayData? GetPlayData(string? id)
    {
        foreach (var playData in playDatas)
            if (playData.id == id) return playData;
        return null;
    }

    /// Until the player is connected, no raid is chosen, and the last choice is saved again.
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
