namespace Draskel.Client;

/// <summary>Spreads the nodes below it over an arc around the upright axis.</summary>
public sealed class CircularDispatcher : Component
{
    private float _arc;

    /// <summary>Degrees, from 0 to 360.</summary>
    public float Arc
    {
        get => _arc;
        set
        {
            if (value == _arc) return;
            _arc = Math.Clamp(value, 0, 360);

            // A template may set the arc before the component has a node. Then there is nothing to spread yet.
            if (Node != null) DispatchChildren();
        }
    }

    public void OnArcValueChanged() => DispatchChildren();

    public void DispatchChildren()
    {
        for (var i = 0; i < Node.Children.Count; i++) Node.Children[i].LocalEuler = new(0, _arc * i / Node.Children.Count, 0);
    }

    protected override void OnEnabled() => DispatchChildren();
    protected override void OnChildrenChanged() => DispatchChildren();
}
