namespace Draskel.Client;

/// <summary>A crate with a perk in it. Only the player to whom the perk is offered sees the crate. He takes the perk with the contextual button.</summary>
public sealed class PerkScoreStreakPickable : Component
{
    private const float DisplaySeconds = .5f;

    private static readonly Color[] Tiers = [new(90, 190, 110), new(63, 140, 255), new(166, 77, 255), new(255, 179, 0), new(255, 90, 82)];

    private readonly ParticleEffect _effect = new() { Look = EffectLooks.Puff };
    private string _name = "";

    public required PerkConfig Perk { get; init; }

    /// <summary>Builds the crate on a node of its own, which is in no scene yet.</summary>
    public static PerkScoreStreakPickable Build(PerkConfig perk, PerkLook view)
    {
        var crate = new PerkScoreStreakPickable { Perk = perk, _name = view.Name };
        var color = Tiers[(int)perk.Tier];
        var root = new Node("Perk")
        {
            crate, new Collider { Trigger = true, Shape = Shape.Box, Size = new(1, 1, 1), Centre = new(0, .5f, 0) },
        };
        var model = root.Pivot("Model");
        var box = model.Model("box_small");
        model.Add(new Outline { Color = color, Renderers = [box] });
        model.Hang(new WorldSprite { Sprite = view.Icon, Color = color }, new(0, 1.7f, 0), .7f);
        root.Hang(crate._effect);
        root.Hang(new GroundMark { Shape = MarkShape.Ring, Color = color }, size: .9f);
        model.LocalScale = Vector3.Zero;
        return crate;
    }

    /// <summary>Offers the perk while the player stands at the crate.</summary>
    internal void Offer()
    {
        if (Q.FP.CanAct(Q.Me)) InteractionPrompts.Instance?.ShowPickUpPerkButton(_name, "", () => PerksManager.Instance?.CollectPerk(this));
    }

    protected override void OnStarted()
    {
        Node.Children[0].Scale(1, DisplaySeconds).Ease(Ease.OutBack);
        _effect.Play();
    }

    protected override void OnTriggerEntered(Collider other)
    {
        if (IsPlayer(other)) Offer();
    }

    /// <summary>Offers the other things at this place again. The crate's offer has hidden them, and their own contact with the player isn't reported
    /// twice.</summary>
    protected override void OnTriggerLeft(Collider other)
    {
        if (IsPlayer(other)) other.Node.Get<PlayerView>()?.OfferAgain();
    }

    private static bool IsPlayer(Collider other) => Q.IsRunning && other.Node.Get<EntityView>() is { } view && Q.IsMe(view.Entity);
}
