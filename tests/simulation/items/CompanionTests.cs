/*
 * Checks that companions act for the player they are tied to. Each test ties one to ann by hand,
 * lets time pass in a Yard, and then compares gold, health or positions. The tie has to be set
 * before the wait, since it decides whom the companion serves in that time.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Drones and other entities that follow a player.</summary>
public sealed class CompanionTests
{
    [Fact]
    public void A_magnet_drone_collects_coins_for_its_owner_and_leaves_other_things_alone()
    {
        using var yard = new Yard();
        var drone = yard.Place("magnet_drone", 20, 0);
        yard.Frame.Ref<Drone>(drone).Owner = yard.Ann;
        InventorySystem.Drop(yard.Frame, drone, yard.Item("coin", 7));
        InventorySystem.Drop(yard.Frame, drone, yard.Item("ring"));
        // Both things are laid exactly where the drone is, so distance can't be the reason why the
        // ring stays.
        foreach (var thing in yard.Pickables()) yard.Frame.Place(thing, new FixedVector3(20, 0, 0), FixedQuaternion.Identity);
        yard.Wait(1);
        Assert.Equal(7, yard.Frame.Ref<PlayerLink>(yard.Ann).Gold);
        Assert.Equal(["ring"], yard.OnTheGround());
        Assert.True(yard.Frame.Ref<Pickable>(yard.Pickables()[0]).TargetCharacter.IsNone);
    }

    [Fact]
    public void An_attack_drone_shoots_at_its_owners_foes()
    {
        using var yard = new Yard();
        ref var drone = ref yard.Frame.Ref<Drone>(yard.Place("attack_drone", 1, 0));
        drone.Owner = yard.Ann;
        drone.TeamId = yard.Frame.Ref<PlayerLink>(yard.Ann).TeamId;
        yard.Wait(5);
        Assert.Equal(100, yard.HealthOf(yard.Ann));
        // Health may fall below zero, so the range allows for a dead bob.
        Assert.InRange(yard.HealthOf(yard.Bob), -100, 99);
    }

    [Theory]
    [InlineData(0, 0, 2)]
    [InlineData(90, 2, 0)]
    [InlineData(180, 0, -2)]
    public void What_is_tied_to_somebody_goes_along_and_may_circle(int degreesPerSecond, int x, int z)
    {
        using var yard = new Yard();
        var follower = yard.Frame.Create();
        yard.Frame.Set(follower, new Transform3D { Rotation = FixedQuaternion.Identity });
        yard.Frame.Set(follower, new EntityMotionReplicator
        {
            LinkedEntity = yard.Ann, Offset = new FixedVector3(0, 0, 2), RotationSpeed = degreesPerSecond,
        });
        // After one second at 90 degrees per second, the offset (0, 2) has turned to (2, 0).
        yard.Wait(1);
        var way = yard.Frame.Ref<Transform3D>(follower).Position - yard.Frame.Ref<Transform3D>(yard.Ann).Position;
        Assert.Equal((x, z), (way.X.RoundToInt(), way.Z.RoundToInt()));
    }
}
