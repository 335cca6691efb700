using System.Diagnostics;
using System.Text;
using System.Text.RegularExpressions;

namespace Draskel.Trials.Tests;

/// <summary>Command lines, and a pattern in their output that shows that they got past their start. FOLDER stands for a temporary folder.
/// <c>IsTimed</c>: the exit code depends on how fast this machine is, and isn't checked.</summary>
public sealed record ShortRound(string Words, string Sign, bool IsTimed = false)
{
    /// <summary>How long a command may take before it counts as hanging. On a slow and busy machine, a command may take fifty times as long as usual.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(40);

    private static readonly string Repository = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../../.."));
    private static readonly string Build = Path.GetRelativePath(Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../..")), AppContext.BaseDirectory);

    /// <summary>Runs the command lines, and returns what went wrong. Null: nothing.</summary>
    public async Task<string?> Run()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-round-").FullName;
        try
        {
            foreach (var command in Words.Split(" && "))
            {
                // The folder's path may have blanks: on Windows, it holds the programmer's name.
                string[] words = [.. command.Split(' ').Select(word => word.Replace("FOLDER", folder))];
                var (code, output) = await Start(words, folder);
                if (code != 0 && !IsTimed) return $"{command} ended with {code}:\n{output}";
                if (!Regex.IsMatch(output, Sign, RegexOptions.Singleline)) return $"{command} never told \"{Sign}\":\n{output}";
            }
            return null;
        }
        finally
        {
            // The server that a game has started runs on for a while, and may be writing there.
            try { Directory.Delete(folder, recursive: true); }
            catch (IOException) { }
        }
    }

    /// <summary>Starts "play" or "headless" as it is started by hand. <c>enough</c>: once it has printed this, it is asked to end.</summary>
    public static async Task<(int Code, string Output)> Start(string[] words, string folder, string? enough = null)
    {
        var program = words[0] == "play" ? "game" : "headless";
        var file = Path.Combine(Repository, program, "bin", Build, program == "game" ? "Draskel.dll" : "Draskel.Headless.dll");
        var start = new ProcessStartInfo("dotnet", ["exec", file, .. words[1..]]) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["XDG_DATA_HOME"] = folder;
        using var process = Process.Start(start)!;
        var output = new StringBuilder();
        process.OutputDataReceived += Hear;
        process.ErrorDataReceived += Hear;
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        using var end = new CancellationTokenSource(Patience);
        try { await process.WaitForExitAsync(end.Token); }
        catch (OperationCanceledException)
        {
            process.Kill(entireProcessTree: true);
            return (-1, $"{output}\nIt never ended.");
        }
        return (process.ExitCode, output.ToString());

        void Hear(object sender, DataReceivedEventArgs line)
        {
            lock (output) output.AppendLine(line.Data);
            if (enough == null || line.Data?.Contains(enough) != true) return;
            enough = null;
            Process.Start("kill", $"{process.Id}").Dispose();
        }
    }
}
