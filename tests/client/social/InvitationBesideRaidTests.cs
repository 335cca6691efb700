namespace Draskel.Client.Tests;

/// <summary>A friend invites a player whose raid goes on without him.</summary>
public sealed class InvitationBesideRaidTests : CableTest
{
    /// <summary>The player's character waits for a minute at most, so he must not have to answer a friend first.</summary>
    [Theory]
    [InlineData("in the raid", false)]
    [InlineData("on the way home", false)]
    [InlineData("on the way home", true)]
    public void Whose_raid_goes_on_is_asked_about_it_before_he_is_asked_about_a_friend(string invited, bool isRestarted)
    {
        BeginBesideStranger();
        Pass(2);
        if (invited == "in the raid") Invite();
        if (isRestarted) Kill(Save);
        else BreakConnection();
        UntilTheRelay(static () => IsAtHome && SocialManager.Instance is { IsInitialized: true });
        if (invited != "in the raid") Invite();
        Pass(5);
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid") || Asks("JOIN!"));
        Assert.True(Asks("Back to your raid"));

        Press("Give it up");
        UntilTheRelay(static () => Asks("JOIN!"));
    }

    /// <summary>The raid's relay is on another machine, which is off: the friend must not wait for it.</summary>
    [Fact]
    public void Whose_raid_says_nothing_is_asked_about_a_friend_after_a_minute()
    {
        BeginBesideStranger();
        Pass(2);
        Invite();
        BreakConnection();
        Pass(30);
        Assert.False(Asks("JOIN!"));
        Pass(60);
        Assert.True(Asks("JOIN!"));
    }

    private static void Invite() => SocialManager.Instance!.Invitations.OnPlayInviteNotification("squad", "Lin", "rome", "lin");
}
