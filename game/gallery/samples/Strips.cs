using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Scenes that can only be judged over several seconds. The command "moments NAME FOLDER" saves a series of pictures of each one.</summary>
internal static class Strips
{
    /// <summary>The player is down behind a door, with his mate outside.</summary>
    [Scene("look/rescue")]
    private static Node Rescue() => Of(Fall, mode: "rome");

    /// <summary>From the call for the helicopter until it has come.</summary>
    [Scene("look/hold")]
    private static Node Hold() => Of(CallAndWait, mode: "apo");

    private static IEnumerable<Wait> Fall(TestRaidSetup stage)
    {
        var mate = GameManager.Instance!.GetPlayerViewsTeam()[0].Entity;
        var door = TestRaidSetup.All<Door>().Find(static each => !Q.FV.Ref<Door>(each).IsInside);
        foreach (var character in (EntityHandle[])[mate, Q.Me])
            Q.FV.Ref<Transform3D>(character).Position = Q.FV.Ref<Transform3D>(door).Position;
        DoorSystem.Pass(Q.FV, door, Q.Me);
        yield return Wait.Seconds(1);
        stage.Kill(Q.Me, by: stage.Put("enemy_pistol", 0, 0));
        for (var second = 0; second < 12; second++)
        {
            yield return Wait.Seconds(1);
            yield return Show($"{second} s");
        }
    }

    private static IEnumerable<Wait> CallAndWait(TestRaidSetup stage)
    {
        var exit = stage.Exit;
        stage.Open(exit);
        Q.FV.Ref<Transform3D>(Q.Me).Position = Q.FV.Ref<Transform3D>(exit).Position;
        yield return Wait.Seconds(1);
        stage.UseExit(exit);
        for (var second = 0; second < 24; second += 2)
        {
            yield return Show($"{second:00} s");
            yield return Wait.Seconds(2);
        }
    }
}
