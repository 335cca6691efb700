using System.Text.Json;

namespace Draskel.Client;

/// <summary>The game of the player at this machine.</summary>
internal sealed class PlayersGame : IPlayersGame
{
    private const string SquadPreference = "squad", RatingPreference = "owed_rating", MetPreference = "met";

    /// <summary>For how long a relay may be silent until the player's character surely waits no longer.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1);

    public bool IsAtHome => GameManager.IsAtHome;

    public bool MayReturnToRaid => PlayerDataManager.Instance is { } player
        && player.Belongings.Raids.Any(static raid => !raid.IsGivenUp && raid.Silence < LongestWait);

    public PlayDataInfo Raids => GameManager.Instance!.PlayDataInfo;
    public string SessionVersion => MultiplayerManager.Instance?.AppVersion ?? "";

    public SquadMemberLoadout Loadout => PlayerDataManager.Instance is not { } player ? new() : new()
    {
        OutfitId = IdOf(player.LoadoutInfo.Outfit), WeaponId = IdOf(player.LoadoutInfo.Weapon), CosmeticInfo = player.CosmeticInfo,
    };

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

    public UnconfirmedRating OwedBy(string server, string userId)
    {
        try
        {
            // Older versions of the game saved this record without the server's name. The old record is kept, since the player may first log in to another
            // server than the one to which it belongs.
            var former = Prefs.Get($"{RatingPreference} {userId}", Prefs.Get(RatingPreference, "null"));
            var kept = JsonSerializer.Deserialize<UnconfirmedRating>(Prefs.Get($"{RatingPreference} {server} {userId}", former));
            if (kept is { Changes: not null, Raid: not null } && kept.UserId == userId) return kept with { Server = server };
        }
        catch (JsonException)
        {
            // The record is damaged: nothing is owed.
        }
        return new(userId, []) { Server = server };
    }

    public void Keep(UnconfirmedRating owed)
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

    private static string IdOf(InventoryItem item) => ItemConfigs.ConfigOf(item)?.ItemId ?? "";
}
