using System.ComponentModel;
using Draskel.Headless.Backend;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Starts a server with its relay, and tries everything there that players and strangers may not do.")]
internal sealed class RightsCommand : Command<RightsCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same number, the same nonsense.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--rounds <N>"), Between(1)]
        [Description("How often everything is tried, each time in another order.")]
        public int Rounds { get; init; } = 10;

        protected override bool CanSumUp => false;
    }

    /// <summary>How many seconds each flood lasts. With <c>--seconds</c>, it may be less.</summary>
    private const double UsualSeconds = 5;

    /// <summary>How many parts share the time of <c>--seconds</c>: one for all forbidden requests, and one for each flood.</summary>
    private const int Parts = 12;

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var flood = TimeSpan.FromSeconds(settings.Seconds > 0 ? Math.Min((double)settings.Seconds / Parts, UsualSeconds) : UsualSeconds);
        using var servers = new ServerGroup();
        var rights = new PermissionTrial(servers.Address, servers.First.RelayPort, settings.Seed);
        var (tries, through) = rights.Run(settings.Rounds, settings.Begin(Parts)).GetAwaiter().GetResult();
        through += new FloodTrial(servers.First, servers.Folder, settings.Seed, flood).Run().GetAwaiter().GetResult();
        Console.WriteLine($"{tries} tries, {through} got through");
        return through == 0 ? 0 : 1;
    }
}
