namespace Draskel.Client;

// Reacts when the character touches a zone, or another player who is down.
public sealed partial class PlayerView
{
    protected override void OnTriggerEntered(Collider other)
    {
        other.Node.Get<InteractionZone>()?.Interact(this);
        if (other.Node.Get<EntityView>() is { } view) OfferHelpOrEnd(view.Entity);
    }

    protected override void OnTriggerLeft(Collider other)
    {
        if (other.Node.Get<PlayerView>() is not { IsLocal: true } player) return;
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);
        if (Q.FP.IsDown(Entity)) player.OfferAgain();
    }

    private void OfferHelpOrEnd(EntityHandle other)
    {
        if (!IsLocal || InteractionPrompts.Instance is not { } offers || !Q.FP.TryGet(Entity, out PlayerLink own)) return;
        if (Q.FP.IsDead(Entity) || Q.FP.IsDown(Entity)) return;
        if (Q.FP.IsDead(other) || !Q.FP.TryGet(other, out LastStand theirs) || !theirs.IsActive) return;
        if (theirs.IsGettingUp || !theirs.AssistingEntity.IsNone || Q.FP.IsBeingExecuted(other)) return;
        if (Q.FP.TryGet(other, out PlayerLink link) && link.TeamId == own.TeamId) offers.ShowAssistButton(other);
        else if (!Q.FP.Global.Friendly) offers.ShowExecuteButton(other);
    }
}
