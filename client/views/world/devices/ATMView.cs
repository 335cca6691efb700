/*
 * Makes a cash machine react to simulation events: damage and dropped items rock the model, and
 * its destruction starts the smoke and removes the outline. OnStarted subscribes to the events and
 * then reads the frame, so that a machine that is already dead looks broken from the beginning.
 */
namespace Draskel.Client;

/// <summary>A cash machine: it rocks when it is hit, and more strongly when it drops an item. It smokes when it is broken.</summary>
public sealed class ATMView : RaidObjectView
{
    public Vector3 OnDamagePunchRotationStrength { get; init; } = new(0, 0, 10);
    public float OnDamagePunchRotationDuration { get; init; } = .5f;
    public Vector3 OnInventoryItemDroppedPunchRotationStrength { get; init; } = new(0, 0, 30);
    public float OnInventoryItemDroppedPunchRotationDuration { get; init; } = .5f;
    public required Node Model { get; init; }
    public required ParticleEffect BrokenParticles { get; init; }
    public required Outline Outline { get; init; }

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ => Rock(OnDamagePunchRotationStrength, OnDamagePunchRotationDuration));
        Hear<EventInventoryItemDropped>(static e => e.SourceInventory.Owner,
            _ => Rock(OnInventoryItemDroppedPunchRotationStrength, OnInventoryItemDroppedPunchRotationDuration));
        HearTrue<EventKilled>(static e => e.Character, _ => Break());
        if (Q.IsRunning && Q.FV.IsDead(Entity)) Break();
    }

    [Template("cash_machine")]
    private static Node Build()
    {
        var root = new Node("Cash machine") { new EntityView() };
        // Only this model rocks. The smoke hangs on the root and stays still.
        var model = root.Model("cash_machine");
        model.Node.LocalScale = new(1.2f);
        root.Add(new ATMView
        {
            Model = model.Node, BrokenParticles = root.Looping(AreaLooks.Smoulder, new(0, 1.6f, 0)),
            Outline = root.Hang(new Outline { Color = new(255, 197, 61), Renderers = [model] }),
        });
        return root;
    }

    private void Break()
    {
        BrokenParticles.Play();
        Outline.Enabled = false;
    }

    private void Rock(Vector3 strength, float seconds)
    {
        // A punch swings around the rotation it starts from. Completing the running one first puts
        // the model back at rest. Otherwise, quick hits would start from a tilt and could leave
        // the machine crooked.
        Tweens.Kill(Model, complete: true);
        Model.PunchRotation(strength, seconds);
    }
}
