using System.ComponentModel;
using System.Text.Json;
using Draskel.Headless.Raids;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Plays a raid without a window and measures it.")]
internal sealed class RaidCommand : Command<RaidCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--map <NAME>")]
        public string Map { get; init; } = "desert";

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same raid.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--bots <N>")]
        public int Bots { get; init; } = 7;

        [CommandOption("--minutes <N>")]
        [Description("How long the raid lasts, in its own time.")]
        public int Minutes { get; init; } = 10;

        [CommandOption("--record <FILE>")]
        [Description("Writes down every tick, for 'replay'.")]
        public string? Record { get; init; }

        [CommandOption("--frames")]
        [Description("Records whole frames too, so that a replay can name the field that differs.")]
        public bool Frames { get; init; }

        public override ValidationResult Validate() =>
            Minutes <= 0 ? ValidationResult.Error("--minutes has to be 1 or more.")
            : Frames && Record == null ? ValidationResult.Error("--frames belongs to --record FILE.")
            : ValidationResult.Success();
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;
        if (assets.Find<MapAsset>(settings.Map) is not { } map)
        {
            Console.Error.WriteLine($"There is no map \"{settings.Map}\". There are {string.Join(", ", assets.All.OfType<MapAsset>())}.");
            return 1;
        }

        using var recorder = settings.Record == null ? null : new TickRecorder(File.Create(settings.Record), settings.Frames);
        var measured = MeasuredRaid.Play(
            new SessionArguments
            {
                Game = new CrowdGame(),
                Config = new RuntimeConfig { Map = map.Id, Seed = settings.Seed, MaxBots = settings.Bots },
                Assets = assets,
                Callbacks = new Spectator(),
            },
            settings.Minutes * 60 * 60,
            recorder);

        var table = new Table().Border(TableBorder.Simple).AddColumns("", "").HideHeaders();
        table.AddRow("raid", $"{map}, {settings.Minutes} min, seed {settings.Seed}, {settings.Bots} bots");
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
}
