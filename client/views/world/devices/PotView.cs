namespace Draskel.Client;

/// <summary>A pot with gold in it, which the first hit breaks.</summary>
public sealed class PotView : RaidObjectView
{
    static readonly EffectLook shards = ((Emitter)EffectLooks.ArmorDamage) with { Color = 0xC5653A, Size = .2f };

    public required Node _model { get; init; }
    public Clip[] _breakSounds { get; init; } = [new("impact.wood"), new("impact.wall")];

    protected override void OnEnabled() => HearTrue<EventKilled>(static e => e.character, _ => Break());

    /// <summary>Hides a pot that was broken before the player came: its entity stays in the raid.</summary>
    protected override void OnStarted()
    {
        if (Q.IsRunning && Q.FV.IsDead(Entity)) _model.Active = false;
    }

    protected override void OnDisabled() => SimulationEvents.UnsubscribeAll(this);

    [Template("pot")]
    static Node Build()
    {
        var root = new Node("Pot") { new EntityView() };
        root.Add(new PotView { _model = root.Model("pot").Node });
        return root;
    }

    /// <summary>Breaks the pot. All effects and sounds are played in the world instead of below this view, which may be removed in this very frame.</summary>
    void Break()
    {
        ParticlePoolingManager.Instance?.SpawnPuffEffect(Node.Position, Quaternion.Identity).Play();
        shards.PlayAt(Node.Position + .3f * Vector3.UnitY);
        _model.Active = false;
        _breakSounds.PlayAt(Node.Position);
    }
}
