namespace Draskel.Client;

/// <summary>A pot with gold in it, which the first hit breaks.</summary>
public sealed class PotView : RaidObjectView
{
    private static readonly EffectLook Shards = ((Emitter)EffectLooks.ArmorDamage) with { Color = 0xC5653A, Size = .2f };

    public required Node Model { get; init; }
    public Clip[] BreakSounds { get; init; } = [new("impact.wood"), new("impact.wall")];

    protected override void OnEnabled() => HearTrue<EventKilled>(static e => e.Character, _ => Break());

    /// <summary>Hides a pot that was broken before the player came: its entity stays in the raid.</summary>
    protected override void OnStarted()
    {
        if (Q.IsRunning && Q.FV.IsDead(Entity)) Model.Active = false;
    }

    protected override void OnDisabled() => SimulationEvents.UnsubscribeAll(this);

    [Template("pot")]
    private static Node Build()
    {
        var root = new Node("Pot") { new EntityView() };
        root.Add(new PotView { Model = root.Model("pot").Node });
        return root;
    }

    /// <summary>Breaks the pot. All effects and sounds are played in the world instead of below this view, which may be removed in this very frame.</summary>
    private void Break()
    {
        ParticlePoolingManager.Instance?.SpawnPuffEffect(Node.Position, Quaternion.Identity).Play();
        Shards.PlayAt(Node.Position + .3f * Vector3.UnitY);
        Model.Active = false;
        BreakSounds.PlayAt(Node.Position);
    }
}
