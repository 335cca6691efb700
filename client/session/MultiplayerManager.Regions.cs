using Draskel.Online;

namespace Draskel.Client;

// Where the relays are that carry the player's raids.
public sealed partial class MultiplayerManager
{
    /// <summary>The nearest region, in which the player plays. Empty until it is known.</summary>
    public static string Region { get; set; } = "";

    /// <summary>The region of the squad's leader, for the next raid. Null: <c>Region</c> counts.</summary>
    public static string? TempRegion { get; set; }

    /// <summary>Chooses the nearest region, unless one was chosen already.</summary>
    public static async Task ChooseRegion(IBackendClient client)
    {
        if (Region != "" || await client.ListRegions() is not { Count: > 0 } regions) return;
        new RegionList(regions).PingAll(static measured =>
        {
            Region = measured.Best.Code;
            Log.Info($"Picked region: {Region}");
        });
    }
}
