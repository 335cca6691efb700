using System.Diagnostics;
using System.Text.Json;
using Draskel.Engine;
using Draskel.Simulation;

namespace Draskel.Client.Playing;

/// <summary>Plays a player's whole way, from the program's first start to his first raid on the last map. It runs much faster than in real time, and draws
/// nothing. The program is closed or killed ten times, at home and in raids, and starts again with the same profile.</summary>
internal sealed class CareerRun
{
    private const int Ends = 10, MostStuck = 3;

    /// <summary>Seconds. How long a frame is: as long as on a slow computer, which saves two thirds of the work for views.</summary>
    private const float Step = 1f / 20;
    private const float SecondsToLook = 3;
    private const string OnTheWay = "on the way", Home = "home", Raid = "raid", End = "end";

    /// <summary>Seconds. How long the player may stay in one place before he counts as stuck. Raids end earlier by themselves. On the way, real seconds count,
    /// since a busy computer is slow.</summary>
    private static readonly Dictionary<string, float> Patience = new() { [OnTheWay] = 1200, [Home] = 300, [Raid] = 1200, [End] = 60 };

    /// <summary>What is remembered from one start of the program to the next.</summary>
    public sealed class CareerRecord
    {
        public float Seconds { get; set; }
        public DateTimeOffset Now { get; set; } = new(2031, 5, 4, 18, 0, 0, TimeSpan.Zero);
        public int Starts { get; set; }
        public DateTime? Began { get; set; }
        public int Raids { get; set; }
        public int Extracted { get; set; }
        public int Deaths { get; set; }
        public int Stuck { get; set; }
        public int Errors { get; set; }
        public bool HasSeenLastMap { get; set; }

        /// <summary>After how many minutes of play each map was open.</summary>
        public Dictionary<string, float> Maps { get; set; } = [];
        public OwnershipAudit.AuditRecord Book { get; set; } = new();
    }

    /// <summary>A clock that counts the played time. The game runs much faster than in real time, so the machine's own clock would hardly move.</summary>
    private sealed class PlayedTime(DateTimeOffset start) : TimeProvider
    {
        public override long TimestampFrequency => 1000;
        public override DateTimeOffset GetUtcNow() => start + TimeSpan.FromSeconds(Clock.SinceStart);
        public override long GetTimestamp() => (long)(Clock.SinceStart * TimestampFrequency);
    }

    /// <summary>The next end of the program: in which place, how, and after how many seconds there.</summary>
    private readonly record struct PlannedExit(string Place, ExitKind How, float After);

    /// <summary>How the program ends. <c>InTheMiddle</c>: it is killed at any moment, for example during a purchase or while it saves.</summary>
    private enum ExitKind { Politely, Killed, InTheMiddle }

    private readonly RestartedPlayer<CareerRecord> _lives;
    private readonly CareerRecord _past;
    private readonly int _seed, _mostRaids;
    private readonly WindowInput _input = new() { Window = new(1280, 720) };
    private readonly BeginnerRobot _player;
    private readonly OwnershipAudit _ledger;
    private readonly TimeLimit _limit;
    private readonly PlannedExit _next;
    private readonly Stopwatch _sincePlace = Stopwatch.StartNew();
    private readonly float _before;
    private string _place = OnTheWay;
    private float _placeSince, _untilEnd;
    private bool _isOver;

    private CareerRun(RestartedPlayer<CareerRecord> lives, string[] words)
    {
        (_lives, _past) = (lives, lives.Memory);
        _seed = SelfPlaySetup.Number(words, "--seed", 1);
        _mostRaids = SelfPlaySetup.Number(words, "--raids", 150);
        _limit = new(words) { Began = _past.Began };
        _before = _past.Seconds;
        _ledger = new(_past.Book);
        _player = new(_input) { Evening = new HeadquartersRobot(_input, _ledger).Evening };
        var chance = new Random(_seed + 1000 * _past.Starts);
        _next = (_past.Starts % 7) switch
        {
            0 => new(Home, ExitKind.Politely, chance.Next(3, 40)),
            1 => new(Raid, ExitKind.Killed, chance.Next(10, 90)),
            2 => new(Home, ExitKind.Killed, chance.Next(1, 30)),
            3 => new(End, ExitKind.Killed, chance.Next(1, 4)),
            4 => new(Raid, ExitKind.Politely, chance.Next(10, 90)),
            5 => new(Home, ExitKind.InTheMiddle, 30 * chance.NextSingle()),
            _ => new(OnTheWay, ExitKind.InTheMiddle, 3 * chance.NextSingle()),
        };
    }

    public static int Run(string[] words)
    {
        // Switches off profile-guided optimisation. It costs time at first, and these processes end before they gain from it.
        Environment.SetEnvironmentVariable("DOTNET_TieredPGO", "0");
        return RestartedPlayer<CareerRecord>.Run(["career", .. words], lives => new CareerRun(lives, words).Play());
    }

    private int Play()
    {
        Prefs.Set("avoid_ftue", 0);
        TimerManager.Time = new PlayedTime(_past.Now);
        Log.Written.Subscribe(null, line =>
        {
            if (line.Type < LogType.Error) return;
            _past.Errors++;
            Print($"{line.Text}\n{line.Stack}".TrimEnd());
        });
        _ledger.Faulty.Subscribe(this, Print);
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) _past.Extracted++;
        });
        PlayerView.OnDieLocalPlayer.Subscribe(this, () => _past.Deaths++);
        Engine.ClientRandom.Seed(_seed + 1000 * _past.Starts);
        Scenes.Load(GameScenes.Start);

        while (!_isOver)
        {
            Scenes.AwaitLoading();
            _player.Step();
            Engine.Engine.Frame(_input, Step);
            if (GameManager.Instance == null) Thread.Sleep(1);
            _past.Seconds = _before + Clock.Time;
            _ledger.Step();
            Follow();
            if (_place != OnTheWay) _limit.Begin();
            _isOver |= _limit.IsOver;
        }
        Report();
        return _past.Stuck + _past.Errors + _past.Book.Lost + _past.Book.Doubled == 0 ? 0 : 1;
    }

    private void Follow()
    {
        if (FindPlace() is var now && now != _place)
        {
            _place = now;
            _placeSince = _past.Seconds;
            _sincePlace.Restart();
            if (_place == Raid) Begin(GameManager.Instance!.PlayData.RaidId);
            else if (_place == End) PrintOutcome();
            else if (_place == Home) NoteMaps();
        }

        // If the player reaches his goal early, the program still ends and restarts until it has done so `Ends` times.
        var isDone = _place == Home && (_past.HasSeenLastMap || _past.Raids >= _mostRaids);
        var isDue = _past.Starts < Ends && (isDone || _past.Raids > 2 * _past.Starts && _place == _next.Place);
        if (Waited > Patience[_place]) GetStuck();
        else if (isDue && (_untilEnd += Clock.Delta) > _next.After && CanEnd()) EndProgram(_next.How);
        else _isOver = isDone && !isDue && _past.Seconds - _placeSince > SecondsToLook;

        // At home, the program only ends while every item is where it belongs, unless it is to end in the middle of something.
        bool CanEnd() => _place != Home || _next.How == ExitKind.InTheMiddle || _ledger.IsRight();
    }

    /// <summary>Seconds. How long the player has been in this place. On the way, real seconds count: other threads load the game, and aren't faster than
    /// usual.</summary>
    private float Waited => _place == OnTheWay ? (float)_sincePlace.Elapsed.TotalSeconds : _past.Seconds - _placeSince;

    private string FindPlace()
    {
        if (GameManager.Instance is not { LocalView: not null } || !Q.IsRunning) return OnTheWay;
        if (UIManager.Instance!.LoadingScreen.Active) return OnTheWay;
        if (GameManager.IsAtHome) return Home;
        if (_place == End || UIManager.Instance.GetVisibleScreen() is EndScreen) return End;
        return Q.IsPlaying ? Raid : OnTheWay;
    }

    private void Begin(string map)
    {
        NoteMaps();
        _past.Raids++;
        _past.HasSeenLastMap |= map == GameManager.Instance!.PlayDataInfo.AvailablePlayData[^1].RaidId;
    }

    private void NoteMaps()
    {
        foreach (var raid in GameManager.Instance!.PlayDataInfo.AvailablePlayData)
            if (!GameManager.Instance.IsWorldLock(raid.RaidId)) _past.Maps.TryAdd(raid.RaidId, Minutes);
    }

    private void PrintOutcome()
    {
        var game = GameManager.Instance!;
        var killer = UIManager.Instance!.GetScreen<HUDGameOver>()!.KillerText.Value;
        var isOut = Q.FV.TryGet(Q.Me, out PlayerCharacter me) && me.Extracted;
        var outcome = isOut ? "out" : $"dead. {killer}";
        Print($"raid {_past.Raids} in {game.PlayData.RaidId}, {game.NumberOfEnemiesKilled} kills, {Q.FV.Global.TimeSpentInRaid} s: {outcome}");
    }

    private float Minutes => MathF.Round(_past.Seconds / 60, 1);

    private void GetStuck()
    {
        Print($"stuck: {_place}, {_player.Doing}, {UIManager.Instance?.GetVisibleScreen()?.Node.Name}");
        if (++_past.Stuck >= MostStuck) _isOver = true;
        else EndProgram(ExitKind.Politely);
    }

    private void EndProgram(ExitKind how)
    {
        Print($"the program ends, {how}, {_place}");

        // Before a polite end, takes the focus from the window, as when a player closes it.
        _input.Focused = how != ExitKind.Politely;
        if (!_input.Focused) Engine.Engine.Frame(_input, Step);

        // Waits until the game is saved, unless the program is to end in the middle of something. Reading `HasSave` does the waiting. It is needed here because
        // the game runs much faster than in real time, so many frames pass while a save is written. In a real game, hardly one does.
        if (how == ExitKind.InTheMiddle) _ledger.Break();
        else _ = SaveManager.HasSave;
        _past.Now = TimerManager.Time.GetUtcNow() + (how == ExitKind.Politely ? TimeSpan.FromHours(20) : TimeSpan.FromMinutes(1));
        _past.Starts++;
        _past.Began = _limit.Began;
        _lives.End(how == ExitKind.Politely);
    }

    private void Print(string what) => Console.Error.WriteLine($"{Minutes,6:0.0} {what}");

    private void Report() => Console.WriteLine(JsonSerializer.Serialize(new
    {
        seed = _seed, raids = _past.Raids, extracted = _past.Extracted, deaths = _past.Deaths, level = LevelManager.Instance?.CurrentLevelDisplay,
        starts = _past.Starts + 1, minutes = Minutes, maps = _past.Maps, earned = _past.Book.Earned, spent = _past.Book.Spent,
        stuck = _past.Stuck, lost = _past.Book.Lost, doubled = _past.Book.Doubled, errors = _past.Errors,
    }));
}
