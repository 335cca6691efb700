namespace Draskel.Client;

/// Only one of several things is there, another one each time.
public sealed class RandomActivator : Component
{
    public Node[] _objects { get; init; } = [];

    protected override void OnCreated()
    {
        var chosen = _objects.Random();
        foreach (var each in _objects) each.Active = each == chosen;
    }
}
