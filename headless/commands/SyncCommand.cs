using System.ComponentModel;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Plays one raid on several machines over bad connections and compares every tick.")]
internal sealed class SyncCommand : Command<SyncCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--peers <N>"), Between(2, RuntimeConfig.MostPlayers)]
        [Description("How many players, 2 to 9.")]
        public int Peers { get; init; } = 4;

        [CommandOption("--latency <MS>"), Between(0, 500)]
        [Description("How long a packet travels, one way.")]
        public int Latency { get; init; } = 50;

        [CommandOption("--jitter <MS>"), Between(0, 500)]
        [Description("How much sooner or later than that it may arrive.")]
        public int Jitter { get; init; } = 10;

        [CommandOption("--loss <PERCENT>"), Between(0, 90)]
        [Description("How many packets never arrive.")]
        public double Loss { get; init; } = 1;

        [CommandOption("--blackout <MS>"), Between(0, 30_000)]
        [Description("Once a minute nothing gets through for so long.")]
        public int Blackout { get; init; }

        [CommandOption("--minutes <N>"), Between(1, 1440)]
        [Description("How long the raid lasts, in its own time.")]
        public int Minutes { get; init; } = 10;

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same raid with the same mishaps.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--mode <NAME>")]
        [Description("Play a raid of this mode, like 'raid' does. Without it only systems run that make machines differ.")]
        public string? Mode { get; init; }

        [CommandOption("--bots <N>"), Between(0, RuntimeConfig.MostPlayers - 1)]
        [Description("How many fight along in a raid of a mode. With the players they are 9 at most. Without it 5, if there is room.")]
        public int? Bots { get; init; }

        [CommandOption("--nonsense")]
        [Description("In a raid of a mode, players also send any command with any values.")]
        public bool Nonsense { get; init; }

        [CommandOption("--chaos")]
        [Description("Players leave, come back and join late.")]
        public bool Chaos { get; init; }

        [CommandOption("--flips <N>"), Between(0)]
        [Description("Damage so many single bits, one after the other, and watch them being noticed and mended.")]
        public int Flips { get; init; }

        [CommandOption("--rollback <TICKS>"), Between(0, 1000)]
        [Description("Instead of all this: one machine that goes back so many ticks on every tick and steps them again.")]
        public int Rollback { get; init; }

        public override ValidationResult Validate() => this switch
        {
            { Mode: null, Bots: not null } or { Mode: null, Nonsense: true } =>
                ValidationResult.Error("--bots and --nonsense belong to --mode NAME."),
            { Chaos: true, Peers: < 3 } => ValidationResult.Error("--chaos needs 3 peers: two always stay."),
            _ when Bots > Places => ValidationResult.Error($"--bots has to be {Places} at most: with the players they are {RuntimeConfig.MostPlayers}."),
            _ => ValidationResult.Success(),
        };

        public ITrialRaid CreateRaid() =>
            Mode == null ? new TrialRaid() : new RaidForSeveral(Mode, Players, Bots ?? Math.Min(5, Places), Nonsense);

        private int Players => Rollback > 0 ? 1 : Peers;

        private int Places => RuntimeConfig.MostPlayers - Players;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation) =>
        settings.Rollback > 0 ? GoBack(settings) : Play(settings);

    private static int Play(Settings settings)
    {
        var quality = new ConnectionQuality(settings.Latency, settings.Jitter, settings.Loss, settings.Blackout);
        var chaos = new PlayerChurn(settings.Peers, settings.Seed);
        var flips = new FlippedBits(settings.Flips, settings.Seed);
        IMishap[] mishaps = settings.Chaos ? [chaos, flips] : [flips];
        var trial = new Trial(
            new TrialSettings(settings.CreateRaid(), settings.Peers, quality, TimeSpan.FromMinutes(settings.Minutes), settings.Seed), mishaps);
        trial.Run(settings.Begin());

        if (settings.Chaos) Console.WriteLine($"{chaos.Departures} players left, {chaos.Arrivals} came back");
        foreach (var damage in flips.Damages)
        {
            Console.WriteLine(
                $"bit of {damage.Entity} flipped in tick {damage.Tick}: noticed after {Seconds(damage.Noticed)}, "
                + $"mended after {Seconds(damage.Mended)}, {damage.CountTold(trial)} others told: {damage.Report}");
        }

        var dropped = trial.AllPeers.Count(peer => peer.IsKicked);
        if (dropped > 0) Console.WriteLine($"{dropped} players were dropped");
        if (!trial.IsFluent) Console.WriteLine($"somebody stood still for {Seconds(trial.FurthestBehind)}");
        foreach (var complaint in flips.Complaints(trial)) Console.WriteLine(complaint);
        if (trial.Comparison.FirstDifference is { } difference) Console.WriteLine(difference);
        if (trial.Comparison.Compared == 0) Console.WriteLine("No two players ever had the same tick. Give them better connections or more --minutes.");
        Console.WriteLine(Summary(trial));
        var isSame = trial.Comparison is { FirstDifference: null, Compared: > 0 };
        return isSame && dropped == 0 && trial.IsFluent && !flips.Complaints(trial).Any() ? 0 : 1;
    }

    private static string Summary(Trial trial)
    {
        double PerSecond(Func<TrialPeer, long> bytes) =>
            trial.AllPeers.Max(peer => bytes(peer) / Math.Max(peer.Lifetime.TotalSeconds, 10)) / 1000;
        return $"{trial.Comparison.Ticks} ticks, {trial.Comparison.Compared} frames compared; "
            + $"longest rollback {trial.AllPeers.Max(peer => peer.LongestRollback)} ticks; "
            + $"input at most {trial.AllPeers.Max(peer => peer.Hands.Latest)} ticks late, nobody more than {Seconds(trial.FurthestBehind)} behind; "
            + $"at most {PerSecond(peer => peer.Up.SteadyBytes):n1} kB/s up and {PerSecond(peer => peer.Down.SteadyBytes):n1} kB/s down a peer; "
            + $"{trial.AllPeers.Sum(peer => peer.Hands.Reports.Count)} resyncs; "
            + $"longest list: {trial.Comparison.LongestList.Count} in {trial.Comparison.LongestList.Name}";
    }

    private static int GoBack(Settings settings)
    {
        var check = new RollbackCheck(settings.Rollback);
        var raid = settings.CreateRaid();
        var session = new LocalSession(new SessionArguments
        {
            Definition = raid.Definition,
            Config = raid.CreateConfig(settings.Seed),
            Assets = raid.Assets,
            Callbacks = new SeededInput(raid.CreatePlayer(settings.Seed), settings.Seed),
            Recorder = check,
        });
        var end = settings.Begin();
        while (check.FirstDifference == null && check.Ticks < settings.Minutes * 3600 && (check.Ticks == 0 || !end.IsCancellationRequested)) session.Step();
        if (check.FirstDifference is { } difference) Console.WriteLine(difference);
        var cost = check.IsMeasured
            ? $"going back took {check.Average:n2} ms, {check.Slowest:n2} ms in 99 of 100 cases"
            : $"how long going back takes is measured from tick {RollbackCheck.WarmUp} on";
        Console.WriteLine($"{check.Ticks} ticks, each stepped again up to {settings.Rollback} times; {cost}");
        return check.FirstDifference == null ? 0 : 1;
    }

    private static string Seconds(TimeSpan? time) => time is { } known ? $"{known.TotalSeconds:n2} s" : "never";
}
