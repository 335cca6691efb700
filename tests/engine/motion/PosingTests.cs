/*
 * Checks the places of hands, feet, head and weapon in the world, frame by frame. The tests steer
 * the Actor through animator parameters, its velocity or an IK pass, let time go by, and then
 * measure its bones. Foot and Places read the bones after a frame has posed them, so each
 * comparison needs a Frame or Wait between two readings. Pass lets a test supply its own goals as
 * a delegate.
 */
using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine.Tests.Motion;

/// <summary>What bones do in the world.</summary>
public sealed class PosingTests : MotionTest
{
    /// <summary>Whichever way a figure walks while it looks ahead: the foot on the ground stays where it is.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    [InlineData(-90)]
    [InlineData(180)]
    [InlineData(45)]
    public void Feet_do_not_slide(float heading)
    {
        const float speed = 1.6f;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(heading));
        Actor.Velocity = new Vector3(sin, 0, cos) * speed;
        Actor.Animator.Set("isAiming", true);
        Actor.Animator.Set("horizontalVelocityMagnitude", 1f);
        // The animator gets the same angle as the velocity. If the two differed, the legs would
        // step one way while the body moves another.
        Actor.Animator.Set("moveLookAngle", heading);
        // Lets the blend from standing to walking settle, since feet may slide during it.
        Wait(1);

        float slid = 0;
        for (var i = 0; i < 64; i++)
        {
            var (left, right) = (Foot(IKGoal.LeftFoot), Foot(IKGoal.RightFoot));
            Frame();
            // The foot that was lower before the frame counts as the standing one. Its height is
            // left out, as only movement along the ground is sliding.
            var standing = left.Y < right.Y ? Foot(IKGoal.LeftFoot) - left : Foot(IKGoal.RightFoot) - right;
            slid += (standing with { Y = 0 }).Length();
        }
        // The limit is 1.6 * .15 = .24 units. A foot that was simply carried along would come to
        // about 1.6.
        Assert.True(slid < speed * .15f, $"In one second the standing foot slid {slid}.");
    }

    /// <summary>The figure runs, aims, reloads, gets another controller in mid-move, is hit and falls. Its bones may move fast, but mustn't jump from one place
    /// to another.</summary>
    [Fact]
    public void Nothing_jumps_from_one_movement_to_the_next()
    {
        // The same states with another clip for running, so the swap itself mustn't show as a
        // jump.
        var other = MotionController.Of("characterMotion").With(new() { ["run"] = "sprint" });
        Action<Animator>[] story =
        [
            animator => animator.Set("horizontalVelocityMagnitude", 1f), animator => animator.Set("isAiming", true),
            animator => animator.Trigger("reload"), animator => animator.Trigger("hit"), animator => animator.Set("isAiming", false),
            animator => animator.Trigger("throw"), animator => animator.Controller = other, animator => animator.Set("isDead", true),
        ];
        Wait(.5f);
        foreach (var step in story)
        {
            step(Actor.Animator);
            for (var i = 0; i < 20; i++)
            {
                var before = Places();
                Frame();
                // The longest way any of the measured points went in this frame, divided by the
                // frame's time, is its speed.
                var fastest = Places().Zip(before, Vector3.Distance).Max() / Tick;
                Assert.True(fastest < 22, $"Step {Array.IndexOf(story, step)}, frame {i}: {fastest} units a second.");
            }
        }
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(130, 0)]
    [InlineData(-60, .5f)]
    public void Limbs_reach_for_places_in_the_world(float yaw, float weight)
    {
        // The data give what is missing from the full weight: 0 means 1, and .5 stays .5.
        weight = 1 - weight;
        Actor.Node.Euler = new(0, yaw, 0);
        Wait(.5f);
        // The pose without any goals. It is the start of each blend below, and what must come back
        // at the end.
        var posed = Places();
        var pass = new Pass();
        Actor.Node.Add(pass);
        foreach (var goal in Enum.GetValues<IKGoal>())
        {
            // Leaves out the left hand at half the weight. It would set out from its grip on the gun, which a figure at ease can't quite reach, and so end
            // elsewhere than `expected` says.
            if (goal == IKGoal.LeftHand && weight < 1) continue;
            // The places are given as seen from the figure and turned into the world, so they stay
            // within reach at each yaw.
            var wanted = Actor.Node.ToWorld(goal switch
            {
                IKGoal.LeftFoot => new(-.2f, .3f, .2f), IKGoal.RightFoot =>
                    new(.2f, .2f, .1f), IKGoal.LeftHand => new(-.2f, 1, .35f), _ => new(.25f, 1.1f, .3f),
            });
            // Replaces the goal of the round before, so one limb is pulled at a time. The rotation
            // has weight 0 and plays no part.
            pass.Ask = goals => goals.Limb(goal, wanted, weight, default, 0);
            Frame();
            // Using the goal as an index works because Places begins with the limbs in the order
            // of IKGoal, which has to count from 0 without gaps.
            var expected = Vector3.Lerp(posed[(int)goal], wanted, weight);
            Assert.True(Vector3.Distance(expected, Foot(goal)) < .02f, $"{goal}: {Foot(goal)} instead of {expected}");
        }

        // Goals mustn't leave traces: one frame later the bones are back in the plain pose.
        pass.Enabled = false;
        Frame();
        Assert.All(Places().Zip(posed), pair => Assert.True(Vector3.Distance(pair.First, pair.Second) < .001f));
    }

    [Fact]
    public void The_weapon_follows_its_hand_and_turns_with_it()
    {
        var turn = Angles.Rotation(0, 40, 0);
        Actor.Node.Euler = new(0, 25, 0);
        Actor.Node.Add(new Pass { Ask = goals => goals.Limb(IKGoal.RightHand, new(.1f, 1.2f, .35f), 1, turn, 1) });
        Wait(.3f);
        var weapon = Actor.Bones[Part.Weapon];
        // The turn is meant in the world. The weapon points to 40 degrees, not to 25 + 40, and may
        // be off by about 2.5 degrees.
        Assert.True(Vector3.Dot(weapon.Forward, Vector3.Transform(Vector3.UnitZ, turn)) > .999f, $"It points to {weapon.Forward}.");
        Assert.True(Vector3.Distance(weapon.Position, new(.1f, 1.2f, .35f)) < .1f);
    }

    [Theory]
    [InlineData(3, 1.4f, 3)]
    [InlineData(-3, 1.4f, 3)]
    [InlineData(1, 4, 4)]
    public void The_head_looks_at_a_point(float x, float y, float z)
    {
        var point = new Vector3(x, y, z);
        Actor.Node.Add(new Pass { Ask = goals => goals.LookAt(point, 1, .4f) });
        Wait(.2f);
        var head = Actor.Bones[Part.Head];
        // Measured from the head itself, not from the figure's feet. A product of .995 allows for
        // nearly 6 degrees.
        Assert.True(Vector3.Dot(head.Forward, Vector3.Normalize(point - head.Position)) > .995f, $"It looks to {head.Forward}.");
    }

    [Fact]
    public void A_hundred_and_fifty_characters_leave_no_garbage()
    {
        for (var i = 0; i < 150; i++)
        {
            var actor = new Stuntman { Velocity = new(0, 0, i % 2) };
            var pass = new Pass { Ask = goals => goals.LookAt(Vector3.One, 1, .5f) };
            // Fifteen in a row and ten rows: x goes from -7 to 7 and z from -5 to 4.
            InScene(actor.Node = Stuntman.Dressed(actor, pass)).Position = new(i % 15 - 7, 0, i / 15 - 5);
            actor.Animator.Set("horizontalVelocityMagnitude", i % 2);
            actor.Animator.Set("isStunned", i % 3 == 0);
        }
        // What is allocated once, at the start, is over after these frames. Only then does the
        // count begin.
        Frame(60);
        Assert.Equal(0, Garbage.Of(() => Frame(60)));
    }

    private Vector3 Foot(IKGoal limb) => Actor.Bones.End(limb).Position;

    /// <summary>
    /// The limbs come first, in the order of IKGoal, then head and weapon. Callers compare two such
    /// arrays index by index.
    /// </summary>
    private Vector3[] Places() => [.. Enum.GetValues<IKGoal>().Select(Foot), Actor.Bones[Part.Head].Position, Actor.Bones[Part.Weapon].Position];

    private sealed class Pass : IKPass
    {
        public Action<LimbGoals> Ask = _ => { };
        public override void OnPose(LimbGoals goals) => Ask(goals);
    }
}
