namespace Draskel.Client;

/// <summary>Something that offers the local player an action while he stands at it.</summary>
public abstract class UsableView : RaidObjectView
{
    /// <summary>Shows the button, if there is something to do now.</summary>
    protected abstract void Offer(InteractionPrompts offers);

    /// <summary>A trigger as large as the object itself. How far a character can reach is part of the character's own collider.</summary>
    protected static Collider Touchable(float width, float height, float depth) =>
        new() { Trigger = true, Shape = Shape.Box, Size = new(width, height, depth), Centre = new(0, height / 2, 0) };

    /// <summary>Offers the local player the object's action again, if he still touches the object. For example, another player may have been faster, or the
    /// local player may have been down until now.</summary>
    internal void OfferAgain()
    {
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);
        var contacts = Node.Get<Collider>()!.Contacts;
        for (var i = 0; i < contacts.Count; i++)
            if (IsLocalPlayer(contacts[i])) OfferAll(contacts[i]);
    }

    protected override void OnTriggerEntered(Collider other)
    {
        if (!IsLocalPlayer(other) || Q.FP.IsDown(Q.Me) || Q.FP.IsDead(Q.Me)) return;
        if (InteractionPrompts.Instance is { } offers) Offer(offers);
    }

    protected override void OnTriggerLeft(Collider other)
    {
        if (!IsLocalPlayer(other)) return;
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);
        OfferAll(other, except: this);
    }

    /// <summary>Offers the local player again the actions of all objects that he touches. This is needed when the offer of one object ends: it may have
    /// replaced that of another one beside him.</summary>
    private static void OfferAll(Collider player, UsableView? except = null)
    {
        for (var i = 0; i < player.Contacts.Count; i++)
        {
            var node = player.Contacts[i].Node;
            if (node.Get<UsableView>() is { } thing && thing != except) thing.OnTriggerEntered(player);
            node.Get<PerkScoreStreakPickable>()?.Offer();
        }
    }

    private static bool IsLocalPlayer(Collider collider) => Q.IsRunning && collider.Node.Get<EntityView>() is { } view && Q.IsMe(view.Entity);
}
