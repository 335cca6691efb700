namespace Draskel.Client;

/// <summary>A trigger in a scene: notifies its subscribers when any player's character walks in.</summary>
public sealed class InteractionZone : Component
{
    public Notice<Component> OnInteract { get; } = new();

    public void Interact(Component actor) => OnInteract.Raise(actor);
}
