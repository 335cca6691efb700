namespace Draskel.Client;

/// <summary>Shows a building's progress: a sign over the next one, and sparks when it opens.</summary>
public sealed class BuildingView : Component
{
    static readonly EffectLook sparks = new Emitter
    {
        Burst = 60, Lifetime = 1.2f, Speed = 7, Spread = 60, Gravity = 6,
        Shape = ParticleShape.Star, Size = .28f, EndSize = .04f, Color = 0xFFC53D,
    };

    readonly Building building;
    readonly BuildingSign sign;
    readonly ParticleEffect _unlockParticles = new() { Look = sparks };
    readonly AudioSource _audioSource = new() { SpatialBlend = 1 };

    /// <summary>The short view of the battle pass over the mission board, shown once the board is open. Null at all other buildings.</summary>
    UiRect? standing;

    BuildingView(Building building)
    {
        this.building = building;
        sign = new() { Name = building.Name, Note = building.Need };
    }

    /// <summary>Whether a pin at the edge of the picture points to the building. The sign is then hidden, because the pin says the same.</summary>
    public bool IsPointedAt
    {
        get;
        set
        {
            field = value;
            Follow(building.state);
        }
    }

    /// <summary>Builds the node for the place where the building's sign hangs.</summary>
    public static Node Build(Building building)
    {
        var view = new BuildingView(building);
        var sign = view.sign.Dress(() => BuildingPurchaseScreen.Show(building));
        var node = new Node(building.Name) { view, view._unlockParticles, view._audioSource, sign };
        if (building.Id == Buildings.BuildingMissionBoardID) node.Add(view.standing = BattlePassPopUP.Build());
        return node;
    }

    protected override void OnCreated()
    {
        building.OnStateChange += Follow;
        BuildingsManager.OnBuildingUnlocked.Subscribe(this, finished =>
        {
            if (finished.Id != building.Id) return;
            _unlockParticles.Play();
            _audioSource.PlayOnce(new("ui.level_up"));
        });
        BuildingsManager.OnStaticStateChange.Subscribe(this, (_, _, _) => Mark());
        Follow(building.state);
        Mark();
    }

    protected override void OnDestroyed() => building.OnStateChange -= Follow;

    void Follow(Building.State state)
    {
        sign.Node.Active = state == Building.State.NextBuilding && !IsPointedAt;
        standing?.Active = state == Building.State.Open;
    }

    /// <summary>Lets the building's sign hop if the builder waits at this building.</summary>
    void Mark() => sign.IsReady = BuildingsManager.Instance!.Buildings.GetPriorityBuilding() == building;
}
