using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

// The offers of the own team's way out: call the helicopter, and board it.
public sealed partial class Offers
{
    /// <summary>How long presses don't count after the offer to board has come: a player who reaches for something as the helicopter lands doesn't mean to leave.</summary>
    const float SecondsUntilBoarding = .6f;
    float boardsFrom;

    void FollowExit()
    {
        SimulationEvents.SubscribeTrue<EventPlayerEnteredExtractionZone>(this, entered =>
        {
            if (Q.IsMe(entered.PlayerEntity)) ShowWhatRemains();
        });
        SimulationEvents.SubscribeTrue<EventPlayerExitedExtractionZone>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) ShowWhatRemains();
        });

        // The way out may open, be called by a mate, land or leave while the player stands in it.
        SimulationEvents.SubscribeTrue<EventExtractionChangedState>(this, changed =>
        {
            if (IsInside(changed.ExtractionEntity)) ShowWhatRemains();
        });

        // A player who returns to a raid may stand in it already.
        ExtractView.OnExtractViewSpawn.Subscribe(this, _ => ShowWhatRemains());
    }

    /// <summary>Reads the verified frame, not the predicted one: a press that reached the raid before the player or the helicopter did would use up the offer.</summary>
    Prompt? FindExit()
    {
        foreach (var exit in Q.FV.Each<Extraction>())
        {
            if (!IsInside(exit)) continue;
            var state = Q.FV.Ref<Extraction>(exit).State;
            if (state == ExtractionState.READY) return new(exit, "Board", "", extractIcon, () => TriggerExit(exit));
            if (state == ExtractionState.WAITING) return new(exit, "Call", "", callHelicopterIcon, () => TriggerExit(exit));
        }
        return null;
    }

    void TriggerExit(EntityHandle exit)
    {
        if (Clock.Time < boardsFrom) return;
        MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        _contextualActionButton.TutoFinger.Active = false;
        HideButtons();
    }

    static bool IsInside(EntityHandle exit) =>
        Q.FV.TryGet(exit, out Extraction zone) && Q.FV.Heap.Dictionary(zone.PlayerTimeSpentInExtractionZonePairs).ContainsKey(Q.Me);
}
