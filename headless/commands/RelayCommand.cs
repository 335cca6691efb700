using System.ComponentModel;
using Draskel.Headless.Load;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Fills a relay with rooms of nine players over this machine's sockets and measures what it adds.")]
internal sealed class RelayCommand : Command<RelayCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--rooms <N>"), Between(1)]
        [Description("How many raids run at the same time.")]
        public int Rooms { get; init; } = 50;

        [CommandOption("--seconds <N>"), Between(1)]
        [Description("How long it is measured, after everybody has joined.")]
        public int Seconds { get; init; } = 10;

        [CommandOption("--strangers <N>"), Between(0)]
        [Description("Nonsense packets a second from somebody outside.")]
        public int Strangers { get; init; }
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var load = RelayLoad.Measure(settings.Rooms, TimeSpan.FromSeconds(settings.Seconds), settings.Strangers);
        Console.WriteLine($"{settings.Rooms} rooms of 9: {load.Packets:n0} packets a second from the relay, "
            + $"{load.Delay50:n1} ms later than on time for half of them, {load.Delay99:n1} ms for 99 of 100, {load.Missing:p2} missing; "
            + $"the relay's thread used {load.CoreShare:p0} of a core");
        return load.Delay99 <= 5 && load.Missing < 0.001 ? 0 : 1;
    }
}
