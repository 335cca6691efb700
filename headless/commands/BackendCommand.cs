/*
 * Tries the servers with many players at once, in one of two ways that --requests chooses. With 0,
 * ServerKillTrial kills servers and counts the acknowledged changes that went missing. With more,
 * BackendLoadTest sends requests at that rate and measures how long the answers take. Execute
 * creates the group of servers for either way and disposes of it afterwards, even if the trial
 * throws. Kill and Measure each turn their result into the exit code.
 */
using System.ComponentModel;
using Draskel.Headless.Backend;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets many players change friends, names, scores and squads while their server is killed, or measures how fast it answers them.")]
internal sealed class BackendCommand : Command<BackendCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--clients <N>"), Between(2)]
        [Description("How many players are online.")]
        public int Clients { get; init; } = 200;

        [CommandOption("--kills <N>"), Between(1)]
        [Description("How often a server is killed and started again.")]
        public int Kills { get; init; } = 50;

        [CommandOption("--seed <N>")]
        [Description("The same number, the same changes.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--hosts <N>"), Between(1)]
        [Description("How many servers share the database. More than one need PostgreSQL.")]
        public int Hosts { get; init; } = 1;

        [CommandOption("--database <DATABASE>")]
        [Description("\"Host=...\" for PostgreSQL. Without it a new file is taken.")]
        public string? Database { get; init; }

        [CommandOption("--requests <N>"), Between(0)]
        [Description("Instead of killing: so many requests a second, from all players together.")]
        public int Requests { get; init; }

        /// <summary>
        /// This is checked before Execute, so no server has been started yet when the options don't
        /// fit together.
        /// </summary>
        public override ValidationResult Validate() =>
            Hosts > 1 && Database == null ? ValidationResult.Error("Several hosts need --database \"Host=...\".") : ValidationResult.Success();

        protected override bool CanSumUp => false;
    }

    /// <summary>How long requests are measured without <c>--seconds</c>.</summary>
    private const int UsualSeconds = 30;

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        using var servers = new ServerGroup(settings.Hosts, settings.Database, settings.Requests > 0 ? 2 : 0);
        return settings.Requests > 0 ? Measure(servers, settings) : Kill(servers, settings);
    }

    private static int Kill(ServerGroup servers, Settings settings)
    {
        var trial = new ServerKillTrial(servers, settings.Clients, settings.Seed);
        // Begin is handed over as a function, so the trial itself chooses when the time limit
        // starts. Execute isn't asynchronous, so it blocks here; GetResult throws a failure as it
        // is, not wrapped in an AggregateException.
        var result = trial.Run(settings.Kills, () => settings.Begin()).GetAwaiter().GetResult();
        Console.WriteLine($"{result.Confirmed} changes acknowledged, {result.Missing} missing, squads back after {result.SlowestSquad.TotalSeconds:n1} s");
        // The limit applies to the exact time, not to the printed one: 10.04 s is shown as 10.0 s,
        // but fails.
        return result.Missing == 0 && result.SlowestSquad.TotalSeconds <= 10 ? 0 : 1;
    }

    private static int Measure(ServerGroup servers, Settings settings)
    {
        // A measurement needs a definite length, since the rate below is divided by it. Therefore
        // 0 seconds, which is the value without the option, becomes 30.
        var seconds = settings.Seconds > 0 ? settings.Seconds : UsualSeconds;
        var load = BackendLoadTest.Measure(servers.Address, settings.Clients, settings.Requests, seconds).GetAwaiter().GetResult();
        Console.WriteLine($"{settings.Clients} players, {load.Answers / seconds} answers a second, {load.Failed} failed: "
            + $"half within {load.Half.TotalMilliseconds:n0} ms, 99 of 100 within {load.Most.TotalMilliseconds:n0} ms");
        // One failed request is enough to fail. Of the times, only the one for 99 of 100 decides;
        // the median is just printed.
        return load.Failed == 0 && load.Most.TotalMilliseconds <= 100 ? 0 : 1;
    }
}
