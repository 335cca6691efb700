/*
 * Checks where the game's camera stands while cameras are switched, frozen, dragged or drawn
 * toward a group. Tests of a raid begin with Follow, which builds the camera manager and puts a
 * player into its target group; the test at home begins with StartAtHome. They then change the
 * cameras, the player or the mouse, let frames run, and compare Eye with a position worked out by
 * hand. The frame counts fit steps of 1/64 second, so 32 frames are half of a one-second blend.
 */
using System.Numerics;
using static Draskel.Client.CameraManager.CameraType;

namespace Draskel.Client.Tests;

public sealed class CameraTests : PlayedTest
{
    /// <summary>
    /// The raid camera's place relative to what it follows. Its length, about 16, is the distance
    /// that the closer view must fall below.
    /// </summary>
    private static readonly Vector3 Above = new(0, 14.1f, -7.5f);

    private static CameraManager Cameras => CameraManager.Instance!;
    private static Vector3 Eye => Cameras.GameCamera.Node.Position;

    [Fact]
    public void A_close_up_blends_in_on_its_target_and_the_raids_camera_still_follows_the_player_afterwards()
    {
        var (player, victim) = (Follow(new(5, 0, 5)), Put(new(20, 0, 0)));
        // Gives (20, 6, -4.5). Halfway there from the raid camera's (5, 14.1, -2.5) lies (12.5,
        // 10.05, -3.5), where the first check expects the blend after 32 of its 64 frames.
        var closeUp = victim.Position + new Vector3(0, 6, -4.5f);
        Cameras.SetCameraPriorityTo(Contextual, victim, 1);
        Frame(32);
        AssertAt((player.Position + Above + closeUp) / 2, within: .5f);
        Frame(40);
        AssertAt(closeUp);
        Assert.Equal(.5f, Cameras.GameCamera.ToViewport(victim.Position).Y, .01f);

        Cameras.SetCameraPriorityTo(Main, null, .25f);
        // Moves the player while the blend back runs, so a camera that returned to his old place
        // would fail.
        player.Position = new(9, 0, 5);
        Frame(32);
        AssertAt(player.Position + Above);
    }

    [Fact]
    public void Who_opens_something_is_seen_closer_and_still_sees_who_comes_near()
    {
        var player = Follow(new(5, 0, 5));
        Cameras.SetCameraFollowTarget(Contextual, player);
        Cameras.WatchAtWork(.25f);
        Frame(60);
        Assert.True((Eye - player.Position).Length() < Above.Length());
        foreach (var place in new Vector3[] { new(-8.5f, 0, 0), new(8.5f, 0, 0), new(0, 0, -4.5f), new(7, 0, 8) })
        {
            var seen = Cameras.GameCamera.ToViewport(player.Position + place);
            Assert.True(seen.X is > 0 and < 1 && seen.Y is > 0 and < 1, $"{place} lies at {seen}.");
        }
    }

    [Fact]
    public void A_camera_from_outside_is_live_until_an_own_one_is_asked_for()
    {
        var player = Follow(Vector3.Zero);
        var outside = Put(new(1, 2, 3)).Add<VirtualCamera>();
        Cameras.SetCameraPriorityTo(outside, null, 0);
        Frame();
        AssertAt(new(1, 2, 3));

        Cameras.SetCameraPriorityTo(Main, null, 0);
        Frame();
        AssertAt(player.Position + Above);
        Assert.Equal(0, outside.Priority);
    }

    [Fact]
    public void A_frozen_camera_stands_for_its_time_and_then_catches_up_without_turning()
    {
        var player = Follow(Vector3.Zero);
        Cameras.FreezeCamera(.3f);
        player.Position = new(40, 0, 0);
        // 18 frames last .28 seconds, just short of the freeze of .3.
        Frame(18);
        AssertAt(Above);
        Frame(40);
        AssertAt(player.Position + Above);
        // A camera that turned toward the player while it caught up would look sideways, which
        // shows as an X in Forward.
        Assert.Equal(0, Cameras.GameCamera.Node.Forward.X, .001f);
    }

    [Fact]
    public void A_member_of_the_group_draws_the_picture_toward_it_by_and_by_and_lets_go_again()
    {
        Follow(Vector3.Zero);
        var boss = Put(new(8, 0, 0));
        // The player weighs 1 at X 0 and the boss 3 at X 8, so the weighted middle ends at 24 / 4
        // = 6. After 16 frames, only an eighth of the two seconds is over.
        Cameras.AddMemberToTargetGroup(boss, weight: 3, radius: 1, seconds: 2);
        Frame(16);
        Assert.InRange(Eye.X, .01f, .3f);
        Frame(140);
        AssertAt(Above with { X = 6 });

        Cameras.RemoveMemberFromTargetGroup(boss, 1);
        Frame(90);
        AssertAt(Above);
        Assert.Single(Cameras.TargetGroup.Members);

        // A member is added again while it is still leaving the group.
        Cameras.AddMemberToTargetGroup(boss, weight: 3, radius: 1, seconds: 0);
        Frame(2);
        Cameras.RemoveMemberFromTargetGroup(boss, 1);
        Frame(30);
        // If the removal begun before still took effect, the boss would drop out and X would end
        // at 0 instead of 6.
        Cameras.AddMemberToTargetGroup(boss, weight: 3, radius: 1, seconds: 1);
        Frame(150);
        AssertAt(Above with { X = 6 });
    }

    [Fact]
    public void At_home_a_drag_pans_within_the_yard_but_not_while_the_squad_is_shown_and_a_raid_follows_the_player()
    {
        StartAtHome();
        Frame(200);
        Assert.Equal(0, Drag(300));

        UIManager.Instance!.HidePopup<MatchmakingScreen>();
        Assert.Equal(9, Drag(300), .1f);
        // Twice the way back would end at -9 if nothing stopped it, so this also checks the bound
        // at 0.
        Assert.Equal(0, Drag(-600), .1f);

        StartRaid();
        Frame(200);
        AssertAt(GameManager.Instance!.LocalView!.Node.Position + Above);
    }

    private float Drag(float pixels)
    {
        (Input.Mouse, Input.LeftButton) = (new(900, 800), true);
        // Gives the press a frame of its own before the mouse moves, so that the movement happens
        // with the button already held.
        Frame();
        Input.Mouse += new Vector2(pixels, 0);
        Frame();
        Input.LeftButton = false;
        Frame(100);
        return Eye.X;
    }

    /// <summary>
    /// Must run before Cameras is used in a raid test, as it builds the manager. The frames at its
    /// end let the camera settle above the player.
    /// </summary>
    private Node Follow(Vector3 at)
    {
        Scenes.Add(CameraManager.Build());
        var player = Put(at);
        Cameras.AddMemberToTargetGroup(player, 1, 1, 0);
        Frame(64);
        return player;
    }

    private static Node Put(Vector3 at)
    {
        var node = new Node { LocalPosition = at };
        Scenes.Add(node);
        return node;
    }

    private static void AssertAt(Vector3 expected, float within = .05f) =>
        Assert.True(Vector3.Distance(expected, Eye) < within, $"The camera is at {Eye}, not at {expected}.");
}
