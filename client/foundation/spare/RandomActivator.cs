namespace Draskel.Client;

/// <summary>Leaves only one of several nodes active, chosen at random.</summary>
public sealed class RandomActivator : Component
{
    public Node[] _objects { get; init; } = [];

    protected override void OnCreated()
    {
        var chosen = _objects.Random();
        foreach (var each in _objects) each.Active = each == chosen;
    }
}
