using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// Whatever happens to the program, the next start finds everything in exactly one place.
public sealed partial class Belongings
{
    private readonly UnreadRecords _unread = new();

    /// In the backpack: `LoadoutInfo` counts what was worn.
    public int UnreadCount => _unread.Count;

    /// A raid that runs ends with the program. Alone, nobody is cheated if the player then still has what he wore;
    /// where others play, he has left them.
    private bool IsPlayingAlone => IsInSession && _isAtStake && _isAlone;

    /// Also before the raid begins: what he has brought stands there already, and he may come back to it.
    private bool IsPlayingWithOthers => _game != null && _stay == Stay.Raid && !_isAlone && !_isDecided;

    public JsonObject SaveLoadout()
    {
        var loadout = IsInSession ? Look().Loadout : LoadoutInfo;
        return (IsPlayingWithOthers ? OutfitOf(loadout) : loadout).ToSave(_rules);
    }

    /// Also what lies about at home. A raid keeps it.
    public JsonArray SaveBackpack()
    {
        var (loadout, loose) = IsInSession ? Look() : (LoadoutInfo, []);
        var items = IsPlayingWithOthers || (IsInSession && _isAtStake) ? [] : loadout.backpack.Concat(loose);
        return _unread.WriteAll(items.Select(item => ItemRecord.Write(_rules, item)));
    }

    public JsonArray SaveLostLoadouts() => LostLoadouts.ToSave(withRunning: !IsPlayingAlone);

    public void ReadLoadout(JsonNode? saved)
    {
        LoadoutInfo = new();
        LoadoutInfo.FromSave(_rules, saved);
    }

    /// After the loadout.
    public void ReadBackpack(JsonNode? saved)
    {
        _unread.Clear();
        var items = _unread.ReadAll(saved, record => ItemRecord.TryRead(_rules, record, out var item) ? item : throw new FormatException());
        LoadoutInfo.backpack = [.. LoadoutInfo.backpack, .. items];
    }
}
