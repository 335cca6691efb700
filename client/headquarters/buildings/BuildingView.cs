namespace Draskel.Client;

/// <summary>Shows a building's progress: a sign over the next one, and sparks when it opens.</summary>
public sealed class BuildingView : Component
{
    private static readonly EffectLook Sparks = new Emitter
    {
        Burst = 60, Lifetime = 1.2f, Speed = 7, Spread = 60, Gravity = 6,
        Shape = ParticleShape.Star, Size = .28f, EndSize = .04f, Color = 0xFFC53D,
    };

    private readonly Building _building;
    private readonly BuildingSign _sign;
    private readonly ParticleEffect _unlockParticles = new() { Look = Sparks };
    private readonly AudioSource _audioSource = new() { SpatialBlend = 1 };

    /// <summary>The short view of the battle pass over the mission board, shown once the board is open. Null at all other buildings.</summary>
    private UiRect? _standing;

    private BuildingView(Building building)
    {
        _building = building;
        _sign = new() { Name = building.Name };
    }

    /// <summary>Whether a pin at the edge of the picture points to the building. The sign is then hidden, because the pin says the same.</summary>
    public bool IsPointedAt
    {
        get;
        set
        {
            field = value;
            Follow(_building.State);
        }
    }

    /// <summary>Builds the node for the place where the building's sign hangs.</summary>
    public static Node Build(Building building)
    {
        var view = new BuildingView(building);
        var sign = view._sign.Dress(() => BuildingPurchaseScreen.Show(building));
        var node = new Node(building.Name) { view, view._unlockParticles, view._audioSource, sign };
        if (building.Id == Buildings.BuildingMissionBoardId) node.Add(view._standing = BattlePassPopup.Build());
        return node;
    }

    protected override void OnCreated()
    {
        _building.OnStateChange += Follow;
        BuildingsManager.OnBuildingUnlocked.Subscribe(this, finished =>
        {
            if (finished.Id != _building.Id) return;
            _unlockParticles.Play();
            _audioSource.PlayOnce(new("ui.level_up"));
        });
        BuildingsManager.OnStaticStateChange.Subscribe(this, (_, _, _) => Mark());
        Follow(_building.State);
        Mark();
    }

    protected override void OnDestroyed() => _building.OnStateChange -= Follow;

    /// <summary>Called whenever the building's state is announced. That happens again after each chapter of the story, since the building may then wait for
    /// something else.</summary>
    private void Follow(Building.BuildingState state)
    {
        _sign.Note = _building.Need;
        _sign.Node.Active = state == Building.BuildingState.NextBuilding && !IsPointedAt;
        _standing?.Active = state == Building.BuildingState.Open;
    }

    /// <summary>Lets the building's sign hop if the builder waits at this building.</summary>
    private void Mark() => _sign.IsReady = BuildingsManager.Instance!.Buildings.GetPriorityBuilding() == _building;
}
