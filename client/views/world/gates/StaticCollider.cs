namespace Draskel.Client;

/// <summary>A gate of the map: a wall that can be removed during a raid. A command tells all games in the raid when that happens.</summary>
public sealed class StaticCollider : Component
{
    /// <summary>The gate is shut at first.</summary>
    public bool StartsShut { get; init; } = true;

    /// <summary>The gate's wall as the map's file has it. Its position tells which of the simulation's walls it is.</summary>
    public required MapDefinition.Box Gate { get; init; }

    /// <summary>The drawn landscape that includes the wall.</summary>
    public required Landscape ModelWall { get; init; }

    public void ActivateCollider(bool activate)
    {
        if (Q.IsRunning)
        {
            var walls = Q.FP.MapAsset?.StaticColliders ?? [];
            var index = Array.FindIndex(walls, wall => wall.Position == Gate.At);
            MultiplayerManager.Send(new SetStaticColliderStateCommand { ColliderIndex = index, Status = activate });
        }

        if (activate) ModelWall.ShutGate(Gate.Name);
        else ModelWall.OpenGate(Gate.Name);
    }

    protected override void OnStarted() => ActivateCollider(StartsShut);
}

/// <summary>All gates of a map. In the designers' story data, calls to "Gates" reach this component.</summary>
public sealed class ListStaticColliders : Component, IGateCalls
{
    public required StaticCollider[] StaticColliders { get; init; }

    public void ActivateCollider(bool activate)
    {
        foreach (var gate in StaticColliders) gate.ActivateCollider(activate);
    }

    public void Open(string gate) => StaticColliders.Single(shut => shut.Gate.Name == gate).ActivateCollider(false);
}
