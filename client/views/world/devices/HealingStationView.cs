/*
 * Turns one number of the simulation, the InteractionsCount in the station's Interactable
 * component, into a look and a button, where zero means unused. OnCreated gives the outline its
 * unused colour and subscribes to the interaction event, OnStarted corrects the look if the count
 * is already above zero, and OnUsed changes it while the player watches. Offer tests the same
 * count for the button. No healing is done here.
 */
namespace Draskel.Client;

/// <summary>A station that can be used once. It then heals the user and his team for some seconds, while they stand around it.</summary>
public sealed class HealingStationView : UsableView
{
    /// <summary>
    /// Sets how long ActionEffect is shown after a use, and nothing else in this class.
    /// </summary>
    private const float ActionSeconds = 10;

    public string Name { get; init; } = "Healing Station";
    public Color UsableColor { get; init; } = new(255, 197, 61);
    public Color UsedColor { get; init; } = new(120, 120, 128);
    public Clip OnUseAudioClip { get; init; } = new("defibrillator");
    public required AudioSource AudioSource { get; init; }
    public required Outline Outline { get; init; }
    public required ParticleEffect InteractionZone { get; init; }
    public required ParticleEffect ActionEffect { get; init; }

    protected override void Offer(InteractionPrompts offers)
    {
        if (Q.FP.TryGet(Entity, out Interactable station) && station.InteractionsCount == 0)
            offers.ShowUseHealingStationButton(Entity, Name);
    }

    protected override void OnCreated()
    {
        Outline.Color = UsableColor;
        Hear<EventInteraction>(static e => e.Entity, _ => OnUsed());
    }

    /// <summary>Shows whether the station was used before: a player who returns to a raid has missed the event.</summary>
    protected override void OnStarted()
    {
        // The zone also plays if no simulation is running or the entity has no Interactable. A
        // station found used gets the grey outline but no ActionEffect, which starts only in
        // OnUsed.
        if (Q.IsRunning && Q.FP.TryGet(Entity, out Interactable station) && station.InteractionsCount > 0) Outline.Color = UsedColor;
        else InteractionZone.Play();
    }

    [Template("station")]
    private static Node Build()
    {
        var root = new Node("Station") { new EntityView(), Touchable(1, 1.6f, 1) };
        var model = root.Model("station");
        model.Node.LocalScale = new(1.2f);
        root.Add(new HealingStationView
        {
            AudioSource = root.Speaker(), Outline = root.Hang(new Outline { Renderers = [model] }),
            InteractionZone = root.Looping(AreaLooks.Ripples(AreaLooks.Green, .6f, 1.6f), new(0, .12f, 0)),
            ActionEffect = root.Looping(EffectLooks.Healing, new(0, 1.5f, 0)),
        });
        return root;
    }

    private void OnUsed()
    {
        OfferAgain();
        AudioSource.PlayOnce(OnUseAudioClip);
        Outline.Color = UsedColor;
        InteractionZone.Stop();
        ActionEffect.Play();
        // The effect is built as a looping one, so it needs this delayed stop to end.
        Invoke(ActionEffect.Stop, ActionSeconds);
    }
}
