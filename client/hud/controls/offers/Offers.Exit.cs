using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

// The offers of the own team's way out: call the helicopter, and board it.
public sealed partial class Offers
{
    /// Whoever reaches for something as the helicopter lands doesn't mean to leave.
    const float SecondsUntilBoarding = .6f;
    float boardsFrom;

    void FollowExit()
    {
        SimulationEvents.SubscribeTrue<EventPlayerEnteredExtractionZone>(this, entered =>
        {
            if (Q.IsMe(entered.PlayerEntity)) TryOfferExit();
        });
        SimulationEvents.SubscribeTrue<EventPlayerExitedExtractionZone>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) ShowWhatRemains();
        });

        // It may open, be called by a mate, land or leave while the player stands in it.
        SimulationEvents.SubscribeTrue<EventExtractionChangedState>(this, changed =>
        {
            if (IsInside(changed.ExtractionEntity) && !TryOfferExit() && OffersExit) ShowWhatRemains();
        });

        // Who comes back to a raid may stand in it already.
        ExtractView.OnExtractViewSpawn.Subscribe(this, _ => TryOfferExit());
    }

    /// By the true state, not the guessed one: a press that reached the raid before the player or the helicopter did would use up the offer.
    /// Beside a mate who is down it has another key: with the press that should help him up, the player would fly off and leave him to die.
    bool TryOfferExit()
    {
        if (!CanAct) return false;
        var isMateDown = standing is { IsMate: true } mate && Q.FP.IsDown(mate.About);
        foreach (var exit in Q.FV.Each<Extraction>())
        {
            var state = Q.FV.Ref<Extraction>(exit).State;
            if (state is not (ExtractionState.WAITING or ExtractionState.READY) || !IsInside(exit)) continue;
            var (action, icon) = state == ExtractionState.READY ? ("Board", extractIcon) : ("Call", callHelicopterIcon);
            if (state == ExtractionState.READY && _contextualActionButton.IsShown && !OffersExit) boardsFrom = Clock.Time + SecondsUntilBoarding;
            if (!isMateDown)
            {
                Show(action, "", icon, () => TriggerExit(exit));
                OfferBesideExit();
            }
            else if (TryOfferStanding()) _secondContextualActionButton.Show(action, "", icon, () => TriggerExit(exit));
            return true;
        }
        return false;
    }

    /// A perk or a supply drop may lie in the zone, and it couldn't be taken there as long as the helicopter waits.
    void OfferBesideExit()
    {
        if (standing is { } thing && (thing.About.IsNone || Q.FP.Exists(thing.About)) && !IsEmptied(thing.About))
            _secondContextualActionButton.Show(thing.Action, thing.Context, thing.Icon, thing.Click);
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
