/*
 * Shows a pill while the local player is down and not yet getting up, and picks its words in each
 * frame from the verified state of his team.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Tells a player who is down whether anybody can help him.
public sealed class HelpNotice : Component
{
    readonly Text words = HudParts.Label(Theme.Body);
    /// <summary>
    /// Set by Dress, which must run before Words is read or a frame passes.
    /// </summary>
    UiRect pill = null!;

    public string Words => pill.Active ? words.Value : "";

    public UiRect Dress(At at) => new("Help", at)
    {
        this, (pill = HudParts.Pill("Words", At.Size(100, 44), words, Corner.Middle, padding: 20).Inactive()),
    };

    protected override void OnFrame()
    {
        pill.Active = Q.IsPlaying && Q.FV.TryGet(Q.Me, out LastStand state) && state.IsActive && !state.IsGettingUp;
        if (pill.Active) words.Value = FindHelp(Q.FV);
    }

    static string FindHelp(Frame frame)
    {
        // Ref needs the component to exist: OnFrame calls this only after TryGet has found it.
        if (frame.Ref<LastStand>(Q.Me).IsRecovering) return "Hold on: your mate is with you";
        var team = frame.Ref<PlayerLink>(Q.Me).TeamID;
        foreach (var other in frame.Each<PlayerLink, PlayerCharacter, Health>())
        {
            if (other == Q.Me || frame.Ref<PlayerLink>(other).TeamID != team || !IsUp(frame, other)) continue;

            // Bots always come.
            return frame.Has<HFSMAgent>(other) ? "Your mate is coming" : "Your mate can still help";
        }
        return "Nobody can help";
    }

    /// <summary>
    /// A mate without a LastStand component counts as up; one who has been extracted does not.
    /// </summary>
    static bool IsUp(Frame frame, EntityHandle mate) =>
        !frame.Ref<Health>(mate).IsDead
        && !(frame.TryGet(mate, out LastStand state) && state.IsActive)
        && !(frame.TryGet(mate, out PlayerCharacter character) && character.Extracted);
}
