using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Kind = Draskel.Client.AnnoucementFeedUI.TypeFeedInfo;

namespace Draskel.Client;

/// Holds both feeds and the ribbon in the middle, and tells what clock and supplies have to say.
public sealed class AnnouncementDisplayer : Component
{
    const float BigSeconds = .5f, BigReadingSeconds = 2, Gap = 8;

    static readonly (float Seconds, Kind Kind, string Text)[] fallout =
    [
        (180, Kind.FalloutINFONormal, "Fallout in 3 minutes"),
        (60, Kind.FalloutINFONormal, "Fallout in 1 minute"),
        (30, Kind.FalloutINFOUrgent, "Fallout in 30 seconds"),
    ];

    /// Of the ribbon's middle below the top, and where it goes while the character stands there.
    const float High = -256, Low = -640;

    static readonly string[] ways = ["north", "north-east", "east", "south-east", "south", "south-west", "west", "north-west"];

    readonly UiRect _bigAnnouncementRect = new UiRect("Call-out", At.Top(0, High, CallOut.Width, CallOut.Height)).Inactive();
    readonly Text _bigAnnouncementMessage = HudParts.Label(Theme.Body);
    string _bigAnnouncementTitle = "";
    int bigIcon, falloutTold;
    (int Tick, int Team) reward;
    Sequence? _bigAnnouncementSequence;

    /// The ribbon is there.
    public bool IsCallingOut => _bigAnnouncementRect.Active;
    public AnnoucementFeedUI AnnoucementUI { get; } = new() { _listFeedInfo = Rows() };
    public AnnoucementFeedUI KillFeedUI { get; } = new KillFeedUI { _listFeedInfo = [new(Kind.killed, AnnoucementFeedKilled.Build)] };

    public static AnnouncementDisplayer Build()
    {
        var displayer = new AnnouncementDisplayer();
        var big = displayer._bigAnnouncementRect;
        big.Add(HudParts.Drawing(displayer.PaintBig));
        big.Add(HudParts.Pill("Message", At.Bottom(0, -30, 100, 40), displayer._bigAnnouncementMessage, Corner.Middle));
        _ = new UiRect("Announcements", At.Full())
        {
            displayer, big,
            new UiRect("News", At.TopLeft(240, -330, 420, 300)) { displayer.AnnoucementUI, new Row { Vertical = true, Spacing = Gap } },
            new UiRect("Kills", At.TopRight(-190, -300, 340, 240)) { displayer.KillFeedUI, new Row { Vertical = true, Spacing = Gap } },
        };
        return displayer;
    }

    public void ShowBigAnnouncement(string title, string message, int icon = Icon.Bell)
    {
        (_bigAnnouncementTitle, _bigAnnouncementMessage.Value, bigIcon) = (title, message, icon);
        _bigAnnouncementSequence?.Kill();
        _bigAnnouncementRect.Active = true;
        _bigAnnouncementSequence = Tweens.Sequence()
            .Append(_bigAnnouncementRect.Scale(1, BigSeconds).Ease(Ease.OutBack).From(Vector3.Zero))
            .Interval(BigReadingSeconds)
            .Append(_bigAnnouncementRect.Scale(0, BigSeconds).Ease(Ease.InBack))
            .Callback(() => _bigAnnouncementRect.Active = false);
    }

    public void CleanAnnoucement()
    {
        _bigAnnouncementRect.Active = false;
        AnnoucementUI.CleanFeedDisplayer();
        KillFeedUI.CleanFeedDisplayer();
    }

    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, _ => falloutTold = 0);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => falloutTold = 0);
        SimulationEvents.Subscribe<EventContainerSpawned>(this, OnDrop);
        SimulationEvents.Subscribe<EventOnTeamScoreReached>(this, reached =>
        {
            if (IsOurs(reached.teamID)) AnnoucementUI.DisplayFeedInfo(Kind.GoalReached, null);
        });
        SimulationEvents.Subscribe<EventScoreReach>(this, reached =>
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
        if (_bigAnnouncementRect.Active) KeepClear();
        if (!Q.IsPlaying || !GlobalAccessor.TryGetRaidTimer(out var left) || left <= 0) return;
        for (; falloutTold < fallout.Length && left <= fallout[falloutTold].Seconds; falloutTold++)
            AnnoucementUI.DisplayFeedInfo(fallout[falloutTold].Kind, [fallout[falloutTold].Text]);
    }

    static bool IsOurs(int team) => Q.IsPlaying && GameManager.Instance!.IsInSameTeamAsLocal(team);

    static AnnoucementFeedUI.FeedInfo[] Rows() =>
    [
        new(Kind.killed, AnnoucementFeedKilled.Build),
        Info(Kind.InfoBuild, Icon.Info, Theme.Text),
        Info(Kind.AllyDown, Icon.Heart, Theme.Own),
        Info(Kind.AllyDie, Icon.Skull, Theme.Own),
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
        var (kind, title) = spawned.type == LootPointType.Drop ? (Kind.SupplyDrop, "Supply Drop") : (Kind.KeyCard, "Keycard Drop");
        AnnoucementUI.DisplayFeedInfo(kind, [$"{title}{Place(spawned.container)}", $"{spawned.Context}{Owner(spawned)}"], spawned.container);
    }

    /// Whose it is, if it is a reward.
    string Owner(EventContainerSpawned spawned) => reward.Tick != spawned.Tick ? "" : IsOurs(reward.Team) ? ": yours" : " of others";

    /// From the local player.
    static string Place(EntityHandle drop)
    {
        if (!Q.FP.TryGet(drop, out Transform3D there) || !Q.FP.TryGet(Q.Me, out Transform3D here)) return "";
        var way = (there.Position - here.Position).ToVector().XZ();
        var eighth = (int)MathF.Round(MathF.Atan2(way.X, way.Y) / MathF.Tau * ways.Length + ways.Length) % ways.Length;
        return $", {way.Length():0} m {ways[eighth]}";
    }

    /// The camera leads the aim, which can bring the character under the ribbon.
    void KeepClear()
    {
        const float under = .58f, clear = .5f;
        if (CameraManager.HeightOfLocalPlayer is not { } height) return;
        var isHigh = _bigAnnouncementRect.Anchored.Y == High;
        if (isHigh ? height > under : height < clear) _bigAnnouncementRect.Anchored = new(0, isHigh ? Low : High);
    }

    void PaintBig(Painter paint, Rect area) =>
        CallOut.Draw(paint, area.Centre, bigIcon, _bigAnnouncementTitle, ButtonStyle.Own, Motion.CallOut);
}
