using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Kind = Draskel.Client.AnnouncementFeedUI.TypeFeedInfo;

namespace Draskel.Client;

/// <summary>Holds the feeds of news and of kills, and two panels. It announces the raid's last minutes, supplies, keycards and the open way out.</summary>
public sealed partial class AnnouncementDisplayer : Component, IPausesWithRaid
{
    public const float Gap = 8;
    private const float LastMinute = 60;

    /// <summary>Once it was announced that a player has picked up a keycard, it isn't announced again for this many seconds if he drops the same card and takes
    /// it back.</summary>
    private const float SecondsOfCard = 30;

    private static readonly (float Seconds, Kind Kind, string Text)[] Fallout =
    [
        (180, Kind.FalloutINFONormal, "Fallout in 3 minutes"),
        (LastMinute, Kind.FalloutINFONormal, "Fallout in 1 minute"),
        (30, Kind.FalloutINFOUrgent, "Fallout in 30 seconds"),
    ];

    private static readonly string[] Ways = ["north", "north-east", "east", "south-east", "south", "south-west", "west", "north-west"];

    private readonly Dictionary<(EntityHandle Picker, int Card), float> _announcedCards = [];

    /// <summary>Mates whose broken connection was already announced. They are known by name, because in a match a mate gets new characters even while he is
    /// away.</summary>
    private readonly HashSet<string> _cutOff = [];

    private int _announcedFallouts;
    private (int Tick, int Team) _reward;

    public AnnouncementFeedUI AnnouncementUI { get; } = new() { ListFeedInfo = Rows() };
    public AnnouncementFeedUI KillFeedUI { get; } = new KillFeedUI { ListFeedInfo = [new(Kind.Killed, AnnouncementFeedKilled.Build)] };

    public static AnnouncementDisplayer Build()
    {
        var displayer = new AnnouncementDisplayer();
        displayer.FillPanels();
        _ = new UiRect("Announcements", At.Full())
        {
            displayer, displayer.BigAnnouncementRect, displayer.NotificationRect,
            new UiRect("News", At.TopLeft(240, -330, 420, 300)) { displayer.AnnouncementUI, new Row { Vertical = true, Spacing = Gap } },
            new UiRect("Kills", At.TopRight(-190, -300, 340, 240)) { displayer.KillFeedUI, new Row { Vertical = true, Spacing = Gap } },
        };
        return displayer;
    }

    public void CleanAnnouncement()
    {
        BigAnnouncementRect.Active = NotificationRect.Active = false;
        _unread.Clear();
        _announcedCards.Clear();
        AnnouncementUI.CleanFeedDisplayer();
        KillFeedUI.CleanFeedDisplayer();
        _cutOff.Clear();
    }

    /// <summary>Announces each break of a mate's connection once, however often it is reported.</summary>
    public void ReportConnection(string mate, bool isCutOff)
    {
        if (!isCutOff) _cutOff.Remove(mate);
        else if (_cutOff.Add(mate)) AnnouncementUI.DisplayFeedInfo(Kind.AllyLeft, [$"{mate} has lost the line"]);
    }

    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, _ => _announcedFallouts = 0);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => _announcedFallouts = 0);
        SimulationEvents.SubscribeTrue<EventContainerSpawned>(this, OnDrop);
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, OnTaken);
        SimulationEvents.Subscribe<EventOnTeamScoreReached>(this, reached =>
        {
            if (IsOurs(reached.TeamId)) AnnouncementUI.DisplayFeedInfo(Kind.GoalReached, null);
        });
        SimulationEvents.SubscribeTrue<EventScoreReach>(this, reached =>
        {
            _reward = (reached.Tick, reached.TeamId);
            if (reached.Type != TypeScoreStreak.Extract || !IsOurs(reached.TeamId) || RaidEndManager.Instance is { IsOver: true }) return;
            ShowBigAnnouncement("Extraction open", "Call it from the zone.", Icon.Helicopter);
            Sounds.Play("ui.extraction_open");
        });
        MultiplayerManager.OnLobbyStarted.Subscribe(this, CleanAnnouncement);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, CleanAnnouncement);
        this.LogLife("AnnouncementDisplayer");
    }

    protected override void OnFrame()
    {
        WaitForReader();
        if (!Q.IsPlaying || !GlobalAccessor.TryGetRaidTimer(out var left) || left <= 0) return;
        for (; _announcedFallouts < Fallout.Length && left <= Fallout[_announcedFallouts].Seconds; _announcedFallouts++)
        {
            var (seconds, kind, text) = Fallout[_announcedFallouts];

            // Skips warnings that are out of date: a player who returns a minute before the end must not read that he has three minutes.
            if (left < seconds - 1 && RaidEndManager.Instance is { HasReturned: true }) continue;
            AnnouncementUI.DisplayFeedInfo(kind, [text]);
            if (seconds != LastMinute) continue;

            // The ribbon is true until the next warning comes.
            var told = _announcedFallouts + 1;
            ShowBigAnnouncement("Last minute!", "Nobody who stays survives the fallout.", Icon.Clock, ButtonStyle.Danger, () => _announcedFallouts == told);
        }
    }

    private static bool IsOurs(int team) => Q.IsPlaying && GameManager.Instance!.IsInSameTeamAsLocal(team);

    private static AnnouncementFeedUI.FeedInfo[] Rows() =>
    [
        new(Kind.Killed, AnnouncementFeedKilled.Build),
        Info(Kind.InfoBuild, Icon.Info, Theme.Text),
        Info(Kind.AllyDown, Icon.Heart, Theme.Own),
        Info(Kind.AllyDie, Icon.Skull, Theme.Own),
        Info(Kind.AllyLeft, Icon.Exit, Theme.Own),
        Info(Kind.CallExtractEnemy, Icon.Helicopter, Theme.Danger),
        Info(Kind.CallExtractAlly, Icon.Helicopter, Theme.Own),
        Info(Kind.ExtractEnemy, Icon.Check, Theme.Danger),
        Info(Kind.ExtractAlly, Icon.Check, Theme.Own),
        Info(Kind.SupplyDrop, Icon.Airdrop, Theme.Gold),
        Info(Kind.FalloutINFONormal, Icon.Clock, Theme.Gold),
        Info(Kind.FalloutINFOUrgent, Icon.Warning, Theme.Danger),
        Info(Kind.KillHimSelf, Icon.Skull, Theme.Muted),
        Info(Kind.GoalReached, Icon.Trophy, Theme.Own, "Goal reached"),
        Info(Kind.EnemyDown, Icon.Crosshairs, Theme.Danger),
        Info(Kind.KeyCard, Icon.KeyCard, Theme.Gems),
    ];

    private static AnnouncementFeedUI.FeedInfo Info(Kind kind, int icon, Color color, string text = "") =>
        new(kind, () => AnnouncementFeedInfo.Build(icon, color, text));

    private void OnDrop(EventContainerSpawned spawned)
    {
        if (!Q.IsPlaying) return;
        var hasCard = spawned.Type == LootPointType.DropKeyCard && KeyCards.AreSought(Q.FV);
        var (kind, title) = hasCard ? (Kind.KeyCard, "Keycard Drop") : (Kind.SupplyDrop, "Supply Drop");
        AnnouncementUI.DisplayFeedInfo(kind, [$"{title}{Place(spawned.Container)}", $"{spawned.Context}{Owner(spawned)}"], spawned.Container);
    }

    /// <summary>Announces that another player has taken the last keycard. The local player can still get it, because a player who falls drops his
    /// keycard.</summary>
    private void OnTaken(EventOnPickablePickedUp taken)
    {
        if (!Q.IsPlaying || Q.IsMe(taken.Picker)) return;
        if (!KeyCards.IsCard(Q.FV, taken.Pickable.InventoryItem) || !KeyCards.AreLost(Q.FV)) return;
        var pickUp = (taken.Picker, taken.Pickable.InventoryItem.InstanceId);
        if (_announcedCards.TryGetValue(pickUp, out var told) && Clock.Time < told + SecondsOfCard) return;
        _announcedCards[pickUp] = Clock.Time;
        var isMate = GameManager.Instance!.IsInSameTeamAsLocal(taken.Picker);
        var news = $"{GameManager.Instance.GetName(taken.Picker)} has the keycard";
        AnnouncementUI.DisplayFeedInfo(Kind.KeyCard, [news, isMate ? "" : "Beat them to get it"]);
    }

    /// <summary>Says whose reward the supplies are. Empty: nobody's.</summary>
    private string Owner(EventContainerSpawned spawned) => _reward.Tick != spawned.Tick ? ""
        : !IsOurs(_reward.Team) ? ": another squad's"
        : ScoreStreakConfigDropPod.IsGolden(Q.FP, spawned.Container) ? ": your golden pod"
        : ": yours";

    /// <summary>How far away and in which direction the drop lies, seen from the local player.</summary>
    private static string Place(EntityHandle drop)
    {
        if (!Q.FP.TryGet(drop, out Transform3D there) || !Q.FP.TryGet(Q.Me, out Transform3D here)) return "";
        var way = (there.Position - here.Position).ToVector().XZ();
        var eighth = (int)MathF.Round(MathF.Atan2(way.X, way.Y) / MathF.Tau * Ways.Length + Ways.Length) % Ways.Length;
        return $", {way.Length():0} m {Ways[eighth]}";
    }
}
