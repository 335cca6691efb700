namespace Draskel.Client;

/// <summary>A station that can be used once. It then heals the user and his team for some seconds, while they stand around it.</summary>
public sealed class HealingStationView : UsableView
{
    const float ActionSeconds = 10;

    public string Name { get; init; } = "Healing Station";
    public Color _usableColor { get; init; } = new(255, 197, 61);
    public Color _usedColor { get; init; } = new(120, 120, 128);
    public Clip _onUseAudioClip { get; init; } = new("defibrillator");
    public required AudioSource _audioSource { get; init; }
    public required Outline _outline { get; init; }
    public required ParticleEffect _interactionZone { get; init; }
    public required ParticleEffect _actionEffect { get; init; }

    protected override void Offer(InteractionPrompts offers)
    {
        if (Q.FP.TryGet(Entity, out Interactable station) && station.InteractionsCount == 0)
            offers.ShowUseHealingStationButton(Entity, Name);
    }

    protected override void OnCreated()
    {
        _outline.Color = _usableColor;
        Hear<EventInteraction>(static e => e.Entity, _ => OnUsed());
    }

    /// <summary>Shows whether the station was used before: a player who returns to a raid has missed the event.</summary>
    protected override void OnStarted()
    {
        if (Q.IsRunning && Q.FP.TryGet(Entity, out Interactable station) && station.InteractionsCount > 0) _outline.Color = _usedColor;
        else _interactionZone.Play();
    }

    [Template("station")]
    static Node Build()
    {
        var root = new Node("Station") { new EntityView(), Touchable(1, 1.6f, 1) };
        var model = root.Model("station");
        model.Node.LocalScale = new(1.2f);
        root.Add(new HealingStationView
        {
            _audioSource = root.Speaker(), _outline = root.Hang(new Outline { Renderers = [model] }),
            _interactionZone = root.Looping(AreaLooks.Ripples(AreaLooks.Green, .6f, 1.6f), new(0, .12f, 0)),
            _actionEffect = root.Looping(EffectLooks.Healing, new(0, 1.5f, 0)),
        });
        return root;
    }

    void OnUsed()
    {
        OfferAgain();
        _audioSource.PlayOnce(_onUseAudioClip);
        _outline.Color = _usedColor;
        _interactionZone.Stop();
        _actionEffect.Play();
        Invoke(_actionEffect.Stop, ActionSeconds);
    }
}
