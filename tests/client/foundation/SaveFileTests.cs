using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Draskel.Client.Tests;

/// <summary>Whatever happens to the file or the program, the new save or the one before it can be read.</summary>
public sealed class SaveFileTests : ClientTest
{
    private const string Name = "save.json", ChildVariable = "DRASKEL_SAVES_FOREVER";

    private readonly SaveFile _file = new(Name);

    [Fact]
    public void What_was_written_is_read_and_the_save_before_it_is_kept()
    {
        Assert.Null(_file.Read());
        Write(1);
        Write(2);
        Assert.Equal(2, Read());
        File.Delete(At(Name));
        Assert.Equal(1, Read());
        Assert.Null(_file.Problem);
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("empty")]
    [InlineData("flipped")]
    [InlineData("other")]
    public void A_damaged_save_is_put_aside_and_the_one_before_it_loaded_with_a_message(string damage)
    {
        Write(1);
        Write(2);
        var bytes = File.ReadAllBytes(At(Name));
        File.WriteAllBytes(At(Name), damage switch
        {
            "cut" => bytes[..(bytes.Length / 2)],
            "empty" => [],
            "flipped" => [.. bytes.Select(each => (byte)~each)],
            _ => "null"u8.ToArray(),
        });
        Assert.Equal(1, Read());
        Assert.Contains("The one before it was loaded", _file.Problem);
        Assert.Single(Files.List("unreadable_*"));
    }

    [Fact]
    public void A_disk_that_takes_nothing_leaves_the_old_save_and_tells_it()
    {
        Write(1);

        // New saves are written to a file of this name first. A folder there makes that fail, even for an administrator.
        Directory.CreateDirectory(At($"{Name}.new.new"));
        Write(2);
        Assert.Contains("can't be saved", _file.Problem);
        Assert.Equal(1, Read());

        // A failed save is reported once, and again only after a save has succeeded.
        Write(3);
        Assert.Null(_file.Problem);
        Directory.Delete(At($"{Name}.new.new"));
        Write(4);
        Directory.CreateDirectory(At($"{Name}.new.new"));
        Write(5);
        Assert.Contains("can't be saved", _file.Problem);
        Assert.Equal(4, Read());
    }

    /// <summary>DRASKEL_KILLS: how many times the game is killed. Five are enough for everyday use.</summary>
    [Fact]
    public void Killed_while_it_saves_the_game_loses_nothing()
    {
        var kills = int.Parse(Environment.GetEnvironmentVariable("DRASKEL_KILLS") ?? "5");
        var random = new Random(1);
        var last = 0;
        for (var i = 0; i < kills; i++)
        {
            // Each after the first also shows that a killed game keeps nobody out.
            using var child = StartChild();
            Assert.False(Files.TryClaim(), "a second game may not save there");

            // Waits for a random time, in which the second game writes up to a few saves.
            Thread.Sleep(random.Next(0, 20));
            child.Kill();
            child.WaitForExit();

            var now = Read();
            Assert.True(now >= last, $"after kill {i + 1} save {now} is there, and before it was {last}");
            Assert.Null(_file.Problem);
            last = now;
        }
        Assert.True(last > 0);
    }

    /// <summary>A player restarts the game while its last process is still ending. The new one waits for that: otherwise, he would read that the game is
    /// already running.</summary>
    [Fact]
    public void A_game_that_is_just_ending_is_waited_for()
    {
        using var child = StartChild();
        using var end = new System.Threading.Timer(_ => child.Kill(), null, 200, Timeout.Infinite);
        using var next = StartChild();
        next.Kill();
        next.WaitForExit();
    }

    /// <summary>Starts another game, and returns once that has saved for the first time. Only such games claim the folder: if the test itself did, Windows would
    /// let nobody delete the folder before the test program ends.</summary>
    private static Process StartChild()
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        start.Environment[ChildVariable] = Files.Folder;
        foreach (var word in Environment.GetCommandLineArgs().Take(1).Where(word => word.EndsWith(".dll", StringComparison.Ordinal)))
            start.ArgumentList.Add(word);
        var child = Process.Start(start)!;
        Assert.Equal("saving", child.StandardOutput.ReadLine());
        return child;
    }

    /// <summary>Runs in the second game: saves ever greater numbers until the process is killed.</summary>
    [ModuleInitializer]
    internal static void SaveForever()
    {
        if (Environment.GetEnvironmentVariable(ChildVariable) is not { } folder) return;
        Files.Folder = folder;
        if (!Files.TryClaim(TimeSpan.FromSeconds(60))) Environment.Exit(1);
        var file = new SaveFile(Name);
        var first = (file.Read()?.IntData["number"] ?? 0) + 1;
        for (var number = first; ; number++)
        {
            file.Write(Save(number));
            file.Flush();
            if (number == first) Console.WriteLine("saving");
        }
    }

    private static string At(string name) => Path.Combine(Files.Folder, name);

    /// <summary>The text of a save. It is long, so that a kill can interrupt its writing.</summary>
    private static string Save(int number) =>
        new SaveObject { IntData = { ["number"] = number }, StringData = { ["text"] = new('x', 200_000) } }.Write();

    private void Write(int number)
    {
        _file.Write(Save(number));
        _file.Flush();
    }

    private int Read() => _file.Read()!.IntData["number"];
}
