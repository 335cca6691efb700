using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows a player who is down whether anybody can help him.</summary>
public sealed class ReviveAvailabilityNotice : Component
{
    private const string NoHelp = "Nobody can help";

    private readonly Text _words = HudParts.Label(Theme.Body);

    public UiRect Pill { get; private set; } = null!;
    public string Words => Pill.Active ? _words.Value : "";

    public UiRect Dress(At at) => new("Help", at)
    {
        this, (Pill = HudParts.Pill("Words", At.Size(100, 44), _words, Corner.Middle, padding: 20).Inactive()),
    };

    protected override void OnFrame()
    {
        Pill.Active = Q.IsPlaying && Q.FV.TryGet(Q.Me, out LastStand state) && state.IsActive && !state.IsGettingUp;
        if (Pill.Active) _words.Value = FindHelp(Q.FV);
    }

    /// <summary>Whether the player has mates, but none who can still help him. He then dies before his time is over.</summary>
    public static bool HasLostHelp(Frame frame) => MatesOf(frame) is { Count: > 0 } mates && !mates.Exists(mate => LastStand.CanHelp(frame, mate));

    private static string FindHelp(Frame frame)
    {
        if (frame.IsBeingExecuted(Q.Me)) return NoHelp;
        if (frame.Ref<LastStand>(Q.Me).IsRecovering) return "Hold on: your mate is with you";
        var helpers = MatesOf(frame).FindAll(mate => LastStand.CanHelp(frame, mate));
        if (helpers.Count == 0) return NoHelp;
        var helper = helpers.Find(static mate => !Q.IsCutOff(mate));
        if (helper.IsNone)
        {
            var hasPlayed = helpers.Exists(static mate => GameManager.Instance!.GetPlayerView(mate) is { IsLoading: false });
            return hasPlayed ? "Your mate has lost the line" : "Your mate isn't ready yet";
        }

        // A mate who is a bot comes as soon as he can. A player may not come at all.
        return frame.Has<HFSMAgent>(helper) ? "Your mate is coming" : "Your mate can still help";
    }

    private static List<EntityHandle> MatesOf(Frame frame)
    {
        List<EntityHandle> mates = [];
        foreach (var other in frame.Each<PlayerLink, PlayerCharacter, Health>())
            if (other != Q.Me && frame.Ref<PlayerLink>(other).TeamId == frame.Ref<PlayerLink>(Q.Me).TeamId) mates.Add(other);
        return mates;
    }
}
