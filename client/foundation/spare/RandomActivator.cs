namespace Draskel.Client;

/// <summary>Leaves only one of several nodes active, chosen at random.</summary>
public sealed class RandomActivator : Component
{
    public Node[] Objects { get; init; } = [];

    protected override void OnCreated()
    {
        var chosen = Objects.Random();
        foreach (var each in Objects) each.Active = each == chosen;
    }
}
