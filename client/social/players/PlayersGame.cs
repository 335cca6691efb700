using System.Text.Json;

namespace Draskel.Client;

/// The one at this machine.
sealed class PlayersGame : IPlayersGame
{
    const string SquadPreference = "squad", RatingPreference = "owed_rating";

    public bool IsAtHome => GameManager.Instance is { currentState: GameManager.State.Lobby };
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

            // At once: nobody knows when the program will crash.
            Prefs.Save();
        }
    }

    public OwedRating? OwedRating
    {
        get
        {
            try
            {
                return JsonSerializer.Deserialize<OwedRating>(Prefs.Get(RatingPreference, "null"));
            }
            catch (JsonException)
            {
                return null;
            }
        }
        set
        {
            Prefs.Set(RatingPreference, JsonSerializer.Serialize(value));
            Prefs.SaveSoon();
        }
    }

    public string Region => MultiplayerManager.Region;
    public string? TempRegion { get => MultiplayerManager.TempRegion; set => MultiplayerManager.TempRegion = value; }

    public void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(room, region, players, mode);

    static string IdOf(InventoryItem item) => ItemConfigs.ConfigOf(item)?.ID ?? "";
}
