namespace Draskel.Client.Tests;

public sealed class StartupErrorTests : ClientTest
{
    private readonly string _folder = Content.Folder;

    [Fact]
    public void Whoever_lacks_files_of_the_game_reads_what_to_do()
    {
        Content.Folder = Files.Folder;
        StartupError.TellDamage(StartupError.FindDamage()!);
        Frame(20);
        var words = string.Join(' ', Words());
        Assert.Contains("install it again", words);
        Assert.Contains("content/pictures", words);
    }

    /// <summary>The player's own folder can't be used, and he must read so. Otherwise, no window would open, or the game would begin with a new
    /// player.</summary>
    [Fact]
    public void Whoever_cannot_reach_his_own_folder_is_told_so()
    {
        Assert.Null(Files.FindLocked());
        Files.Replace("file", "");
        var own = Files.Folder;
        Files.Folder = Path.Combine(own, "file", "default");
        var locked = Files.FindLocked();
        Files.Folder = own;
        Assert.NotNull(locked);

        StartupError.TellLocked(locked);
        Frame(20);
        Assert.Contains(Words(), words => words.Contains(locked));
    }

    public override void Dispose()
    {
        Content.Folder = _folder;
        base.Dispose();
    }
}
