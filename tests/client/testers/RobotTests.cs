namespace Draskel.Client.Tests;

// This `using` stands inside the namespace, so that it takes precedence over `Draskel.Generation`, whose frames have members of the same names.
using Draskel.Simulation;

public sealed class RobotTests : HudTest
{
    /// <summary>The robot empties the safe first, although it has enough in its bag to leave.</summary>
    [Fact]
    public void Whoever_has_begun_to_open_a_safe_stays_until_he_has_emptied_it()
    {
        StartSafeRaid("desert");
        Pass(4);
        var (stage, input) = (new TestRaidSetup(), new WindowInput());
        stage.Halt();
        var (robot, safe) = (new Robot(input), stage.Put("box_safe", 0, 2, "ring"));
        stage.Open(stage.Exit);
        Q.FV.Global.TimeSpentInRaid = 200;
        Frame();   // all enemies appear that would have come until then
        Carry("ring");
        Assert.Equal("to the exit", Advice());

        stage.Use(safe);
        Pass(1);
        Assert.Equal(("waiting for a box", 0), (Advice(), input.Keys.Count));
        Q.FV.Ref<Container>(safe).OpeningTimer = 0;
        Assert.Equal("to a box", Advice());

        string Advice()
        {
            foreach (var enemy in TestRaidSetup.All<Enemy>()) Q.FV.Destroy(enemy);
            Frame();
            robot.Step();
            return robot.Doing;
        }
    }
}
