using System.Diagnostics;
using System.Text.Json;
using Draskel.Engine;
using Draskel.Simulation;

namespace Draskel.Client.Playing;

/// <summary>Plays a player's whole way, from the program's first start to his first raid on the last map. It runs much faster than in real time, and draws
/// nothing. The program is closed or killed ten times, at home and in raids, and starts again with the same profile.</summary>
sealed class CareerRun
{
    const int Ends = 10, MostStuck = 3;

    /// <summary>Seconds. How long a frame is: as long as on a slow computer, which saves two thirds of the work for views.</summary>
    const float Step = 1f / 20;
    const float SecondsToLook = 3;
    const string OnTheWay = "on the way", Home = "home", Raid = "raid", End = "end";

    /// <summary>Seconds. How long the player may stay in one place before he counts as stuck. Raids end earlier by themselves. On the way, real seconds count,
    /// since a busy computer is slow.</summary>
    static readonly Dictionary<string, float> patience = new() { [OnTheWay] = 1200, [Home] = 300, [Raid] = 1200, [End] = 60 };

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
    sealed class PlayedTime(DateTimeOffset start) : TimeProvider
    {
        public override long TimestampFrequency => 1000;
        public override DateTimeOffset GetUtcNow() => start + TimeSpan.FromSeconds(Clock.SinceStart);
        public override long GetTimestamp() => (long)(Clock.SinceStart * TimestampFrequency);
    }

    /// <summary>The next end of the program: in which place, how, and after how many seconds there.</summary>
    readonly record struct PlannedExit(string Place, ExitKind How, float After);

    /// <summary>How the program ends. <c>InTheMiddle</c>: it is killed at any moment, for example during a purchase or while it saves.</summary>
    enum ExitKind { Politely, Killed, InTheMiddle }

    readonly RestartedPlayer<CareerRecord> lives;
    readonly CareerRecord past;
    readonly int seed, mostRaids;
    readonly WindowInput input = new() { Window = new(1280, 720) };
    readonly BeginnerRobot player;
    readonly OwnershipAudit ledger;
    readonly TimeLimit limit;
    readonly PlannedExit next;
    readonly Stopwatch sincePlace = Stopwatch.StartNew();
    readonly float before;
    string place = OnTheWay;
    float placeSince, untilEnd;
    bool isOver;

    CareerRun(RestartedPlayer<CareerRecord> lives, string[] words)
    {
        (this.lives, past) = (lives, lives.Memory);
        seed = SelfPlaySetup.Number(words, "--seed", 1);
        mostRaids = SelfPlaySetup.Number(words, "--raids", 150);
        limit = new(words) { Began = past.Began };
        before = past.Seconds;
        ledger = new(past.Book);
        player = new(input) { Evening = new HeadquartersRobot(input, ledger).Evening };
        var chance = new Random(seed + 1000 * past.Starts);
        next = (past.Starts % 7) switch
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

    int Play()
    {
        Prefs.Set("avoid_ftue", 0);
        TimerManager.Time = new PlayedTime(past.Now);
        Log.Written.Subscribe(null, line =>
        {
            if (line.Type < LogType.Error) return;
            past.Errors++;
            Print($"{line.Text}\n{line.Stack}".TrimEnd());
        });
        ledger.Faulty.Subscribe(this, Print);
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) past.Extracted++;
        });
        PlayerView.OnDieLocalPlayer.Subscribe(this, () => past.Deaths++);
        Engine.ClientRandom.Seed(seed + 1000 * past.Starts);
        Scenes.Load(GameScenes.Start);

        while (!isOver)
        {
            Scenes.AwaitLoading();
            player.Step();
            Engine.Engine.Frame(input, Step);
            if (GameManager.Instance == null) Thread.Sleep(1);
            past.Seconds = before + Clock.Time;
            ledger.Step();
            Follow();
            if (place != OnTheWay) limit.Begin();
            isOver |= limit.IsOver;
        }
        Report();
        return past.Stuck + past.Errors + past.Book.Lost + past.Book.Doubled == 0 ? 0 : 1;
    }

    void Follow()
    {
        if (FindPlace() is var now && now != place)
        {
            place = now;
            placeSince = past.Seconds;
            sincePlace.Restart();
            if (place == Raid) Begin(GameManager.Instance!.PlayData.id);
            else if (place == End) PrintOutcome();
            else if (place == Home) NoteMaps();
        }

        // If the player reaches his goal early, the program still ends and restarts until it has done so `Ends` times.
        var isDone = place == Home && (past.HasSeenLastMap || past.Raids >= mostRaids);
        var isDue = past.Starts < Ends && (isDone || past.Raids > 2 * past.Starts && place == next.Place);
        if (Waited > patience[place]) GetStuck();
        else if (isDue && (untilEnd += Clock.Delta) > next.After && CanEnd()) EndProgram(next.How);
        else isOver = isDone && !isDue && past.Seconds - placeSince > SecondsToLook;

        // At home, the program only ends while every item is where it belongs, unless it is to end in the middle of something.
        bool CanEnd() => place != Home || next.How == ExitKind.InTheMiddle || ledger.IsRight();
    }

    /// <summary>Seconds. How long the player has been in this place. On the way, real seconds count: other threads load the game, and aren't faster than
    /// usual.</summary>
    float Waited => place == OnTheWay ? (float)sincePlace.Elapsed.TotalSeconds : past.Seconds - placeSince;

    string FindPlace()
    {
        if (GameManager.Instance is not { LocalView: not null } || !Q.IsRunning) return OnTheWay;
        if (UIManager.Instance!.LoadingScreen.Active) return OnTheWay;
        if (GameManager.IsAtHome) return Home;
        if (place == End || UIManager.Instance.GetVisibleScreen() is EndScreen) return End;
        return Q.IsPlaying ? Raid : OnTheWay;
    }

    void Begin(string map)
    {
        NoteMaps();
        past.Raids++;
        past.HasSeenLastMap |= map == GameManager.Instance!.PlayDataInfo.availablePlayDatas[^1].id;
    }

    void NoteMaps()
    {
        foreach (var raid in GameManager.Instance!.PlayDataInfo.availablePlayDatas)
            if (!GameManager.Instance.IsWorldLock(raid.id)) past.Maps.TryAdd(raid.id, Minutes);
    }

    void PrintOutcome()
    {
        var game = GameManager.Instance!;
        var killer = UIManager.Instance!.GetScreen<HUDGameOver>()!._killerText.Value;
        var isOut = Q.FV.TryGet(Q.Me, out PlayerCharacter me) && me.Extracted;
        var outcome = isOut ? "out" : $"dead. {killer}";
        Print($"raid {past.Raids} in {game.PlayData.id}, {game.numberOfEnnemiesKilled} kills, {Q.FV.Global.TimeSpentInRaid} s: {outcome}");
    }

    float Minutes => MathF.Round(past.Seconds / 60, 1);

    void GetStuck()
    {
        Print($"stuck: {place}, {player.Doing}, {UIManager.Instance?.GetVisibleScreen()?.Node.Name}");
        if (++past.Stuck >= MostStuck) isOver = true;
        else EndProgram(ExitKind.Politely);
    }

    void EndProgram(ExitKind how)
    {
        Print($"the program ends, {how}, {place}");

        // Before a polite end, takes the focus from the window, as when a player closes it.
        input.Focused = how != ExitKind.Politely;
        if (!input.Focused) Engine.Engine.Frame(input, Step);

        // Waits until the game is saved, unless the program is to end in the middle of something. Reading `HasSave` does the waiting. It is needed here because
        // the game runs much faster than in real time, so many frames pass while a save is written. In a real game, hardly one does.
        if (how == ExitKind.InTheMiddle) ledger.Break();
        else _ = SaveManager.HasSave;
        past.Now = TimerManager.Time.GetUtcNow() + (how == ExitKind.Politely ? TimeSpan.FromHours(20) : TimeSpan.FromMinutes(1));
        past.Starts++;
        past.Began = limit.Began;
        lives.End(how == ExitKind.Politely);
    }

    void Print(string what) => Console.Error.WriteLine($"{Minutes,6:0.0} {what}");

    void Report() => Console.WriteLine(JsonSerializer.Serialize(new
    {
        seed, raids = past.Raids, extracted = past.Extracted, deaths = past.Deaths, level = LevelManager.Instance?.CurrentLevelDisplay,
        starts = past.Starts + 1, minutes = Minutes, maps = past.Maps, earned = past.Book.Earned, spent = past.Book.Spent,
        stuck = past.Stuck, lost = past.Book.Lost, doubled = past.Book.Doubled, errors = past.Errors,
    }));
}
