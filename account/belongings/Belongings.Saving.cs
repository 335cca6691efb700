using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// Whatever happens to the program, the next start finds everything in exactly one place.
public sealed partial class Belongings
{
    private readonly UnreadableRecords _unread = new();

    /// In the backpack: `LoadoutInfo` counts what was worn.
    public int UnreadCount => _unread.Count;

    /// His raid's record has all but his outfit.
    private bool IsKitInRaid => _raid?.Kit != null;

    public JsonObject SaveLoadout()
    {
        var saved = (IsKitInRaid ? OutfitOf(_apart) : WithoutFreeWeapon(LoadoutInfo)).ToSave(_rules);
        saved["chosen"] = _chosen.ToSave(_rules);
        return saved;
    }

    /// Also what lies about at home.
    public JsonArray SaveBackpack()
    {
        var (loadout, loose) = IsInSession ? Look() : (_apart, []);
        var items = IsKitInRaid ? [] : loadout.backpack.Concat(loose);
        return _unread.WriteAll(items.Select(item => ItemRecord.Write(_rules, item)));
    }

    public void ReadLoadout(JsonNode? saved)
    {
        _apart = new();
        _apart.FromSave(_rules, saved);
        _chosen.FromSave(_rules, (saved as JsonObject)?["chosen"]);
    }

    /// After the loadout.
    public void ReadBackpack(JsonNode? saved)
    {
        _unread.Clear();
        _apart.backpack = [.. _apart.backpack, .. _unread.ReadAll(saved, record => ItemRecord.Read(_rules, record))];
    }
}
