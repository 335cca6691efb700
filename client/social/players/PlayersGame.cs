using System.Text.Json;

namespace Draskel.Client;

/// The game of the player at this machine.
sealed class PlayersGame : IPlayersGame
{
    const string SquadPreference = "squad", RatingPreference = "owed_rating", MetPreference = "met";

    public bool IsAtHome => GameManager.IsAtHome;
    public PlayDataInfo Raids => GameManager.Instance!.PlayDataInfo;
    public string SessionVersion => MultiplayerManager.Instance?.AppVersion ?? "";

    public SquadMemberLoadout Loadout => PlayerDataManager.Instance is { } player
        ? new() { outfit_id = IdOf(player.LoadoutInfo.outfit), weapon_id = IdOf(player.LoadoutInfo.weapon), cosmeticInfo = player.CosmeticInfo } : new();

    public bool HasSpareWeapon => PlayerDataManager.Instance?.Stash.GetInventory(ItemType.Weapon) is { InventoryItems.Count: > 0 };

    public string LastSquad
    {
        get => Prefs.Get(SquadPreference, "");
        set
        {
            if (value == LastSquad) return;
            Prefs.Set(SquadPreference, value);

            // Saved at once, since it is needed after a crash.
            Prefs.Save();
        }
    }

    public OwedRating OwedBy(string server, string userId)
    {
        try
        {
            // Older games kept one record for each id, or one for all. It isn't deleted: the first server at which it is read may not be its own.
            var kept = Prefs.Get($"{RatingPreference} {server} {userId}", Prefs.Get($"{RatingPreference} {userId}", Prefs.Get(RatingPreference, "null")));
            if (JsonSerializer.Deserialize<OwedRating>(kept) is { Changes: not null, Raid: not null } owed && owed.UserId == userId) return owed with { Server = server };
        }
        catch (JsonException)
        {
            // The record is damaged: nothing is owed.
        }
        return new(userId, []) { Server = server };
    }

    public void Keep(OwedRating owed)
    {
        Prefs.Set($"{RatingPreference} {owed.Server} {owed.UserId}", JsonSerializer.Serialize(owed));
        Prefs.SaveSoon();
    }

    public string[] MetAt(string server) => Prefs.Get($"{MetPreference} {server}", "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    public void KeepMet(string server, string[] ids)
    {
        Prefs.Set($"{MetPreference} {server}", string.Join(' ', ids));
        Prefs.SaveSoon();
    }

    public string Region => MultiplayerManager.Region;
    public string? TempRegion { get => MultiplayerManager.TempRegion; set => MultiplayerManager.TempRegion = value; }

    public void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(room, region, players, mode);

    static string IdOf(InventoryItem item) => ItemConfigs.ConfigOf(item)?.ID ?? "";
}
