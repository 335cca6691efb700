using System.Diagnostics;

namespace Draskel.Client;

/// <summary>Bakes the navigation mesh again, now with the boxes that stand on the ground, and adds it to the session. This happens when a player at this
/// computer becomes the leader. Only a session that no other player can join takes the mesh. So far, no system reads it, so no character uses it.</summary>
public sealed class NavMeshGenerate : SessionCallbacks
{
    private const float SecondsToSettle = .5f;

    private static readonly Fixed BoxWithBody = Fixed.Ratio(11, 10);

    protected override void OnCreated() => SimulationEvents.Subscribe<EventLeaderChanged>(this, changed =>
    {
        if (Q.Game.IsLocal(changed.Leader)) Run(GenerateNavmesh(changed.Leader.Slot));
    });

    public static IEnumerator<Wait> GenerateNavmesh(int player)
    {
        yield return Wait.Seconds(SecondsToSettle);
        if (!Q.IsRunning || Q.FV.MapAsset is not MapDefinition map) yield break;
        var name = $"{Guid.NewGuid()}";
        var begin = Stopwatch.GetTimestamp();
        var mesh = map.BakeGround(name, Boxes(Q.FV));
        Log.Info($"NavMesh built in {Stopwatch.GetElapsedTime(begin).TotalMilliseconds:F0}ms");
        begin = Stopwatch.GetTimestamp();
        AssetInjectionUtility.InjectAsset(Q.Game, player, name, mesh);
        Log.Info($"Send Command built in {Stopwatch.GetElapsedTime(begin).TotalMilliseconds:F0}ms");
    }

    private static List<Lockstep.Outline> Boxes(Frame frame)
    {
        var outlines = new List<Lockstep.Outline>();
        foreach (var box in frame.Each<Container, Transform3D>())
            outlines.Add(Lockstep.Outline.Around(frame.Ref<Transform3D>(box).Position.XZ, BoxWithBody));
        return outlines;
    }
}
