/*
 * Points the static content folder at another one, lets the game name what it misses there, and
 * reads the scene's texts; each test must put the old folder back afterwards.
 */
namespace Draskel.Client.Tests;

public sealed class NoStartTests : ClientTest
{
    readonly string folder = Content.Folder;

    [Fact]
    public void Whoever_lacks_files_of_the_game_reads_what_to_do()
    {
        Content.Folder = Files.Folder;
        NoStart.TellDamage(NoStart.FindDamage()!);
        Frame(20);
        var words = string.Join(' ', Scenes.FindAll<Engine.Text>().Select(text => text.Value));
        Assert.Contains("install it again", words);
        Assert.Contains("content/pictures", words);
    }

    public override void Dispose()
    {
        Content.Folder = folder;
        base.Dispose();
    }
}
