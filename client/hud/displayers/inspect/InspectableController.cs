namespace Draskel.Client;

/// <summary>What a hint says, and when. <c>TriggerDistance</c>: how near the player has to be. <c>Height</c>: not used by the hint.</summary>
public readonly record struct InspectableData(float TriggerDistance, string Description, float Height, TextGradient? ColorGradient);

/// <summary>Marks a thing in the world that shows a few words while the local player stands near it.</summary>
public sealed class InspectableController : Component
{
    public static Notice<InspectableController> OnInspectableSetup { get; } = new();
    public static Notice<InspectableController> OnInspectableDestroyed { get; } = new();

    public InspectableData InspectableData { get; private set; }

    public void Setup(float triggerDistance, string description, float height, TextGradient? colorGradient)
    {
        InspectableData = new(triggerDistance, description, height, colorGradient);
        OnInspectableSetup.Raise(this);
    }

    protected override void OnDestroyed() => OnInspectableDestroyed.Raise(this);
}
