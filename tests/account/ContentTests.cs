namespace Draskel.Accounts.Tests;

public class ContentTests
{
    [Fact]
    public void Everything_that_players_own_and_achieve_is_described_without_a_mistake() =>
        Assert.Empty(Rulebook.ReadContent().Problems);
}
