using System.ComponentModel;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

/// Of a command that may go on for long.
internal abstract class LongSettings : CommandSettings
{
    [CommandOption("--seconds <N>")]
    [Description("Ends it so long after it got going, with what it has seen until then.")]
    public int Seconds { get; init; }

    /// Its parts follow each other, and share the time. Each does at least one thing, however slow the machine is.
    public CancellationToken Begin(int parts = 1) =>
        Seconds > 0 ? new CancellationTokenSource(TimeSpan.FromSeconds((double)Seconds / parts)).Token : default;
}
