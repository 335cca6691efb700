using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Raids;

namespace Draskel.Trials.Frames;

/// <summary>A raid that has run for a while, and then gets one more entity of each prototype, so that its frame has as many kinds of records as
/// possible.</summary>
public static class CrowdedRaid
{
    private const int Seconds = 60;

    /// <summary><c>mode</c>: the raid's mode. Null: the seed chooses one.</summary>
    public static LocalSession Start(AssetDatabase assets, int seed, PlayData? mode = null)
    {
        PlayData[] modes = [.. assets.All.OfType<PlayData>().Where(mode => mode.TotalTeams > 1)];
        var session = PlayedRaid.Start(assets, mode ?? modes[(seed & int.MaxValue) % modes.Length], seed, bots: 7);
        session.Step(Seconds * SessionArguments.GameRate);
        Crowd(session.Game!.Verified, assets);
        session.Step(30);
        return session;
    }

    private static void Crowd(Frame frame, AssetDatabase assets)
    {
        var places = new List<FixedVector3>();
        foreach (var player in frame.Each<PlayerLink, Transform3D>()) places.Add(frame.Ref<Transform3D>(player).Position);
        var next = 0;
        foreach (var prototype in assets.All.OfType<EntityPrototype>())
            frame.SpawnAt(prototype.Id, places[next++ % places.Count], FixedQuaternion.Identity);
    }
}
