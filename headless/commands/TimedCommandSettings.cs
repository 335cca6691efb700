using System.ComponentModel;
using System.Runtime.InteropServices;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

/// <summary>The options of a command that may run for long.</summary>
internal abstract class TimedCommandSettings : CommandSettings
{
    private readonly CancellationTokenSource _interrupt = new();
    private PosixSignalRegistration[]? _signals;

    [CommandOption("--seconds <N>"), Between(1, 1_000_000)]
    [Description("Ends it so long after it got going, with what it has seen until then.")]
    public int Seconds { get; init; }

    /// <summary>Whether the command still shows its results after Ctrl+C. False: Ctrl+C also ends the servers that it needs, so it ends at once.</summary>
    protected virtual bool CanSumUp => true;

    /// <summary>Starts the next of the command's <c>parts</c>, which share the time of <c>--seconds</c>. The returned token is cancelled when this part's time
    /// is up, or by Ctrl+C. Each part does at least one thing, however slow the machine is.</summary>
    public CancellationToken Begin(int parts = 1)
    {
        if (CanSumUp)
            _signals ??= [.. new[] { PosixSignal.SIGINT, PosixSignal.SIGTERM }.Select(signal => PosixSignalRegistration.Create(signal, Interrupt))];
        var end = CancellationTokenSource.CreateLinkedTokenSource(_interrupt.Token);
        if (Seconds > 0) end.CancelAfter(TimeSpan.FromSeconds((double)Seconds / parts));
        return end.Token;
    }

    private void Interrupt(PosixSignalContext signal)
    {
        if (_interrupt.IsCancellationRequested) return;
        signal.Cancel = true;
        Console.Error.WriteLine("Ending with what there is. Press Ctrl+C again to end at once.");
        _interrupt.Cancel();
    }
}
