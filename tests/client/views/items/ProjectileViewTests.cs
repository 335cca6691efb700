/*
 * Checks the views of shots in flight and of their hits. Launch spawns a real projectile,
 * overwrites its data in the simulation and runs one frame, after which EntityViews can find the
 * view. The tests then let frames pass or raise events themselves with Tell. A bullet's view is
 * switched off and used again, while the knife's is destroyed, so waiting for the end means an
 * inactive node for one and a dead view for the other.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

public class ProjectileViewTests : ItemTest
{
    /// <summary>The emitter of shots that belong to no team. It is <c>None</c> and not <c>Stranger</c>, because the simulation removes shots whose emitter has
    /// left the raid.</summary>
    private static readonly EntityHandle Nobody = EntityHandle.None;

    /// <summary>
    /// Prototypes that are both projectile and enemy are left out; the others must build with a
    /// ProjectileView.
    /// </summary>
    [Fact]
    public void Whatever_flies_has_a_view() =>
        Assert.All(GameAssets.All.All.OfType<EntityPrototype>()
                .Where(prototype => prototype.Find<ProjectilePrototype>() != null && prototype.Find<EnemyPrototype>() == null),
            prototype => Assert.NotNull(Content.Build(prototype.Name).Get<ProjectileView>()));

    [Fact]
    public void A_bullet_has_the_colour_of_the_side_that_fired_it()
    {
        var (ours, theirs) = (Launch("bullet", Q.Me), Launch("bullet", Nobody));
        Assert.Equal((ShotLooks.Ours, ShotLooks.Theirs), (ColourOf(ours), ColourOf(theirs)));

        // The event names another source when the view already exists, and the colour must change
        // at once, without a frame.
        Tell(new EventProjectileSpawned { ProjectileEntity = theirs.Entity, Source = Q.Me });
        Assert.Equal(ShotLooks.Ours, ColourOf(theirs));
    }

    [Fact]
    public void The_next_bullet_flies_in_the_view_of_the_last_one_with_its_own_colour_and_place()
    {
        var first = Launch("bullet", Q.Me);
        Until(() => !first.Node.Active, "The first bullet's end");
        var next = Launch("bullet", Nobody);
        // It is the same object, so whatever the first flight left in it has to be overwritten,
        // here the colour and the place.
        Assert.Same(first, next);
        Assert.Equal((ShotLooks.Theirs, 30), (ColourOf(next), next.Node.Position.Y));
    }

    [Fact]
    public void A_ball_is_as_large_as_what_it_hits_with()
    {
        // Radii of .5 and 1 must give scales of one to two. The first child carries the size, not
        // the root.
        var (small, large) = (Launch("pattern_shot", Nobody, radius: Fixed.Half), Launch("pattern_shot", Nobody, radius: 1));
        Assert.Equal(2, large.Node.Children[0].LocalScale.X / small.Node.Children[0].LocalScale.X, .001f);
    }

    [Fact]
    public void A_knife_tumbles_ever_more_slowly_and_its_trail_and_sound_outlast_it()
    {
        var knife = Launch("knife_blade", Q.Me);
        var (spin, trail) = (knife.Node.InChildren<RotationBehaviour>()!, knife.Node.InChildren<Trail>()!);
        var first = spin.RotationSpeed.X;
        Frame(32);
        // After 32 frames the spin must have lost at least 1 and still be 1 or more: it slows down
        // but doesn't stop.
        Assert.InRange(spin.RotationSpeed.X, 1, first - 1);

        // Drops the sounds heard so far, so that the impact below can only come from the rest of
        // the flight.
        Heard();
        Until(() => !knife.Alive(), "The knife's end");
        // The trail must still be there when the knife's view has gone, and disappear by itself
        // within the next 32 frames.
        Assert.True(trail.Alive());
        Assert.Contains("impact.metal", Heard());
        Frame(32);
        Assert.False(trail.Alive());
    }

    [Fact]
    public void A_rocket_is_seen_to_leave_the_barrel_and_then_flies_its_way()
    {
        Equip("launcher", EquipmentSlotType.Weapon);
        var muzzle = Me.CharacterView.WeaponView!.Muzzle.Position;
        // The rocket is spawned one unit short of the muzzle along x. Its first child must appear
        // within .2 of the muzzle all the same, and 30 frames later it must sit exactly on the
        // root again.
        var rocket = Launch("launcher_shell", Q.Me, at: muzzle - Vector3.UnitX);
        var shown = rocket.Node.Children[0];
        Assert.InRange(Vector3.Distance(shown.Position, muzzle), 0, .2f);
        Frame(30);
        Assert.Equal(rocket.Node.Position, shown.Position);
    }

    [Fact]
    public void A_hit_is_shown_even_if_its_bullet_lived_too_briefly_to_be_seen()
    {
        // No view belongs to this entity, so the effect and its place have to come from the event
        // alone.
        Tell(new EventProjectileHit { ProjectileEntity = Stranger, Emitter = Q.Me, HitPoint = new(1, 1, 2) });
        Assert.Equal(new(1, 1, 2), Playing(EffectLooks.Hit).Single().Node.Position);
        Assert.Equal(["impact.wall"], Heard());
    }

    [Fact]
    public void What_flies_lies_or_is_held_makes_no_garbage()
    {
        // The rest of the game may allocate as well, so this is measured before anything is
        // launched and serves as the limit.
        var without = Garbage();
        foreach (var prototype in new[] { "bullet", "pattern_shot", "launcher_shell", "grenade_shell" }) Launch(prototype, Q.Me);
        Content.New("pickable").Get<PickableView>()!.Show(ItemManager.GetItem("crown")!, 1);
        foreach (var weapon in new[] { "laser", "arc_gun", "machete" })
            Scenes.Add(new Node { new EntityView(Stranger), Content.Build(weapon) });
        // The shots live for one second. A wait that outlasts them would measure frames without
        // them.
        Frame(20);
        Assert.InRange(Garbage(), 0, without);
    }

    private static Color ColourOf(EntityView view) => view.Node.AllInChildren<Line>().Single().End;

    /// <summary>How many bytes the quietest of many frames allocates: the session and the managers do something now and then.</summary>
    private long Garbage() => Enumerable.Range(0, 16).Min(_ =>
    {
        // Counts the bytes of this thread alone; work on other threads doesn't show.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Frame();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });

    /// <summary>Launches a projectile high in the air, which is there for a second and hurts nobody.</summary>
    private EntityView Launch(string prototype, EntityHandle emitter, Fixed radius = default, Vector3? at = null)
    {
        var entity = Q.FP.SpawnAt(AssetGuid.Of(prototype), (at ?? new(0, 30, 0)).ToFixed(), FixedQuaternion.Identity);
        ref var projectile = ref Q.FP.Ref<Projectile>(entity);
        projectile.Emitter = emitter;
        projectile.TargetsCollisionRadius = radius;
        projectile.SubEntityCount = 0;
        projectile.ProjectileTravelType = ProjectileTravelType.DirectionBased;
        projectile.TravelSpeed = 1;
        projectile.MaxLifeTime = 1;
        // Lifetime is the one way to expire that is left on. With a speed of 1 the shot ends after
        // a second, about one unit from its start.
        projectile.ShallExpireWithLifeTime = true;
        projectile.ShallExpireWithTraveledDistance = false;
        projectile.ShallExpireOnDestinationReached = false;
        Frame();
        return EntityViews.Find(entity)!;
    }
}
