namespace Draskel.Client.Tests;

public sealed class BadgeTests : ClientTest
{
    NotificationDotController Badge(bool useSum = true)
    {
        var badge = new NotificationDotController { useSum = useSum };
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
        sum.notificationCount = any.notificationCount = 3;
        leaf.notificationCount = 2;
        Assert.Equal((5, 4, true), (sum.totalNotificationCount, any.totalNotificationCount, any.Node.Active));

        leaf.isActive = false;
        other.notificationCount = 1;
        Assert.Equal(4, sum.totalNotificationCount);
        sum.notificationCount = any.notificationCount = other.notificationCount = 0;
        Assert.False(any.Node.Active);
    }
}
