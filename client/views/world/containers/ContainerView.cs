namespace Draskel.Client;

/// <summary>What all boxes share. Unless a kind says otherwise, it is opened once and then spills what it holds.</summary>
public abstract class ContainerView : UsableView
{
    protected static readonly Color Untouched = new(255, 197, 61);

    public abstract string Name { get; }
    public required Outline _outline { get; init; }
    public required AudioSource _audioSource { get; init; }
    public Clip[] _openAudioClips { get; init; } = [new("crate")];

    /// <summary>Read from the frame: a player who returns to a raid has missed the event that opened the box.</summary>
    protected bool IsOpen => Q.IsRunning && Q.FP.TryGet(Entity, out Container box) && box.alreadyOpen;

    protected static Outline Outlined(Node root, params Renderer[] renderers)
    {
        var outline = new Outline { Color = Untouched, Renderers = [.. renderers] };
        root.Add(outline);
        return outline;
    }

    /// <summary>A lid whose node is its hinge.</summary>
    protected static void Swing(Node lid) => lid.LocalRotate(new(-110, 0, 0), .3f).Ease(Ease.OutBack);

    protected static void Reward() => LevelManager.Instance?.AddXpBonus("OpenContainer", XPType.Container);

    protected override void Offer(Offers offers)
    {
        if (Q.FP.TryGet(Entity, out Container box) && box.isSolo && !box.alreadyOpen)
            offers.ShowOpenContainerButton(Entity, Name, isSoloContainer: true);
    }

    protected override void OnDisabled() => SimulationEvents.UnsubscribeAll(this);
}
