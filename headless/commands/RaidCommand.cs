using System.ComponentModel;
using System.Diagnostics;
using System.Text.Json;
using Draskel.Headless.Raids;
using Draskel.Lockstep;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Plays a raid without a window and measures it.")]
internal sealed class RaidCommand : Command<RaidCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same raid.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--minutes <N>")]
        [Description("How long the raid lasts, in its own time.")]
        public int Minutes { get; init; } = 10;

        public override ValidationResult Validate() =>
            Minutes > 0 ? ValidationResult.Success() : ValidationResult.Error("--minutes has to be 1 or more.");
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var raid = new Spectator();
        var session = new LocalSession(new SessionArguments
        {
            Game = new CrowdGame(),
            Config = new CrowdConfig { Seed = settings.Seed },
            Assets = new AssetDatabase(),
            Callbacks = raid,
        });
        var measured = Measurement.Of(session, settings.Minutes * 60 * 60);

        var table = new Table().Border(TableBorder.Simple).AddColumns("", "").HideHeaders();
        table.AddRow("raid", $"{settings.Minutes} min, seed {settings.Seed}");
        table.AddRow("speed", $"{measured.TicksPerSecond:n0} ticks a second, {measured.TicksPerSecond / 60:n0} times real time");
        table.AddRow("memory", $"{measured.FrameBytes / 1024:n0} KB a frame, {measured.AllocatedBytesPerTick:n1} bytes allocated a tick");
        AnsiConsole.Write(table);
        Console.WriteLine(JsonSerializer.Serialize(measured, JsonSerializerOptions.Web));
        return 0;
    }

    private sealed class Spectator : ISessionCallbacks
    {
        public PlayerInput PollInput(Game game, int slot) => default;
    }

    private sealed record Measurement(int Ticks, double TicksPerSecond, double AllocatedBytesPerTick, int FrameBytes, string Checksum)
    {
        public static Measurement Of(LocalSession session, int ticks)
        {
            // The first second belongs to the runtime, which compiles and fills its tables.
            session.Step(60);
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var clock = Stopwatch.StartNew();
            session.Step(ticks - 60);
            var seconds = clock.Elapsed.TotalSeconds;
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;

            var frame = session.Game!.Verified;
            return new(ticks, Math.Round((ticks - 60) / seconds), Math.Round(allocated / (ticks - 60.0), 2), frame.UsedBytes, frame.Checksum().ToString("x16"));
        }
    }
}
