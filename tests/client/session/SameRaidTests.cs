namespace Draskel.Client.Tests;

/// <summary>A player who comes back to his raid sees what he would see if he had never left.</summary>
[Collection("client")]
public sealed class SameRaidTests
{
    // `TicksToSettle`: how long the test waits after the player's return before it compares. The dead lie in the raid for four seconds, and until then they may
    // look different to a player who was away.
    private const int TicksAway = 300, TicksToSettle = 300, TicksBetween = 60, SecondsOfRaid = 40;

    private static readonly string[] News = ["/Seats", "/Announcements"];

    /// <summary>Names of entities that aren't compared. How they look depends on what was in them, and a player who comes back can't know that once they are
    /// empty.</summary>
    private static readonly string[] Rubble = ["Supply Drop", "Keycard", "Case"];

    [Theory]
    [InlineData("desert", 5)]
    [InlineData("rome", 3)]
    public void Who_comes_back_finds_all_as_if_he_had_never_left(string mode, int seed)
    {
        var tape = new RaidTape(mode);
        using (var player = new Seat(mode, seed)) player.Record(tape);
        var moments = new List<int>();
        for (var tick = 700 + new Random(seed).Next(200); tick + TicksToSettle + 60 < tape.Length; tick += TicksAway + TicksToSettle + TicksBetween) moments.Add(tick);

        List<Dictionary<string, string>> stayed, returned;
        using (var player = new Seat(mode, seed)) stayed = player.Watch(tape, moments, isAway: false);
        using (var player = new Seat(mode, seed)) returned = player.Watch(tape, moments, isAway: true);
        var wrong = new List<string>();
        foreach (var (moment, right, found) in moments.Zip(stayed, returned))
            foreach (var key in right.Keys.Union(found.Keys).Where(IsTold).Order())
            {
                var (one, other) = (right.GetValueOrDefault(key, "-"), found.GetValueOrDefault(key, "-"));
                if (one != other && one != Seen.Moving && other != Seen.Moving) wrong.Add($"{moment}  {key}:  {one}  >  {other}");
            }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong.Take(40)));
    }

    /// <summary>The player has pressed "Board", and no more messages reach him.</summary>
    [Fact]
    public void Whose_line_broke_as_he_boarded_has_carried_out_his_things()
    {
        var tape = new RaidTape("desert");
        using (var player = new Seat("desert", 2)) player.Record(tape, seconds: 13, board: 580);
        using (var player = new Seat("desert", 2)) player.ReturnAboard(tape, 700);
    }

    /// <summary>Whether this entry is compared. Compared are the HUD, except for news, which is shown only once, and the raid's entities, except for
    /// <c>Rubble</c>.</summary>
    private static bool IsTold(string key) => key.StartsWith("HUD/Raid HUD") ? !News.Any(key.Contains) : key.Contains('#') && !Rubble.Any(key.StartsWith);

    /// <summary>One run of the client, from its start to its end. It records a raid, or plays a recorded one again.</summary>
    private sealed class Seat : PlayedTest
    {
        private const float Step = 1f / 60;

        public Seat(string mode, int seed)
        {
            StartAtHome();
            LearnMoves();
            Robot.Arm();
            Frame(4);
            SocialManager.Instance!.Choice.SelectRaid(mode);
            Engine.ClientRandom.Seed(seed);
        }

        public void ReturnAboard(RaidTape tape, int tick)
        {
            MultiplayerManager.Instance!.Reconnect(tape.PlayFrom(tick));
            Until(static () => UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen, "The way home");
            Assert.False(PlayerDataManager.Instance!.LoadoutInfo.Weapon.IsNull());
            Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
        }

        public void Record(RaidTape tape, int seconds = SecondsOfRaid, int board = 0)
        {
            MultiplayerManager.Instance!.ConnectToSessionGame(tape, 1);
            var robot = new Robot(Input);
            for (var left = seconds * 60; left > 0; left--)
            {
                robot.Step();
                if (robot.Doing is "extracted" or "dead") left = Math.Min(left, 300);
                Frame(1, Step);
                tape.Pass(TimeSpan.FromSeconds(Step));
                if (board == 0 || !Q.IsPlaying || Q.FV.Number < board) continue;
                board = 0;
                tape.Change(Board);
            }

            // Removes the errors that the client has logged: `Board` changes only the relay's frame, so the client's own frame differed from it.
            Faults();

            static void Board(Frame frame)
            {
                frame.Ref<PlayerCharacter>(Q.Me).Extracted = true;
                foreach (var exit in frame.Each<Extraction>())
                    if (GameManager.Instance!.IsInSameTeamAsLocal(frame.Ref<Extraction>(exit).TeamId)) frame.Heap.List(frame.Ref<Extraction>(exit).ExtractedPlayers).Add(Q.Me);
            }
        }

        /// <summary>What can be seen some seconds after each of the moments. <c>isAway</c>: the player was away, and comes back at that moment.</summary>
        public List<Dictionary<string, string>> Watch(RaidTape tape, List<int> moments, bool isAway)
        {
            var playback = tape.Play();
            MultiplayerManager.Instance!.ConnectToSessionGame(playback, 1);
            var seen = new List<Dictionary<string, string>>();
            foreach (var moment in moments)
            {
                if (isAway)
                {
                    PlayTo(moment - TicksAway);
                    MultiplayerManager.OnDisconnectedEvent.Raise();
                    Frame(1, Step);
                    MultiplayerManager.Instance!.Reconnect(playback = tape.PlayFrom(moment));
                }
                PlayTo(moment + TicksToSettle);
                seen.Add(Seen.Still(Pass));
            }
            return seen;

            void PlayTo(int tick)
            {
                for (var frames = 0; !Q.IsRunning || Q.FV.RuntimeConfig.IsLobby || Q.FV.Number < tick; frames++)
                {
                    Assert.True(frames < 9000, $"Tick {tick} never came. {string.Join('\n', Faults())}");
                    Pass(1);
                }
            }

            void Pass(int frames)
            {
                for (; frames > 0; frames--)
                {
                    Frame(1, Step);
                    playback.Pass();

                    // Closes the bag, which opens when the recorded robot opens a box. An open bag pauses what lies behind it, but a player who comes back
                    // later has no open bag.
                    if (UIManager.Instance!.GetScreen<InventoryScreen>() is { IsOpen: true } bag) bag.Hide();
                }
            }
        }
    }
}
