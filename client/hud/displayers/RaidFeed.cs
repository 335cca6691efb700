/*
 * Turns simulation events into short-lived news and kill lines, and draws them beside a board of
 * the leading teams. AddTo creates one feed and lends its paint methods to three rectangles. The
 * event handlers insert entries at the front of the lists, OnFrame ages and removes them, and the
 * painters place them by index. The board is rebuilt from the frame's teams on every paint, with
 * only the team names cached. The start of a game clears both lists and the names.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets.Raid;

namespace Draskel.Client;

/// Tells what happens elsewhere in the raid: who has beaten whom, and what concerns everybody.
public sealed class RaidFeed : Component
{
    const int MostKills = 5, MostNews = 3;
    /// <summary>
    /// Five kill steps come to 230 and three news steps to 216, which fit the heights of 240 and
    /// 300 given in AddTo. Change the limits, steps and rectangles together.
    /// </summary>
    const float KillSeconds = 6, KillStep = 46, NewsStep = 72;

    sealed class News(int icon, Color color, string title, string text)
    {
        public int Icon => icon;
        public Color Color => color;
        public string Title => title;
        public string Text => text;
        public float Age { get; set; }
    }

    sealed class Kill(string winner, int weapon, string loser, bool own)
    {
        public string Winner => winner;
        public int Weapon => weapon;
        public string Loser => loser;
        public bool Own => own;
        public float Age { get; set; }
    }

    readonly List<News> news = [];
    readonly List<Kill> kills = [];
    /// <summary>
    /// Reused by every paint to avoid a new array per frame. Entries past the current count are
    /// left over from earlier paints.
    /// </summary>
    readonly Standing[] standings = new Standing[9];

    /// Of teams: they are shown in every frame, and text is made only once.
    readonly Dictionary<int, string> names = [];

    public static void AddTo(UiRect hud)
    {
        var feed = new RaidFeed();
        // Only this rectangle holds the feed as a component; the other two just call its painters,
        // so entries age once per frame.
        hud.Add(new UiRect("News", At.TopLeft(240, -330, 420, 300)) { feed, new Painted(feed.PaintNews) { HitTarget = false } });
        hud.Add(new UiRect("Kills", At.TopRight(-190, -300, 340, 240)) { new Painted(feed.PaintKills) { HitTarget = false } });
        hud.Add(new UiRect("Board", At.TopRight(-190, -90, 340, 150)) { new Painted(feed.PaintBoard) { HitTarget = false } });
    }

    protected override void OnCreated()
    {
        // Cached names belong to the teams of one game, and would otherwise label the next game's
        // teams with the same numbers.
        MultiplayerManager.OnGameStarted.Subscribe(this, () =>
        {
            news.Clear();
            kills.Clear();
            names.Clear();
        });
        SimulationEvents.Subscribe<EventKilled>(this, NoteKill);
        SimulationEvents.Subscribe<EventScoreReach>(this, reached =>
        {
            // Comparing with true also covers a missing manager: the result is null then, and
            // nothing is told.
            if (GameManager.Instance?.IsInSameTeamAsLocal(reached.teamID) != true) return;
            if (reached.type == TypeScoreStreak.Extract) Tell(Icon.Helicopter, Theme.Own, "Extraction is open", "Call it from the zone.", "ui.extraction_open");
            else if (reached.type == TypeScoreStreak.DropPodKey) Tell(Icon.KeyCard, Theme.Gold, "A key card has landed", "It opens the next map.", "ui.toast");
            else if (reached.type == TypeScoreStreak.DropPod) Tell(Icon.Airdrop, Theme.Gold, "Supplies have landed", "Somebody else saw it too.", "ui.toast");
        });
        SimulationEvents.Subscribe<EventExtractionTriggered>(this, called =>
        {
            var ours = GameManager.Instance?.IsInSameTeamAsLocal(called.PlayerEntity) == true;
            if (ours) Tell(Icon.Helicopter, Theme.Own, "On my way", "Hold the zone!", "extraction.horn");
            else Tell(Icon.Helicopter, Theme.Danger, "Others call their helicopter", "They will be busy.", "ui.toast");
        });
        SimulationEvents.Subscribe<EventPlayerCommittedExtraction>(this, left =>
        {
            // The local player's own departure is not news to him.
            if (!Q.IsMe(left.PlayerEntity)) Tell(Icon.Helicopter, Theme.Muted, $"{GameManager.Instance?.GetName(left.PlayerEntity)} got away", "Fewer are left.", "ui.toast");
        });
    }

    protected override void OnFrame()
    {
        // Both loops run backwards, so that RemoveAt shifts only entries already visited. The age
        // is advanced inside the condition, once per entry and frame.
        for (var i = news.Count - 1; i >= 0; i--)
            if (Announcement.Life.IsOver(news[i].Age += Clock.Delta)) news.RemoveAt(i);
        for (var i = kills.Count - 1; i >= 0; i--)
            if ((kills[i].Age += Clock.Delta) > KillSeconds) kills.RemoveAt(i);
    }

    /// The newest is on top.
    void Tell(int icon, Color color, string title, string text, string sound)
    {
        news.Insert(0, new(icon, color, title, text));
        // One insertion can exceed the limit by only one, and the entry at this index is the
        // oldest.
        if (news.Count > MostNews) news.RemoveAt(MostNews);
        Sounds.Play(sound);
    }

    /// Enemies fall by the dozen: only players are told of.
    void NoteKill(EventKilled killed)
    {
        // The test is on the victim. The killer may be anything: one without a PlayerLink gets an
        // empty name and a skull in place of the gun.
        if (!Q.FP.Has<PlayerLink>(killed.character)) return;
        var manager = GameManager.Instance!;
        var byPlayer = Q.FP.Has<PlayerLink>(killed.killer);
        kills.Insert(0, new(byPlayer ? manager.GetName(killed.killer) : "", byPlayer ? Icon.Gun : Icon.Skull, manager.GetName(killed.character),
            Q.IsMe(killed.killer) || Q.IsMe(killed.character)));
        if (kills.Count > MostKills) kills.RemoveAt(MostKills);
    }

    void PaintNews(Painter paint, Rect area)
    {
        for (var i = 0; i < news.Count; i++)
            Announcement.Draw(paint, new(area.X, area.Y + i * NewsStep), news[i].Icon, news[i].Color, news[i].Title, news[i].Text, news[i].Age);
    }

    void PaintKills(Painter paint, Rect area)
    {
        for (var i = 0; i < kills.Count; i++)
            KillLine.Draw(paint, new(area.Right, area.Y + i * KillStep), kills[i].Winner, kills[i].Weapon, kills[i].Loser, kills[i].Own);
    }

    /// The teams with the most kills.
    void PaintBoard(Painter paint, Rect area)
    {
        if (!Q.IsPlaying) return;
        var count = 0;
        foreach (ref var team in Q.FP.Heap.List(Q.FP.Global.Teams))
        {
            // Stops before a tenth team would run past the end of the array.
            if (count == standings.Length) break;
            standings[count++] = new(NameOf(team.ID), team.Score, GameManager.Instance!.IsInSameTeamAsLocal(team.ID));
        }
        // Comparing b with a puts the highest score first. The span keeps leftovers beyond count
        // out of the sort.
        standings.AsSpan(0, count).Sort(static (a, b) => b.Score.CompareTo(a.Score));

        // The best three, or the best two and oneself.
        for (var i = 3; i < count; i++)
            if (standings[i].Own) standings[2] = standings[i];
        // If the player's team is sixth, it has just been copied from index 5 to index 2, so the
        // board shows the first, the second and his own. With two teams the slice is only two
        // long.
        Leaderboard.Draw(paint, area, standings.AsSpan(0, Math.Min(3, count)));
    }

    /// Of its first member.
    string NameOf(int team)
    {
        if (names.TryGetValue(team, out var name)) return name;
        // Takes the first member in the order of iteration, and keeps that name until the next
        // game starts.
        foreach (var entity in Q.FP.Each<PlayerLink>())
            if (Q.FP.Ref<PlayerLink>(entity).TeamID == team) return names[team] = GameManager.Instance!.GetName(entity);
        // The empty result isn't cached, so a team with no member found is looked up again on the
        // next paint.
        return "";
    }
}
