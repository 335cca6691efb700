using System.ComponentModel;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;
using Draskel.Lockstep;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Plays one raid on several machines over bad lines and compares every tick.")]
internal sealed class SyncCommand : Command<SyncCommand.Settings>
{
    public sealed class Settings : LongSettings
    {
        [CommandOption("--peers <N>")]
        [Description("How many players, 1 to 9.")]
        public int Peers { get; init; } = 4;

        [CommandOption("--latency <MS>")]
        [Description("How long a packet travels, one way.")]
        public int Latency { get; init; } = 50;

        [CommandOption("--jitter <MS>")]
        [Description("How much sooner or later than that it may arrive.")]
        public int Jitter { get; init; } = 10;

        [CommandOption("--loss <PERCENT>")]
        [Description("How many packets never arrive.")]
        public double Loss { get; init; } = 1;

        [CommandOption("--blackout <MS>")]
        [Description("Once a minute nothing gets through for so long.")]
        public int Blackout { get; init; }

        [CommandOption("--minutes <N>")]
        [Description("How long the raid lasts, in its own time.")]
        public int Minutes { get; init; } = 10;

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same raid with the same mishaps.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--mode <NAME>")]
        [Description("Play a raid of this mode, like 'raid' does. Without it only systems run that make machines differ.")]
        public string? Mode { get; init; }

        [CommandOption("--bots <N>")]
        [Description("How many fight along in a raid of a mode. With the players they are 9 at most.")]
        public int Bots { get; init; } = 5;

        [CommandOption("--nonsense")]
        [Description("In a raid of a mode, players also send any command with any values.")]
        public bool Nonsense { get; init; }

        [CommandOption("--chaos")]
        [Description("Players leave, come back and join late.")]
        public bool Chaos { get; init; }

        [CommandOption("--flips <N>")]
        [Description("Damage so many single bits, one after the other, and watch them being noticed and mended.")]
        public int Flips { get; init; }

        [CommandOption("--rollback <TICKS>")]
        [Description("Instead of all this: one machine that goes back so many ticks on every tick and steps them again.")]
        public int Rollback { get; init; }

        public override ValidationResult Validate() => this switch
        {
            { Peers: < 1 or > 9 } => ValidationResult.Error("--peers has to be 1 to 9."),
            { Minutes: < 1 } => ValidationResult.Error("--minutes has to be 1 or more."),
            { Flips: > 0, Peers: < 3 } => ValidationResult.Error("--flips needs 3 peers: of two, nobody can say which one is right."),
            _ => ValidationResult.Success(),
        };
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation) =>
        settings.Rollback > 0 ? GoBack(settings) : Play(settings);

    private static int Play(Settings settings)
    {
        var line = new LineQuality(settings.Latency, settings.Jitter, settings.Loss, settings.Blackout);
        var chaos = new ComingAndGoing(settings.Peers, settings.Seed);
        var flips = new FlippedBits(settings.Flips, settings.Seed);
        IMishap[] mishaps = settings.Chaos ? [chaos, flips] : [flips];
        var trial = new Trial(
            new TrialSettings(CreateRaid(settings), settings.Peers, line, TimeSpan.FromMinutes(settings.Minutes), settings.Seed), mishaps);
        trial.Run(settings.Begin());

        if (settings.Chaos) Console.WriteLine($"{chaos.Departures} players left, {chaos.Arrivals} came back");
        foreach (var damage in flips.Damages)
        {
            Console.WriteLine(
                $"bit of {damage.Entity} flipped in tick {damage.Tick}: noticed after {Seconds(damage.Noticed - damage.Since)}, "
                + $"mended after {Seconds(damage.Mended - damage.Since)}, {damage.CountTold(trial)} others told: {damage.Report}");
        }

        var dropped = trial.AllPeers.Count(peer => peer.IsKicked);
        if (dropped > 0) Console.WriteLine($"{dropped} players were dropped");
        if (!trial.IsFluent) Console.WriteLine($"somebody stood still for {Seconds(trial.FurthestBehind)}");
        if (trial.Comparison.FirstDifference is { } difference) Console.WriteLine(difference);
        Console.WriteLine(Summary(trial));
        return trial.Comparison.FirstDifference == null && dropped == 0 && trial.IsFluent && flips.AreMended(trial) ? 0 : 1;
    }

    private static ITrialRaid CreateRaid(Settings settings) =>
        settings.Mode == null
            ? new TrialRaid()
            : new RaidForSeveral(settings.Mode, settings.Rollback > 0 ? 1 : settings.Peers, settings.Bots, settings.Nonsense);

    private static string Summary(Trial trial)
    {
        double PerSecond(Func<TrialPeer, long> bytes) =>
            trial.AllPeers.Max(peer => bytes(peer) / Math.Max(peer.Lifetime.TotalSeconds, 10)) / 1000;
        return $"{trial.Comparison.Ticks} ticks, {trial.Comparison.Compared} frames compared; longest rollback {trial.AllPeers.Max(peer => peer.LongestRollback)} ticks; "
            + $"input at most {trial.AllPeers.Max(peer => peer.Hands.Latest)} ticks late, nobody more than {Seconds(trial.FurthestBehind)} behind; "
            + $"at most {PerSecond(peer => peer.Up.SteadyBytes):n1} kB/s up and {PerSecond(peer => peer.Down.SteadyBytes):n1} kB/s down a peer; "
            + $"{trial.AllPeers.Sum(peer => peer.Hands.Reports.Count)} resyncs; "
            + $"longest list: {trial.Comparison.LongestList.Count} in {trial.Comparison.LongestList.Name}";
    }

    private static int GoBack(Settings settings)
    {
        var check = new RollbackCheck(settings.Rollback);
        var raid = CreateRaid(settings);
        var session = new LocalSession(new SessionArguments
        {
            Game = raid.Game,
            Config = raid.CreateConfig(settings.Seed),
            Assets = raid.Assets,
            Callbacks = new ScriptedHands(raid.CreatePlayer(settings.Seed), settings.Seed),
            Recorder = check,
            Admits = raid.Admits,
        });
        var end = settings.Begin();
        while (check.FirstDifference == null && check.Ticks < settings.Minutes * 3600 && !end.IsCancellationRequested) session.Step();
        if (check.FirstDifference is { } difference) Console.WriteLine(difference);
        Console.WriteLine(
            $"{check.Ticks} ticks, each stepped again {settings.Rollback} times; going back took {check.Average:n2} ms, {check.Slowest:n2} ms in 99 of 100 cases");
        return check.FirstDifference == null ? 0 : 1;
    }

    private static string Seconds(TimeSpan? time) => time is { } known ? $"{known.TotalSeconds:n2} s" : "never";
}
