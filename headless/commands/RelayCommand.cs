using System.ComponentModel;
using Draskel.Headless.Load;
using Draskel.Online;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Fills a relay with raids over this machine's sockets, and measures how it bears them.")]
internal sealed class RelayCommand : Command<RelayCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--rooms <N>"), Between(1)]
        [Description("How many raids run at the same time.")]
        public int Rooms { get; init; } = 50;

        [CommandOption("--players <N>"), Between(1, RoomOptions.Places)]
        [Description("In each of them.")]
        public int Players { get; init; } = 8;

        [CommandOption("--cores <N>"), Between(1)]
        [Description("For the relay. The players have the others.")]
        public int Cores { get; init; } = 1;

        [CommandOption("--seconds <N>"), Between(1)]
        [Description("How long it is measured, after everybody has joined.")]
        public int Seconds { get; init; } = 10;

        [CommandOption("--strangers <N>"), Between(0)]
        [Description("Nonsense packets a second from somebody outside.")]
        public int Strangers { get; init; }
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var time = TimeSpan.FromSeconds(settings.Seconds);
        var load = RelayLoadTest.Measure(settings.Rooms, settings.Players, settings.Cores, time, settings.Strangers);
        Console.WriteLine($"{settings.Rooms} raids of {settings.Players} on a relay with {settings.Cores} cores, "
            + $"which used {load.CoreShare:p0} of one and {load.Memory / 1e6:n1} MB for each raid");
        Console.WriteLine($"Ticks came late by {load.Figures.Late}");
        Console.WriteLine($"The relay had stepped them after {load.Figures.Behind}");
        foreach (var (why, count) in load.Figures.Refusals) Console.WriteLine($"{count} times a player was told: {why}");
        return load.Figures.Late.At(0.01) <= 5 && load.Figures.Refusals.Count == 0 ? 0 : 1;
    }
}
