using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Reports views that change the raid. Views have references into the raid's frames. If one of them writes there, the raid on this machine differs
/// from that on all others.</summary>
public static class FrameWriteGuard
{
    private static Game? _watched;
    private static (ulong, ulong) _before;

    /// <summary>By default, this is on in debug builds only, because the check reads the raid's whole state twice for each picture.</summary>
    public static bool IsOn { get; set; } = Device.DebugBuild;

    internal static void Begin()
    {
        _watched = IsOn ? Sessions.Game : null;
        if (_watched != null) _before = Checksums(_watched);
    }

    internal static void End()
    {
        if (_watched != null && _watched == Sessions.Game && Checksums(_watched) != _before)
            Log.Error($"Something that shows tick {_watched.Verified.Number} has changed the raid. Send a command instead.");
        _watched = null;
    }

    private static (ulong, ulong) Checksums(Game game) =>
        (game.Verified.Checksum(), game.Predicted == game.Verified ? 0 : game.Predicted.Checksum());
}
