using System.Numerics;
using System.Text.Json;
using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Client.Playing;

/// <summary>Plays a new player's first evening, from the program's first start to the end of the lessons, much faster than in real time.
/// It fails where a player would give up: after a minute without progress at home, or four in a lesson or raid.</summary>
sealed class StoryRun
{
    /// <summary>What is remembered from one start of the program to the next.</summary>
    public sealed class StoryRecord
    {
        public float Seconds { get; set; }
        public int Restarts { get; set; }
        public DateTime? Began { get; set; }
        public List<string> Steps { get; set; } = [];
        public Dictionary<string, float> Firsts { get; set; } = [];
        public HashSet<string> Follies { get; set; } = [];
    }

    const float Step = 1f / 60, PatienceAtHome = 60, PatienceInLessons = 240, Settles = .9f, Says = 4;
    const int LongestRun = 60 * 60 * 240, PictureFrames = 3;

    readonly string folder;
    readonly OffscreenDisplay? still = OffscreenDisplay.IsPossible ? new(1280, 720) : null;
    readonly IFrameDisplay? screen = FrameOutput.Screen;
    readonly WindowInput input;
    readonly BeginnerRobot player;
    readonly bool restarts;
    readonly int seed;
    readonly RestartedPlayer<StoryRecord> lives;
    readonly StoryRecord evening;
    readonly TimeLimit limit;
    string step = "", lastPlace = "";
    float seconds, stepSince, progressAt;
    Vector2 stoodAt;

    StoryRun(RestartedPlayer<StoryRecord> lives, string folder, string[] words)
    {
        seed = SelfPlaySetup.Number(words, "--seed", 1);
        restarts = words.Contains("--restart-each-step");
        var clumsy = words.Contains("--clumsy");
        this.lives = lives;
        this.folder = folder;
        evening = lives.Memory;
        limit = new(words) { Began = evening.Began };
        seconds = stepSince = progressAt = evening.Seconds;
        input = still?.Input ?? new() { Window = new(1280, 720) };

        // The robot's mistakes depend on the seed and on the number of restarts, so a run with the same seed repeats them.
        player = new(input, clumsy ? seed + 1000 * evening.Restarts : null) { Follies = evening.Follies };
    }

    public static int Run(string folder, string[] words) => RestartedPlayer<StoryRecord>.Run(["story", folder, .. words], lives => Live(lives, folder, words));

    static int Live(RestartedPlayer<StoryRecord> lives, string folder, string[] words)
    {
        Directory.CreateDirectory(folder);
        Prefs.Set("avoid_ftue", 0);
        var run = new StoryRun(lives, folder, words);
        SelfPlaySetup.PrintFaults(LogType.Warning);
        return run.Play();
    }

    int Play()
    {
        Start();
        string? stuckAt = null;
        for (var frame = 0; stuckAt == null; frame++)
        {
            Scenes.AwaitLoading();
            player.Step();
            if (player.WantsToQuit) Restart(politely: false);
            Frame(drawn: false);
            if (GameManager.Instance is not { LocalView: not null } game) continue;
            limit.Begin();
            if (IsOver(game) || limit.IsOver) break;
            Follow(game);
            if (seconds - progressAt > (GameManager.IsAtHome ? PatienceAtHome : PatienceInLessons) || frame > LongestRun)
                stuckAt = $"{step}: {player.Doing}";
        }
        if (stuckAt != null) Save($"stuck at {step}");
        Console.WriteLine(JsonSerializer.Serialize(new
        {
            seed, steps = evening.Steps.Count, restarts = evening.Restarts, stuckAt,
            firstShot = First("shot"), firstLoot = First("loot"), firstExtraction = First("extraction"), firstUpgrade = First("upgrade"),
            end = Minutes(seconds),
        }));
        return stuckAt == null ? 0 : 1;
    }

    /// <summary>Whether the lessons are over. The battle pass is explained last.</summary>
    public static bool IsOver(GameManager game) =>
        game is { StoryIndex: >= Accounts.Story.LastChapter, currentState: GameManager.State.Lobby }
        && BattlePassManager.Instance is { BattlePassTutorialDone: true };

    /// <summary>Names the current step: the story's chapter, the place, the mission, and the open screen.</summary>
    public static string StepOf(GameManager game) =>
        $"{game.StoryIndex} {Place(game)} {Task?.IDMission ?? "waiting"} {UIManager.Instance?.GetVisibleScreen()?.Node.Name}".TrimEnd();

    static Accounts.Mission? Task => MissionManager.Instance?.Missions?.CurrentStoryMission;
    static string Place(GameManager game) => GameManager.IsInRaid ? game.PlayData.id : "home";

    /// <summary>Saves a picture of each new step, once its animations are over. If a line of dialogue is still appearing, the picture waits for it, but only
    /// for some seconds.</summary>
    void Follow(GameManager game)
    {
        var now = StepOf(game);
        if (now != step)
        {
            step = now;
            stepSince = seconds;
        }

        if (BeginnerRobot.IsListening && seconds - stepSince < Says) return;
        if (seconds - stepSince > Settles && !evening.Steps.Contains(step))
        {
            evening.Steps.Add(step);
            Console.Error.WriteLine($"{Minutes(seconds):0.0} {step}: {player.Doing}");
            Save(step);
            if (restarts) Restart(politely: true);
        }

        // Notes when the player last made progress in the story or in a mission. In raids after the very first one, walking counts, too, since these end by
        // themselves.
        var raid = Place(game);
        var place = $"{game.StoryIndex} {Place(game)} {Task?.IDMission} {Task?.CurrentProgress}";
        var here = Q.IsRunning && Q.FV.TryGet(Q.Me, out Transform3D at)
            ? new Vector2(at.Position.X.ToFloat(), at.Position.Z.ToFloat())
            : default;
        var hasMoved = raid is not ("home" or PlayData.Intro) && Vector2.Distance(here, stoodAt) > 3;
        if (place == lastPlace && !hasMoved) return;
        lastPlace = place;
        progressAt = seconds;
        stoodAt = here;
    }

    void Start()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => Note("shot", shot.Source));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, taken => Note("loot", taken.Picker));
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, left => Note("extraction", left.PlayerEntity));
        SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, _ => evening.Firsts.TryAdd("upgrade", seconds));
        Engine.ClientRandom.Seed(seed);
        Scenes.Load(GameScenes.Start);
    }

    void Restart(bool politely)
    {
        evening.Seconds = seconds;
        evening.Restarts++;
        evening.Began = limit.Began;
        lives.End(politely);
    }

    void Note(string what, EntityHandle who)
    {
        if (Q.IsMe(who)) evening.Firsts.TryAdd(what, seconds);
    }

    float? First(string what) => evening.Firsts.TryGetValue(what, out var at) ? Minutes(at) : null;
    static float Minutes(float seconds) => MathF.Round(seconds / 60, 1);

    void Frame(bool drawn)
    {
        FrameOutput.Screen = drawn ? screen : null;
        Engine.Engine.Frame(input, Step);
        seconds += Step;
    }

    void Save(string name)
    {
        if (still == null) return;
        for (var i = 0; i < PictureFrames; i++) Frame(drawn: true);
        WalkthroughRun.Save(still, Path.Combine(folder, $"{evening.Steps.Count:00} {name}.png"));
    }
}
