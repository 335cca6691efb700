using System.Numerics;
using System.Text.Json;
using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Client.Playing;

/// Plays a new player's first evening, from the program's first start to the end of the lessons, much faster than time.
/// It fails where somebody would give up: after a minute in which nothing has gone on.
sealed class StoryRun
{
    const float Step = 1f / 60, PatienceAtHome = 60, PatienceInLessons = 240, Settles = .6f;
    const int LongestRun = 60 * 60 * 240, PictureFrames = 3;

    readonly string folder;
    readonly Still? still = Still.IsPossible ? new(1280, 720) : null;
    readonly IScreen? screen = Picture.Screen;
    readonly WindowInput input;
    readonly Newcomer player;
    readonly bool restarts;
    readonly int seed;
    readonly List<string> steps = [];
    readonly Dictionary<string, float> firsts = [];
    string step = "", lastPlace = "";
    float seconds, stepSince, progressAt;
    Vector2 stoodAt;

    StoryRun(string folder, int seed, bool restarts, bool clumsy)
    {
        (this.folder, this.seed, this.restarts) = (folder, seed, restarts);
        input = still?.Input ?? new() { Window = new(1280, 720) };
        player = new(input, clumsy ? seed : null);
    }

    public static int Run(string folder, string[] words)
    {
        Directory.CreateDirectory(folder);
        Files.Folder = Directory.CreateTempSubdirectory("draskel-story-").FullName;
        Prefs.Set("avoid_ftue", 0);
        Prefs.Save();
        var seed = Array.IndexOf(words, "--seed") is >= 0 and var place && place + 1 < words.Length ? int.Parse(words[place + 1]) : 1;
        var run = new StoryRun(folder, seed, words.Contains("--restart-each-step"), words.Contains("--clumsy"));
        Log.Written.Subscribe(null, static line =>
        {
            if (line.Type >= LogType.Warning) Console.Error.WriteLine($"{line.Text}\n{line.Stack}".TrimEnd());
        });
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
            if (IsOver(game)) break;
            Follow(game);
            if (seconds - progressAt > (game.currentState == GameManager.State.Lobby ? PatienceAtHome : PatienceInLessons) || frame > LongestRun)
                stuckAt = $"{step}: {player.Doing}";
        }
        if (stuckAt != null) Save($"stuck at {step}");
        Console.WriteLine(JsonSerializer.Serialize(new
        {
            seed, steps = steps.Count, stuckAt, firstShot = First("shot"), firstLoot = First("loot"), firstExtraction = First("extraction"),
            firstUpgrade = First("upgrade"), end = Minutes(seconds),
        }));
        return stuckAt == null ? 0 : 1;
    }

    /// The battle pass is explained last.
    static bool IsOver(GameManager game) => game is { StoryIndex: >= Accounts.Story.LastChapter, currentState: GameManager.State.Lobby }
        && BattlePassManager.Instance is { BattlePassTutorialDone: true };

    /// A step is what the story asks for now. Each gets a picture as soon as everything stands still.
    void Follow(GameManager game)
    {
        var task = MissionManager.Instance?.Missions?.CurrentStoryMission;
        var raid = game.currentState == GameManager.State.Game ? game.PlayData.id : "home";
        var now = $"{game.StoryIndex} {raid} {task?.IDMission ?? "waiting"} {UIManager.Instance?.GetVisibleScreen()?.Node.Name}".TrimEnd();
        if (now != step) (step, stepSince) = (now, seconds);
        if (seconds - stepSince > Settles && !steps.Contains(step))
        {
            steps.Add(step);
            Console.Error.WriteLine($"{Minutes(seconds):0.0} {step}: {player.Doing}");
            Save(step);
            if (restarts) Restart(politely: true);
        }

        // Raids end by themselves. In lessons only what was asked for counts, and elsewhere whoever moves goes on.
        var place = $"{game.StoryIndex} {raid} {task?.IDMission} {task?.CurrentProgress}";
        var here = Q.IsRunning && Q.FV.TryGet(Q.Me, out Transform3D at) ? new Vector2(at.Position.X.ToFloat(), at.Position.Z.ToFloat()) : default;
        var hasMoved = raid is not ("home" or "Intro") && Vector2.Distance(here, stoodAt) > 3;
        if (place == lastPlace && !hasMoved) return;
        (lastPlace, progressAt, stoodAt) = (place, seconds, here);
    }

    void Start()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => Note("shot", shot.Source));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, taken => Note("loot", taken.Picker));
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, left => Note("extraction", left.PlayerEntity));
        SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, _ => firsts.TryAdd("upgrade", seconds));
        Engine.ClientRandom.Seed(seed);
        Scenes.Load(GameScenes.Start);
    }

    /// Politely: the window tells that it closes.
    void Restart(bool politely)
    {
        if (politely)
        {
            input.Focused = false;
            Frame(drawn: false);
            input.Focused = true;
        }
        SessionRunner.ShutdownAll();
        Engine.Engine.Reset();
        player.Forget();
        SkillTreeManager.OnApplyUpgradeStatic.Clear();
        Start();
    }

    void Note(string what, EntityHandle who)
    {
        if (Q.IsMe(who)) firsts.TryAdd(what, seconds);
    }

    float? First(string what) => firsts.TryGetValue(what, out var at) ? Minutes(at) : null;
    static float Minutes(float seconds) => MathF.Round(seconds / 60, 1);

    void Frame(bool drawn)
    {
        Picture.Screen = drawn ? screen : null;
        Engine.Engine.Frame(input, Step);
        seconds += Step;
    }

    void Save(string name)
    {
        if (still == null) return;
        for (var i = 0; i < PictureFrames; i++) Frame(drawn: true);
        Walkthrough.Save(still, Path.Combine(folder, $"{steps.Count:00} {name}.png"));
    }
}
