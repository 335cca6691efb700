namespace Draskel.Client;

/// <summary>Gives each inspectable thing its hint, and shows that of the thing nearest to the local player. An item that he is offered is named at its button instead.</summary>
public sealed class InspectableManager : Manager<InspectableManager>
{
    public Dictionary<InspectableController, InspectHint> InspectableHintPairs { get; } = [];

    /// <summary>Gives the thing a hint. If it already has one, only the words change: after some items were taken from a stack, the stack is set up
    /// again.</summary>
    public void RegisterInspectable(InspectableController controller)
    {
        if (!InspectableHintPairs.TryGetValue(controller, out var hint))
        {
            controller.Node.Add(InspectHint.Build(out hint));
            InspectableHintPairs.Add(controller, hint);
        }
        hint.Setup(controller.InspectableData);
    }

    public void UnregisterInspectable(InspectableController controller) => InspectableHintPairs.Remove(controller);

    protected override void OnCreated()
    {
        base.OnCreated();
        InspectableController.OnInspectableSetup.Subscribe(this, RegisterInspectable);
        InspectableController.OnInspectableDestroyed.Subscribe(this, UnregisterInspectable);
    }

    protected override void OnFrame()
    {
        if (GameManager.Instance?.LocalView.OrNone()?.Node.Position is not { } player) return;

        // A dead player sees no hints: he can use nothing any more.
        var isDead = Q.IsRunning && Q.FV.IsDead(Q.Me);
        var offered = InteractionPrompts.Instance is { } offers ? EntityViews.Find(offers.OfferedItem)?.Node : null;
        InspectHint? nearest = null;
        var least = float.PositiveInfinity;
        foreach (var (controller, hint) in InspectableHintPairs)
        {
            if (isDead || !controller.Alive() || controller.InspectableData is not { Description.Length: > 0 } data) continue;
            var distance = controller.Node == offered ? -1 : Vector3.DistanceSquared(player, controller.Node.Position);
            if (distance <= data.TriggerDistance * data.TriggerDistance && distance < least) (nearest, least) = (hint, distance);
        }

        // Only one hint is shown: where a character has fallen, things lie so close that their names would cover each other.
        foreach (var (controller, hint) in InspectableHintPairs)
        {
            if (hint == nearest && controller.Node != offered) hint.Show();
            else if (controller.Alive()) hint.Hide();
        }
    }
}
