namespace Draskel.Client;

/// <summary>A cash machine: it rocks when it is hit, and more strongly when it drops an item. It smokes when it is broken.</summary>
public sealed class ATMView : RaidObjectView
{
    public Vector3 _onDamagePunchRotationStrength { get; init; } = new(0, 0, 10);
    public float _onDamagePunchRotationDuration { get; init; } = .5f;
    public Vector3 _onInventoryItemDroppedPunchRotationStrength { get; init; } = new(0, 0, 30);
    public float _onInventoryItemDroppedPunchRotationDuration { get; init; } = .5f;
    public required Node _model { get; init; }
    public required ParticleEffect _brokenParticles { get; init; }
    public required Outline _outline { get; init; }

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.damageInfo.Target, _ => Rock(_onDamagePunchRotationStrength, _onDamagePunchRotationDuration));
        Hear<EventInventoryItemDropped>(static e => e.sourceInventory.Owner,
            _ => Rock(_onInventoryItemDroppedPunchRotationStrength, _onInventoryItemDroppedPunchRotationDuration));
        HearTrue<EventKilled>(static e => e.character, _ => Break());
        if (Q.IsRunning && Q.FV.IsDead(Entity)) Break();
    }

    [Template("cash_machine")]
    static Node Build()
    {
        var root = new Node("Cash machine") { new EntityView() };
        var model = root.Model("cash_machine");
        model.Node.LocalScale = new(1.2f);
        root.Add(new ATMView
        {
            _model = model.Node, _brokenParticles = root.Looping(AreaLooks.Smoulder, new(0, 1.6f, 0)),
            _outline = root.Hang(new Outline { Color = new(255, 197, 61), Renderers = [model] }),
        });
        return root;
    }

    void Break()
    {
        _brokenParticles.Play();
        _outline.Enabled = false;
    }

    void Rock(Vector3 strength, float seconds)
    {
        Tweens.Kill(_model, complete: true);
        _model.PunchRotation(strength, seconds);
    }
}
