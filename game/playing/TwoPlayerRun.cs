using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text.Json;

namespace Draskel.Client.Playing;

/// <summary>Starts two real games with a profile each. Their players meet over the real server, play one or more raids and come home.
/// <para>The last line is {"friendsAfter":seconds until both are in one squad,"backAfter":seconds from the press on "Back to your raid" until its player plays
/// again,"rating":[both]}.</para></summary>
internal static class TwoPlayerRun
{
    private const int MostRaids = 8, SecondsUntilKilled = 20;

    /// <summary>These limits only keep the command from waiting for ever: on a busy computer, everything takes ten times as long.</summary>
    private static readonly TimeSpan TimeToMeet = TimeSpan.FromMinutes(10), TimeToPlay = TimeSpan.FromMinutes(20);

    public static int Run(string folder, string[] words)
    {
        var isKilled = words.Contains("--kill");
        var limit = new TimeLimit(words);
        var home = Directory.CreateTempSubdirectory("draskel-together-").FullName;
        Directory.CreateDirectory(folder);
        var address = $"ws://127.0.0.1:{FreePort()}";
        var clock = Stopwatch.StartNew();

        // Ann's game is the first, so it starts the server. With "--kill", it is also the one that is killed.
        using var ann = new GameProcess("Annika Bertil leads", "ann", home, address, folder, limit);
        using var bob = new GameProcess("Bertil Annika", "bob", home, address, folder, limit);
        try
        {
            ann.Await("squad");
            bob.Await("squad");
            limit.Begin();
            var friendsAfter = clock.Elapsed.TotalSeconds;
            double? backAfter = null;
            var rating = new int[2];
            Photograph("squad");
            for (var raid = 1; raid <= MostRaids && (rating.Contains(0) || (isKilled && backAfter == null)); raid++)
            {
                ann.Await("raid");
                bob.Await("raid");
                Thread.Sleep(TimeSpan.FromSeconds(5));
                Photograph($"raid {raid}");
                if (isKilled && backAfter == null)
                {
                    Thread.Sleep(TimeSpan.FromSeconds(SecondsUntilKilled));
                    ann.Restart();

                    // A character waits for its player for a minute at most. If Ann's game is too late, the next raid is another try.
                    var isInTime = ann.Await("pressed", "home") == "pressed";
                    var pressed = Stopwatch.StartNew();
                    if (!isInTime || ann.Await("back", "home") == "home")
                    {
                        rating[1] = Rating(bob);
                        continue;
                    }
                    backAfter = pressed.Elapsed.TotalSeconds;

                    // Waits until the loading screen has faded.
                    Thread.Sleep(TimeSpan.FromSeconds(1));
                    Photograph("back");
                }
                rating = [Rating(ann), Rating(bob)];
                Photograph($"home {raid}");
            }
            Console.WriteLine(JsonSerializer.Serialize(new { friendsAfter = Math.Round(friendsAfter, 1),
                backAfter = backAfter is { } back ? Math.Round(back, 1) : (double?)null, rating }));
            return friendsAfter <= 60 && backAfter is null or <= 5 && !rating.Contains(0) ? 0 : 1;
        }
        catch (OperationCanceledException)
        {
            Photograph("the end");
            Console.WriteLine($"They met, and had {(DateTime.UtcNow - limit.Began)?.TotalSeconds:0} s together.");
            return 0;
        }
        catch (TimeoutException late)
        {
            Photograph("the end");
            Console.WriteLine(late.Message);
            return 1;
        }

        void Photograph(string moment)
        {
            ann.Photograph(moment);
            bob.Photograph(moment);
            Thread.Sleep(TimeSpan.FromSeconds(1));
        }
    }

    internal static readonly string Program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Draskel.exe" : "Draskel");

    private static int Rating(GameProcess game) => int.Parse(game.Await("rating").Split(' ')[1]);

    internal static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private sealed class GameProcess : IDisposable
    {
        private readonly Queue<string> _messages = [];
        private readonly TimeLimit _limit;
        private readonly string _who, _profile, _home, _address, _folder;
        private Process _game;

        public GameProcess(string who, string profile, string home, string address, string folder, TimeLimit limit)
        {
            _who = who;
            _profile = profile;
            _home = home;
            _address = address;
            _folder = folder;
            _limit = limit;
            _game = Start();
        }

        /// <summary>Kills the game and starts it again, as after a crash.</summary>
        public void Restart()
        {
            End();
            _game = Start();
        }

        /// <summary>Waits for a message that begins with one of these words, and returns it.</summary>
        public string Await(params string[] words)
        {
            lock (_messages)
            {
                var clock = Stopwatch.StartNew();
                var patience = words.Contains("squad") ? TimeToMeet : TimeToPlay;
                while (true)
                {
                    while (_messages.TryDequeue(out var message))
                        if (words.Contains(message.Split(' ')[0])) return message;
                    if (_limit.IsOver) throw new OperationCanceledException();
                    if (clock.Elapsed > patience || _game.HasExited) throw new TimeoutException($"{_profile} never said \"{words[0]}\".");
                    Monitor.Wait(_messages, TimeSpan.FromSeconds(1));
                }
            }
        }

        public void Photograph(string moment)
        {
            var file = Path.GetFullPath(Path.Combine(_folder, $"{moment} {_profile}.png"));
            _game.StandardInput.WriteLine($"picture {file}");
        }

        public void Dispose() => End();

        private Process Start()
        {
            // Gives the game a data folder of its own, so that the progress of real players on this computer stays as it is.
            var start = new ProcessStartInfo(Program, ["--profile", Path.Combine(_home, _profile), "--server", _address, "--friend", _who])
            {
                RedirectStandardInput = true, RedirectStandardOutput = true,
            };
            var started = Process.Start(start)!;
            started.OutputDataReceived += (_, line) =>
            {
                if (line.Data is not { } message) return;
                Console.Error.WriteLine($"{_profile}: {message}");
                lock (_messages)
                {
                    _messages.Enqueue(message);
                    Monitor.PulseAll(_messages);
                }
            };
            started.BeginOutputReadLine();
            return started;
        }

        private void End()
        {
            if (!_game.HasExited) _game.Kill();
            _game.WaitForExit();
            _game.Dispose();
        }
    }
}
