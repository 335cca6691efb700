/*
 * Reads the game's whole content folder and expects no reported problem.
 */
namespace Draskel.Simulation.Tests;

public sealed class ContentTests
{
    [Fact]
    public void The_game_can_be_played_with_all_of_its_data() =>
        Assert.Empty(GameContent.Read(GameContent.Folder, new DraskelGame()).Problems);
}
