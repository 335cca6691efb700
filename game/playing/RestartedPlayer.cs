using System.Diagnostics;
using System.Text.Json;
using Draskel.Engine;

namespace Draskel.Client.Playing;

/// <summary>Starts the program several times for one robot player. Each start uses the profile that the last one has left, however it ended. What the robot
/// itself must remember is saved beside the profile.</summary>
internal sealed class RestartedPlayer<T> where T : class, new()
{
    private const string Home = "--home";

    private readonly string _home;

    private RestartedPlayer(string home)
    {
        _home = home;
        Files.Folder = Path.Combine(home, "profile");
        Directory.CreateDirectory(Files.Folder);
        if (!File.Exists(MemoryFile)) return;
        Memory = JsonSerializer.Deserialize<T>(File.ReadAllText(MemoryFile))!;
        File.Delete(MemoryFile);
    }

    /// <summary>What the robot remembers from one start to the next.</summary>
    public T Memory { get; } = new();

    private string MemoryFile => Path.Combine(_home, "memory.json");

    /// <summary>Starts the program with <c>words</c> again and again, until a start ends without <c>End</c>. <c>live</c>: plays one start, in a process of its own.</summary>
    public static int Run(string[] words, Func<RestartedPlayer<T>, int> live)
    {
        if (Array.IndexOf(words, Home) is >= 0 and var place) return live(new(words[place + 1]));
        var home = Directory.CreateTempSubdirectory("draskel-lives-").FullName;
        try
        {
            while (true)
            {
                using var life = Process.Start(TwoPlayerRun.Program, [.. words, Home, home]);
                AppDomain.CurrentDomain.ProcessExit += End;
                life.WaitForExit();
                AppDomain.CurrentDomain.ProcessExit -= End;
                if (!File.Exists(Path.Combine(home, "memory.json"))) return life.ExitCode;

                void End(object? sender, EventArgs e) => life.Kill();
            }
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    /// <summary>Ends this process, after which <c>Run</c> starts the next one. <c>politely</c>: as if the player closed the window. False: the process is
    /// killed at once.</summary>
    public void End(bool politely)
    {
        File.WriteAllText(MemoryFile, JsonSerializer.Serialize(Memory));
        if (politely) Engine.Engine.Close();
        else Process.GetCurrentProcess().Kill();
        Environment.Exit(0);
    }
}
