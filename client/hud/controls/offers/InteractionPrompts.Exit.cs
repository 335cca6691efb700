using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

// Lets the player call his team's helicopter, and board it.
public sealed partial class InteractionPrompts
{
    private void FollowExit()
    {
        SimulationEvents.SubscribeTrue<EventPlayerEnteredExtractionZone>(this, entered =>
        {
            if (Q.IsMe(entered.PlayerEntity)) ShowWhatRemains();
        });
        SimulationEvents.SubscribeTrue<EventPlayerExitedExtractionZone>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) ShowWhatRemains();
        });

        // The offer changes while the player stands in the landing zone: the way out opens, a mate calls the helicopter, or it lands or leaves.
        SimulationEvents.SubscribeTrue<EventExtractionChangedState>(this, changed =>
        {
            if (IsInside(changed.ExtractionEntity)) ShowWhatRemains();
        });

        // A player who returns to a raid may stand in the landing zone already.
        ExtractView.OnExtractViewSpawn.Subscribe(this, _ => ShowWhatRemains());
    }

    /// <summary>What the landing zone offers now. Null: nothing. It reads the verified frame: in the predicted one the player or the helicopter may be there
    /// too early, and a press would use up the offer for nothing.</summary>
    private Prompt? FindExit()
    {
        foreach (var exit in Q.FV.Each<Extraction>())
        {
            if (!IsInside(exit)) continue;
            var state = Q.FV.Ref<Extraction>(exit).State;
            if (state == ExtractionState.Ready) return new(exit, "Board", "", ExtractIcon, () => TriggerExit(exit));
            if (state == ExtractionState.Waiting) return new(exit, "Call", "", CallHelicopterIcon, () => TriggerExit(exit));
        }
        return null;
    }

    private void TriggerExit(EntityHandle exit)
    {
        if (Clock.Time < _hasteEnds) return;

        // Until now, the second button would have put a weapon into the backpack. From now on, it swaps it for the one in the player's hand.
        BeginHaste();
        MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        ContextualActionButton.TutorialFinger.Active = false;
        HideButtons();
    }

    private static bool IsInside(EntityHandle exit) =>
        Q.FV.TryGet(exit, out Extraction zone) && Q.FV.Heap.Dictionary(zone.PlayerTimeSpentInExtractionZonePairs).ContainsKey(Q.Me);
}
