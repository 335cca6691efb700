namespace Draskel.Client.Tests;

public sealed class BadgeTests : ClientTest
{
    private NotificationDotController Badge(bool useSum = true)
    {
        var badge = new NotificationDotController { UseSum = useSum };
        Scenes.Add(new UiRect("Badge") { badge });
        return badge;
    }

    [Fact]
    public void Counts_climb_the_tree()
    {
        var (leaf, other, sum, any) = (Badge(), Badge(), Badge(), Badge(useSum: false));
        sum.AddNotificationDotToListenTo(leaf);
        sum.AddNotificationDotToListenTo(other);
        any.AddNotificationDotToListenTo(sum);
        sum.NotificationCount = any.NotificationCount = 3;
        leaf.NotificationCount = 2;
        Assert.Equal((5, 4, true), (sum.TotalNotificationCount, any.TotalNotificationCount, any.Node.Active));

        leaf.IsActive = false;
        other.NotificationCount = 1;
        Assert.Equal(4, sum.TotalNotificationCount);
        sum.NotificationCount = any.NotificationCount = other.NotificationCount = 0;
        Assert.False(any.Node.Active);
    }
}
