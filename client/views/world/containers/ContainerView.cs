namespace Draskel.Client;

/// <summary>The base of all boxes. Unless a subclass does otherwise, a box can be opened once, and then drops its items on the ground.</summary>
public abstract class ContainerView : UsableView
{
    protected static readonly Color Untouched = new(255, 197, 61);

    public abstract string Name { get; }
    public required Outline Outline { get; init; }
    public required AudioSource AudioSource { get; init; }
    public Clip[] OpenAudioClips { get; init; } = [new("crate")];

    /// <summary>Whether the box is open. This is read from the frame, since a player who returns to a raid has missed the event.</summary>
    protected bool IsOpen => Q.IsRunning && Q.FP.TryGet(Entity, out Container box) && box.AlreadyOpen;

    protected static Outline Outlined(Node root, params Renderer[] renderers)
    {
        var outline = new Outline { Color = Untouched, Renderers = [.. renderers] };
        root.Add(outline);
        return outline;
    }

    /// <summary>Opens a lid whose node is at its hinge.</summary>
    protected static void Swing(Node lid) => lid.LocalRotate(new(-110, 0, 0), .3f).Ease(Ease.OutBack);

    protected static void Reward() => LevelManager.Instance?.AddXpBonus("OpenContainer", XPType.Container);

    protected override void Offer(InteractionPrompts offers)
    {
        if (Q.FP.TryGet(Entity, out Container box) && box.IsSolo && !box.AlreadyOpen)
            offers.ShowOpenContainerButton(Entity, Name, isSoloContainer: true);
    }

    protected override void OnDisabled() => SimulationEvents.UnsubscribeAll(this);
}
