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
internal sealed class StoryRun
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

    private const float Step = 1f / 60, PatienceAtHome = 60, PatienceInLessons = 240, Settles = .9f, Says = 4;
    private const int LongestRun = 60 * 60 * 240, PictureFrames = 3;

    private readonly string _folder;
    private readonly OffscreenDisplay? _still = OffscreenDisplay.IsPossible ? new(1280, 720) : null;
    private readonly IFrameDisplay? _screen = FrameOutput.Screen;
    private readonly WindowInput _input;
    private readonly BeginnerRobot _player;
    private readonly bool _restarts;
    private readonly int _seed;
    private readonly RestartedPlayer<StoryRecord> _lives;
    private readonly StoryRecord _evening;
    private readonly TimeLimit _limit;
    private string _step = "", _lastPlace = "";
    private float _seconds, _stepSince, _progressAt;
    private Vector2 _stoodAt;

    private StoryRun(RestartedPlayer<StoryRecord> lives, string folder, string[] words)
    {
        _seed = SelfPlaySetup.Number(words, "--seed", 1);
        _restarts = words.Contains("--restart-each-step");
        var clumsy = words.Contains("--clumsy");
        _lives = lives;
        _folder = folder;
        _evening = lives.Memory;
        _limit = new(words) { Began = _evening.Began };
        _seconds = _stepSince = _progressAt = _evening.Seconds;
        _input = _still?.Input ?? new() { Window = new(1280, 720) };

        // The robot's mistakes depend on the seed and on the number of restarts, so a run with the same seed repeats them.
        _player = new(_input, clumsy ? _seed + 1000 * _evening.Restarts : null) { Follies = _evening.Follies };
    }

    public static int Run(string folder, string[] words) => RestartedPlayer<StoryRecord>.Run(["story", folder, .. words], lives => Live(lives, folder, words));

    private static int Live(RestartedPlayer<StoryRecord> lives, string folder, string[] words)
    {
        Directory.CreateDirectory(folder);
        Prefs.Set("avoid_ftue", 0);
        var run = new StoryRun(lives, folder, words);
        SelfPlaySetup.PrintFaults(LogType.Warning);
        return run.Play();
    }

    private int Play()
    {
        Start();
        string? stuckAt = null;
        for (var frame = 0; stuckAt == null; frame++)
        {
            Scenes.AwaitLoading();
            _player.Step();
            if (_player.WantsToQuit) Restart(politely: false);
            Frame(drawn: false);
            if (GameManager.Instance is not { LocalView: not null } game) continue;
            _limit.Begin();
            if (IsOver(game) || _limit.IsOver) break;
            Follow(game);
            if (_seconds - _progressAt > (GameManager.IsAtHome ? PatienceAtHome : PatienceInLessons) || frame > LongestRun)
                stuckAt = $"{_step}: {_player.Doing}";
        }
        if (stuckAt != null) Save($"stuck at {_step}");
        Console.WriteLine(JsonSerializer.Serialize(new
        {
            seed = _seed, steps = _evening.Steps.Count, restarts = _evening.Restarts, stuckAt,
            firstShot = First("shot"), firstLoot = First("loot"), firstExtraction = First("extraction"), firstUpgrade = First("upgrade"),
            end = Minutes(_seconds),
        }));
        return stuckAt == null ? 0 : 1;
    }

    /// <summary>Whether the lessons are over. The battle pass is explained last.</summary>
    public static bool IsOver(GameManager game) =>
        game is { StoryIndex: >= Accounts.Story.LastChapter, CurrentState: GameManager.State.Lobby }
        && BattlePassManager.Instance is { BattlePassTutorialDone: true };

    /// <summary>Names the current step: the story's chapter, the place, the mission, and the open screen.</summary>
    public static string StepOf(GameManager game) =>
        $"{game.StoryIndex} {Place(game)} {Task?.IdMission ?? "waiting"} {UIManager.Instance?.GetVisibleScreen()?.Node.Name}".TrimEnd();

    private static Accounts.Mission? Task => MissionManager.Instance?.Missions?.CurrentStoryMission;
    private static string Place(GameManager game) => GameManager.IsInRaid ? game.PlayData.RaidId : "home";

    /// <summary>Saves a picture of each new step, once its animations are over. If a line of dialogue is still appearing, the picture waits for it, but only
    /// for some seconds.</summary>
    private void Follow(GameManager game)
    {
        var now = StepOf(game);
        if (now != _step)
        {
            _step = now;
            _stepSince = _seconds;
        }

        if (BeginnerRobot.IsListening && _seconds - _stepSince < Says) return;
        if (_seconds - _stepSince > Settles && !_evening.Steps.Contains(_step))
        {
            _evening.Steps.Add(_step);
            Console.Error.WriteLine($"{Minutes(_seconds):0.0} {_step}: {_player.Doing}");
            Save(_step);
            if (_restarts) Restart(politely: true);
        }

        // Notes when the player last made progress in the story or in a mission. In raids after the very first one, walking counts, too, since these end by
        // themselves.
        var raid = Place(game);
        var place = $"{game.StoryIndex} {Place(game)} {Task?.IdMission} {Task?.CurrentProgress}";
        var here = Q.IsRunning && Q.FV.TryGet(Q.Me, out Transform3D at)
            ? new Vector2(at.Position.X.ToFloat(), at.Position.Z.ToFloat())
            : default;
        var hasMoved = raid is not ("home" or PlayData.Intro) && Vector2.Distance(here, _stoodAt) > 3;
        if (place == _lastPlace && !hasMoved) return;
        _lastPlace = place;
        _progressAt = _seconds;
        _stoodAt = here;
    }

    private void Start()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => Note("shot", shot.Source));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, taken => Note("loot", taken.Picker));
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, left => Note("extraction", left.PlayerEntity));
        SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, _ => _evening.Firsts.TryAdd("upgrade", _seconds));
        Engine.ClientRandom.Seed(_seed);
        Scenes.Load(GameScenes.Start);
    }

    private void Restart(bool politely)
    {
        _evening.Seconds = _seconds;
        _evening.Restarts++;
        _evening.Began = _limit.Began;
        _lives.End(politely);
    }

    private void Note(string what, EntityHandle who)
    {
        if (Q.IsMe(who)) _evening.Firsts.TryAdd(what, _seconds);
    }

    private float? First(string what) => _evening.Firsts.TryGetValue(what, out var at) ? Minutes(at) : null;
    private static float Minutes(float seconds) => MathF.Round(seconds / 60, 1);

    private void Frame(bool drawn)
    {
        FrameOutput.Screen = drawn ? _screen : null;
        Engine.Engine.Frame(_input, Step);
        _seconds += Step;
    }

    private void Save(string name)
    {
        if (_still == null) return;
        for (var i = 0; i < PictureFrames; i++) Frame(drawn: true);
        WalkthroughRun.Save(_still, Path.Combine(_folder, $"{_evening.Steps.Count:00} {name}.png"));
    }
}
