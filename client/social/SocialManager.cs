using System.Text.RegularExpressions;

namespace Draskel.Client;

/// Who the player is to others.
public sealed record Account(string Id, string DisplayName);

public sealed record SquadMember(string Id, string DisplayName, bool IsReady);

/// The player's account and squad. So far both live on this machine: the squad is one player, who leads it.
public sealed partial class SocialManager : Manager<SocialManager>
{
    const string IdPreference = "account_id", NamePreference = "account_name", RatingPreference = "elo";

    public static Notice OnConnectedEvent { get; } = new();
    public static Notice OnAccountUpdated { get; } = new();
    public static Notice OnRaidSelected { get; } = new();

    /// A user's id, and whether he is ready now.
    public static Notice<string, bool> OnSquadMemberReadyStatusChanged { get; } = new();

    /// The old rating and the new one.
    public static Notice<int, int> OnELOChanged { get; } = new();

    /// Set before the game begins anew: the squad stays together.
    public static bool IsRestart { get; set; }

    /// Who invited the player, and whether the game was installed for it.
    public static string? FriendToAddOnBoot { get; set; }
    public static bool FriendToAddIsFromInstall { get; set; }

    /// Seconds until a squad begins without opponents from outside.
    public static int MaxTimeToFindMatch { get; set; } = 30;

    public Account Account { get; private set; } = new("", "");
    public bool IsReady { get; private set; }
    public int elo { get; private set; }
    public bool IsLeader => true;

    /// Somebody else plays too, or would.
    public bool IsInMatchOrFakeMatch => false;
    public IReadOnlyList<SquadMember> SquadMembers => [new(Account.Id, Account.DisplayName, IsReady)];

    public void SelectRaid(string raidID)
    {
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(raidID);
        IsReady = false;
        OnRaidSelected.Raise();
    }

    /// With everybody ready the raid begins.
    public void SetReadyStatus(bool ready)
    {
        IsReady = ready;
        OnSquadMemberReadyStatusChanged.Raise(Account.Id, ready);
        if (ready) MultiplayerManager.Instance!.ConnectToSessionGame(Account.Id, 1);
    }

    public void AddOrRemoveELO(int change)
    {
        var before = elo;
        elo = Math.Max(0, elo + change);
        Prefs.Set(RatingPreference, elo);
        Prefs.Save();
        OnELOChanged.Raise(before, elo);
    }

    public Task<bool> TrySetUsername(string username)
    {
        if (!Name().IsMatch(username))
        {
            DialogScreen.Show(DialogScreen.DialogType.Error, "Error",
                "Username must be between 4 and 20 characters\nand only contain letters, numbers, underscores and spaces",
                () => { }, null);
            return Task.FromResult(false);
        }
        Account = Account with { DisplayName = username };
        Prefs.Set(NamePreference, username);
        Prefs.Save();
        OnAccountUpdated.Raise();
        Tracking.SetUserProperty("Player_Name", username);
        return Task.FromResult(true);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        var id = Prefs.Get(IdPreference, "");
        if (id.Length == 0)
        {
            Prefs.Set(IdPreference, id = Guid.NewGuid().ToString());
            Prefs.Save();   // after a crash he would be somebody else
        }
        Account = new(id, Prefs.Get(NamePreference, "Rookie"));
        elo = Prefs.Get(RatingPreference, 0);
    }

    /// A frame later, when everybody who waits for it has started.
    protected override void OnStarted() => Invoke(OnConnectedEvent.Raise, 0);

    protected override void OnDisabled() => IsRestart = false;

    [GeneratedRegex(@"^[a-zA-Z0-9_ ]{4,20}\z")]
    private static partial Regex Name();
}
