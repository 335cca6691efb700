namespace Draskel.Client;

/// Gives each inspectable thing its hint, and shows those near the local player.
public sealed class InspectableManager : Manager<InspectableManager>
{
    public Dictionary<InspectableController, InspectHint> InspectableHintPairs { get; } = [];

    /// A thing that is set up again, as a stack of which some were taken, keeps its hint and gets the new words.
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
        foreach (var (controller, hint) in InspectableHintPairs)
        {
            if (!controller.Alive()) continue;
            var reach = controller.InspectableData.triggerDistance;
            if (Vector3.DistanceSquared(player, controller.Node.Position) <= reach * reach) hint.Show();
            else hint.Hide();
        }
    }
}
