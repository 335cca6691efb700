using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Kind = Draskel.Client.AnnoucementFeedUI.TypeFeedInfo;

namespace Draskel.Client;

/// <summary>Holds the feeds of news and of kills, and two panels. It announces the raid's last minutes, supplies, keycards and the open way out.</summary>
public sealed partial class AnnouncementDisplayer : Component, IPausesWithRaid
{
    public const float Gap = 8;
    const float LastMinute = 60;

    /// <summary>Once it was announced that a player has picked up a keycard, it isn't announced again for this many seconds if he drops the same card and takes
    /// it back.</summary>
    const float SecondsOfCard = 30;

    static readonly (float Seconds, Kind Kind, string Text)[] fallout =
    [
        (180, Kind.FalloutINFONormal, "Fallout in 3 minutes"),
        (LastMinute, Kind.FalloutINFONormal, "Fallout in 1 minute"),
        (30, Kind.FalloutINFOUrgent, "Fallout in 30 seconds"),
    ];

    static readonly string[] ways = ["north", "north-east", "east", "south-east", "south", "south-west", "west", "north-west"];

    readonly Dictionary<(EntityHandle Picker, int Card), float> announcedCards = [];

    /// <summary>Mates whose broken connection was already announced. They are known by name, because in a match a mate gets new characters even while he is
    /// away.</summary>
    readonly HashSet<string> cutOff = [];

    int announcedFallouts;
    (int Tick, int Team) reward;

    public AnnoucementFeedUI AnnoucementUI { get; } = new() { _listFeedInfo = Rows() };
    public AnnoucementFeedUI KillFeedUI { get; } = new KillFeedUI { _listFeedInfo = [new(Kind.killed, AnnoucementFeedKilled.Build)] };

    public static AnnouncementDisplayer Build()
    {
        var displayer = new AnnouncementDisplayer();
        displayer.FillPanels();
        _ = new UiRect("Announcements", At.Full())
        {
            displayer, displayer._bigAnnouncementRect, displayer._notificationRect,
            new UiRect("News", At.TopLeft(240, -330, 420, 300)) { displayer.AnnoucementUI, new Row { Vertical = true, Spacing = Gap } },
            new UiRect("Kills", At.TopRight(-190, -300, 340, 240)) { displayer.KillFeedUI, new Row { Vertical = true, Spacing = Gap } },
        };
        return displayer;
    }

    public void CleanAnnoucement()
    {
        _bigAnnouncementRect.Active = _notificationRect.Active = false;
        unread.Clear();
        announcedCards.Clear();
        AnnoucementUI.CleanFeedDisplayer();
        KillFeedUI.CleanFeedDisplayer();
        cutOff.Clear();
    }

    /// <summary>Announces each break of a mate's connection once, however often it is reported.</summary>
    public void ReportConnection(string mate, bool isCutOff)
    {
        if (!isCutOff) cutOff.Remove(mate);
        else if (cutOff.Add(mate)) AnnoucementUI.DisplayFeedInfo(Kind.AllyLeft, [$"{mate} has lost the line"]);
    }

    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, _ => announcedFallouts = 0);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => announcedFallouts = 0);
        SimulationEvents.SubscribeTrue<EventContainerSpawned>(this, OnDrop);
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, OnTaken);
        SimulationEvents.Subscribe<EventOnTeamScoreReached>(this, reached =>
        {
            if (IsOurs(reached.teamID)) AnnoucementUI.DisplayFeedInfo(Kind.GoalReached, null);
        });
        SimulationEvents.SubscribeTrue<EventScoreReach>(this, reached =>
        {
            reward = (reached.Tick, reached.teamID);
            if (reached.type != TypeScoreStreak.Extract || !IsOurs(reached.teamID)) return;
            ShowBigAnnouncement("Extraction open", "Call it from the zone.", Icon.Helicopter);
            Sounds.Play("ui.extraction_open");
        });
        MultiplayerManager.OnLobbyStarted.Subscribe(this, CleanAnnoucement);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, CleanAnnoucement);
        this.LogLife("AnnoucementDisplayer");
    }

    protected override void OnFrame()
    {
        WaitForReader();
        if (!Q.IsPlaying || !GlobalAccessor.TryGetRaidTimer(out var left) || left <= 0) return;
        for (; announcedFallouts < fallout.Length && left <= fallout[announcedFallouts].Seconds; announcedFallouts++)
        {
            var (seconds, kind, text) = fallout[announcedFallouts];

            // Skips warnings that are out of date: a player who returns a minute before the end must not read that he has three minutes.
            if (left < seconds - 1 && RaidEndManager.Instance is { HasReturned: true }) continue;
            AnnoucementUI.DisplayFeedInfo(kind, [text]);
            if (seconds != LastMinute) continue;

            // The ribbon is true until the next warning comes.
            var told = announcedFallouts + 1;
            ShowBigAnnouncement("Last minute!", "Nobody who stays survives the fallout.", Icon.Clock, ButtonStyle.Danger, () => announcedFallouts == told);
        }
    }

    static bool IsOurs(int team) => Q.IsPlaying && GameManager.Instance!.IsInSameTeamAsLocal(team);

    static AnnoucementFeedUI.FeedInfo[] Rows() =>
    [
        new(Kind.killed, AnnoucementFeedKilled.Build),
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

    static AnnoucementFeedUI.FeedInfo Info(Kind kind, int icon, Color color, string text = "") =>
        new(kind, () => AnnoucementFeedInfo.Build(icon, color, text));

    void OnDrop(EventContainerSpawned spawned)
    {
        if (!Q.IsPlaying) return;
        var hasCard = spawned.type == LootPointType.DropKeyCard && KeyCards.AreSought(Q.FV);
        var (kind, title) = hasCard ? (Kind.KeyCard, "Keycard Drop") : (Kind.SupplyDrop, "Supply Drop");
        AnnoucementUI.DisplayFeedInfo(kind, [$"{title}{Place(spawned.container)}", $"{spawned.Context}{Owner(spawned)}"], spawned.container);
    }

    /// <summary>Announces that another player has taken the last keycard. The local player can still get it, because a player who falls drops his
    /// keycard.</summary>
    void OnTaken(EventOnPickablePickedUp taken)
    {
        if (!Q.IsPlaying || Q.IsMe(taken.Picker)) return;
        if (!KeyCards.IsCard(Q.FV, taken.Pickable.InventoryItem) || !KeyCards.AreLost(Q.FV)) return;
        var pickUp = (taken.Picker, taken.Pickable.InventoryItem.InstanceID);
        if (announcedCards.TryGetValue(pickUp, out var told) && Clock.Time < told + SecondsOfCard) return;
        announcedCards[pickUp] = Clock.Time;
        var isMate = GameManager.Instance!.IsInSameTeamAsLocal(taken.Picker);
        var news = $"{GameManager.Instance.GetName(taken.Picker)} has the keycard";
        AnnoucementUI.DisplayFeedInfo(Kind.KeyCard, [news, isMate ? "" : "Beat them to get it"]);
    }

    /// <summary>Says whose reward the supplies are. Empty: nobody's.</summary>
    string Owner(EventContainerSpawned spawned) => reward.Tick != spawned.Tick ? ""
        : !IsOurs(reward.Team) ? ": another squad's"
        : ScoreStreakConfig_DropPod.IsGolden(Q.FP, spawned.container) ? ": your golden pod"
        : ": yours";

    /// <summary>How far away and in which direction the drop lies, seen from the local player.</summary>
    static string Place(EntityHandle drop)
    {
        if (!Q.FP.TryGet(drop, out Transform3D there) || !Q.FP.TryGet(Q.Me, out Transform3D here)) return "";
        var way = (there.Position - here.Position).ToVector().XZ();
        var eighth = (int)MathF.Round(MathF.Atan2(way.X, way.Y) / MathF.Tau * ways.Length + ways.Length) % ways.Length;
        return $", {way.Length():0} m {ways[eighth]}";
    }
}
