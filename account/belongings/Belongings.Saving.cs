using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// What a save holds of the player's belongings. Whenever the program ends, the next start finds each item in exactly one place.
public sealed partial class Belongings
{
    private readonly UnreadableRecords _unread = new();

    /// <summary>How many records of the backpack this game can't read. <c>LoadoutInfo</c> counts those of worn items.</summary>
    public int UnreadCount => _unread.Count;

    /// <summary>Whether an unfinished raid's record holds what the player wears and carries, except his outfit.</summary>
    private bool IsKitInRaid => _raid?.Kit != null;

    public JsonObject SaveLoadout()
    {
        var saved = (IsKitInRaid ? OutfitOf(_storedLoadout) : WithoutFreeWeapon(LoadoutInfo)).ToSave(_rules);
        saved["chosen"] = _chosen.ToSave(_rules);
        return saved;
    }

    /// <summary>Saves the items in the backpack and in the player's pocket and, at home, those on the ground. Saves none while the record of an unfinished raid
    /// holds the player's kit.</summary>
    public JsonArray SaveBackpack()
    {
        var (loadout, loose) = IsInSession ? Look() : (_storedLoadout, []);
        var items = IsKitInRaid ? [] : loadout.Backpack.Concat(loose);
        return _unread.WriteAll(items.Select(item => ItemRecord.Write(_rules, item)));
    }

    public void ReadLoadout(JsonNode? saved)
    {
        _storedLoadout = new();
        _storedLoadout.FromSave(_rules, saved);
        _chosen.FromSave(_rules, (saved as JsonObject)?["chosen"]);
    }

    /// <summary>Reads the items of the backpack. Call it after <c>ReadLoadout</c>, which replaces the whole loadout.</summary>
    public void ReadBackpack(JsonNode? saved)
    {
        _unread.Clear();
        _storedLoadout.Backpack = [.. _storedLoadout.Backpack, .. _unread.ReadAll(saved, record => ItemRecord.Read(_rules, record))];
    }
}
