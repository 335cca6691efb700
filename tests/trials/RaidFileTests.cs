using System.IO.Compression;

namespace Draskel.Trials.Tests;

/// <summary>The files that <c>headless raid</c> writes.</summary>
public sealed class RaidFileTests : IDisposable
{
    private readonly string _file = Path.GetTempFileName();

    [Fact]
    public async Task A_series_that_is_ended_by_hand_keeps_and_sums_up_what_it_has()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Nobody can ask a program to end there but with the keyboard.");
        var (code, output) = await Run("raid --raids 100000 --minutes 1 --json --table FILE", enough: "\"seed\":2,");
        Assert.Equal(0, code);
        Assert.Contains("\"raids\":", output);

        var lines = await File.ReadAllLinesAsync(_file);
        var characters = 8;
        Assert.Equal(output.Split("\"seed\":").Length - 1, (lines.Length - 1) / characters);
        Assert.All(lines, line => Assert.Equal(lines[0].Split(',').Length, line.Split(',').Length));
    }

    /// <summary>Recording and replay read the same designers' data here, so the command mustn't name this data as the reason why they differ.</summary>
    [Fact]
    public async Task A_replay_that_differs_blames_designers_data_only_for_their_changes()
    {
        await Run("raid --minutes 1 --record FILE");
        var bytes = new MemoryStream();
        using (var recording = new GZipStream(File.OpenRead(_file), CompressionMode.Decompress)) await recording.CopyToAsync(bytes);

        // Changes the last tick's checksum. Only the end mark comes after it.
        bytes.GetBuffer()[bytes.Length - 2] ^= 1;
        using (var damaged = new GZipStream(File.Create(_file), CompressionLevel.Fastest)) bytes.WriteTo(damaged);
        var (code, output) = await Run("replay FILE");
        Assert.Equal(1, code);
        Assert.Contains("is the first that differs", output);
        Assert.DoesNotContain("data", output);
    }

    /// <summary>The table of raid results has no row for a newly added map, because no bots have played there yet.</summary>
    [Fact]
    public async Task A_month_goes_on_where_the_table_knows_nothing_of_a_map()
    {
        string[] table = ["map,end,coins,trinkets,things,keyCard,xp,seconds", "desert,out,179,ring,bandage,1,189,243", "desert,dead,0,,,0,45,209"];
        await File.WriteAllLinesAsync(_file, table);
        var (code, output) = await Run("month --table FILE");
        Assert.Equal(0, code);
        Assert.Contains("played apo yet, so raids there bring what they bring in desert", output);
        Assert.Matches("\"mapsOpenedOnDay\":\\[[0-9]", output);
    }

    public void Dispose() => File.Delete(_file);

    private Task<(int Code, string Output)> Run(string words, string? enough = null) =>
        ShortRound.Start(["headless", .. words.Split(' ').Select(word => word.Replace("FILE", _file))], Path.GetTempPath(), enough);
}
