using System.ComponentModel;
using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Steps a recording again and names the first tick that comes out differently.")]
internal sealed class ReplayCommand : Command<ReplayCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandArgument(0, "<FILE>")]
        public string File { get; init; } = "";

        public override ValidationResult Validate() =>
            System.IO.File.Exists(File) ? ValidationResult.Success() : ValidationResult.Error($"There is no file \"{File}\".");
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        using var recording = Open(settings.File);
        if (recording == null) return 1;

        var replay = ReplayResult.Run(recording, new DraskelGame(), RuleContext.ReadContent().Assets);
        var isSame = replay.Differences.Count == 0;
        if (isSame && (replay.Ticks > 0 || recording.IsWhole)) Console.WriteLine($"{replay.Ticks} ticks, all the same.");
        if (isSame && recording.IsWhole) return 0;

        foreach (var line in replay.Differences) Console.WriteLine(line);
        Console.WriteLine(
            recording.IsDamaged ? $"\"{settings.File}\" is damaged {(replay.Ticks > 0 ? $"after tick {replay.Ticks}" : "from its start on")}."
            : isSame ? $"\"{settings.File}\" stops there without its end: the file was cut, or the program that wrote it was killed. "
                + "What came later can't be compared."
            : $"Recorded | replayed. Tick {replay.Ticks} is the first that differs.");
        return 1;
    }

    private static RecordingReader? Open(string file)
    {
        try
        {
            return new RecordingReader(File.OpenRead(file));
        }
        catch (InvalidDataException)
        {
            Console.WriteLine($"\"{file}\" is no recording of this version of the game.");
            return null;
        }
    }
}
