namespace Draskel.Client;

/// A trigger of a scene that tells whatever is wired to it when any player's character walks in.
public sealed class InteractionZone : Component
{
    public Notice<Component> OnInteract { get; } = new();

    public void Interact(Component actor) => OnInteract.Raise(actor);
}
