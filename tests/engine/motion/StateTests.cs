/*
 * Checks which state the animator is in after a series of triggers, switches and waits, and which
 * methods its clips call meanwhile. Most tests write the series as a short text that Do plays on
 * the Actor. StateOf() then tells the state of the whole body and StateOf(1) that of the arms.
 * Where a state's name isn't proof enough, the height of the head or the place of a hand shows
 * which pose the bones really have.
 */
namespace Draskel.Engine.Tests.Motion;

public sealed class StateTests : MotionTest
{
    /// <summary>The first text says what happens. Each word is a trigger, a switch that is turned on (<c>+</c>) or off (<c>-</c>), or a number of seconds to
    /// wait. The second text is the state that the animator reaches.</summary>
    [Theory]
    [InlineData("", "Locomotion")]
    [InlineData("+isAiming", "Aim")]
    [InlineData("+isAiming +isSprinting", "Sprint")]
    [InlineData("kick", "Kick")]
    [InlineData("kick 1.1", "Locomotion")]
    [InlineData("kick 0.3 +isDead", "Dead")]
    [InlineData("+isDead 2 -isDead", "GetUp")]
    [InlineData("+isDead 2 -isDead 1", "Locomotion")]
    [InlineData("+isDead kick 0.1 -isDead 1", "Locomotion")]    // a kick that the dead missed never comes
    [InlineData("climb 1.6", "Sit")]
    [InlineData("climb 9 kick", "Sit")]
    [InlineData("+isDown lastStand", "GoDown")]
    [InlineData("+isDown lastStand 0.7", "Crawl")]
    [InlineData("+isDown lastStand 0.3 -isDown", "Rise")]
    [InlineData("+isDown lastStand 3 -isDown 0.8", "Locomotion")]
    [InlineData("drop 5", "Drop")]
    [InlineData("drop 5 land", "Land")]
    [InlineData("drop 5 land 1.1", "Locomotion")]
    [InlineData("-isGrounded", "Fall")]
    [InlineData("-isGrounded +isStunned", "Stunned")]
    [InlineData("+isStunned 0.5 kick 0.1 -isStunned", "Locomotion")]
    public void The_earlier_of_two_states_wins_and_leaves_when_it_is_over(string story, string state)
    {
        Do(story);
        Assert.Equal(state, Actor.Animator.StateOf());
    }

    [Theory]
    [InlineData("throw", "Throw")]
    [InlineData("throw 0.9", "Free")]
    [InlineData("throw 0.2 +isDead", "Dead")]
    [InlineData("reload 0.5 throw", "Throw")]
    [InlineData("attack", "Attack")]
    [InlineData("+shallAnimateBottom attack", "Free")]
    public void Arms_have_states_of_their_own(string story, string state)
    {
        Do(story);
        // The second value makes sure that the body has a fitting state too: a throw or a reload
        // mustn't take it out of Locomotion.
        Assert.Equal((state, true), (Actor.Animator.StateOf(1), Actor.Animator.StateOf() is "Locomotion" or "Dead" or "Attack"));
    }

    [Fact]
    public void Clips_call_methods_beside_the_animator_once_each()
    {
        // The clip calls its method between these two checks, a little after 0.3 seconds. The two
        // seconds that follow would reveal a second call.
        Do("kick 0.3");
        Assert.Equal(0, Actor.Kicks);
        Do("0.1");
        Assert.Equal(1, Actor.Kicks);
        Do("2");
        Assert.Equal(1, Actor.Kicks);

        // The figure takes two steps for each 1.84 units.
        Actor.Animator.Set("horizontalVelocityMagnitude", 1f);
        // In 2.3 seconds at speed 4 the figure covers 9.2 units, which is 5 times 1.84 and so 10
        // steps. One more or less depends on where in the clip it sets out.
        Actor.Velocity = new(0, 0, 4);
        Wait(2.3f);
        Assert.InRange(Actor.Steps, 9, 11);
    }

    [Fact]
    public void A_controller_swapped_in_mid_move_keeps_state_time_and_parameters()
    {
        Do("+isAiming kick 0.25");
        Actor.Animator.Controller = MotionController.Of("characterMotion").With(new() { ["aim"] = "crouch" });
        Assert.Equal("Kick", Actor.Animator.StateOf());
        // With the 0.25 seconds from before, this passes the moment of the kick. Had the swap
        // begun the state anew, 0.12 seconds wouldn't get there.
        Do("0.12");
        Assert.Equal(1, Actor.Kicks);
        Do("1");
        Assert.Equal(("Aim", true), (Actor.Animator.StateOf(), Actor.Animator.GetBool("isAiming")));
        // The state is still called Aim, so only the lower head proves that the crouching clip has
        // taken its place.
        Assert.True(Height() < 1, "The other clip isn't shown.");
    }

    [Fact]
    public void States_can_be_begun_by_name()
    {
        Actor.Animator.Play("Executed");
        Do("3");
        Assert.Equal("Executed", Actor.Animator.StateOf());
        Actor.Animator.Play("Locomotion");
        Do("1");
        var standing = Height();

        // The transition takes a 25th of the clip's 1.7 seconds. After half of that time the figure is about half-way.
        Actor.Animator.CrossFade("Executed", .04f);
        Frame(2);
        var between = Height();
        Do("0.1");
        // Height() is read at the end of the transition here. The margins of .1 rule out both a
        // figure that hasn't moved yet and one that jumped straight to the new pose.
        Assert.InRange(between, Height() + .1f, standing - .1f);
    }

    [Fact]
    public void Unknown_names_are_warned_of_once_and_ignored()
    {
        var lines = new List<string>();
        Log.Written.Subscribe(this, line => lines.Add(line.Text));
        for (var i = 0; i < 3; i++)
        {
            Actor.Animator.Set("isDaed", true);
            Actor.Animator.Play("Locomotoin");
        }
        // Three rounds with two wrong names give two lines, one for each name.
        Assert.Collection(lines, line => Assert.Contains("\"isDaed\"", line), line => Assert.Contains("\"Locomotoin\"", line));
        Do("0.1");
        Assert.Equal("Locomotion", Actor.Animator.StateOf());
    }

    [Fact]
    public void Who_is_not_seen_keeps_still_but_goes_on()
    {
        Actor.Node.Position = new(500, 0, 0);
        Do("0.1");
        // Read only after the figure has moved away, as the comparison below is exact.
        var hand = Actor.Bones.End(IKGoal.RightHand).Position;
        Do("kick 0.5");
        // The kick was called although the hand hasn't moved at all: time in the states goes on,
        // and only the posing of bones is left out.
        Assert.Equal((1, hand), (Actor.Kicks, Actor.Bones.End(IKGoal.RightHand).Position));
    }

    private float Height() => Actor.Bones[Figures.Part.Head].Position.Y;

    /// <summary>
    /// Words without a wait between them take effect in the same frame, so "+isDown lastStand"
    /// reaches the animator as one change. Numbers must begin with a digit: "0.5" waits, while ".5"
    /// would be taken for a trigger. The closing frame lets the last word take effect, so each call
    /// lasts one frame longer than its numbers say.
    /// </summary>
    private void Do(string story)
    {
        foreach (var word in story.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (word[0] is '+' or '-') Actor.Animator.Set(word[1..], word[0] == '+');
            else if (char.IsDigit(word[0])) Wait(float.Parse(word));
            else Actor.Animator.Trigger(word);
        Frame();
    }
}
