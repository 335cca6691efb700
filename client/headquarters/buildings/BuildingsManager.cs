using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>Saves the headquarters' buildings, sends the builder to the next one, and lets the camera show each new one.</summary>
public sealed class BuildingsManager : Manager<BuildingsManager>
{
    public const string BuildingShopId = Buildings.BuildingShopId, BuildingMissionBoardId = Buildings.BuildingMissionBoardId;
    private const float PreviewDelay = .5f, NearEnough = 1;

    // When the steps of showing a new building take place, in seconds since the camera began to turn to it. `Built`: the building opens. `Back`: the camera
    // turns back. `Over`: the next building may be shown. `BlendSeconds`: how long each turn of the camera takes.
    private const float BlendSeconds = 1, Built = 1.5f, Back = 4, Over = 5.75f;

    private readonly Queue<Building> _buildingsToFocus = [];
    private bool _hasSentBuilder;

    /// <summary>Raised with a building, its last state and its new one. Both states are the same if the state is only reported again.</summary>
    public static Notice<Building, Building.BuildingState, Building.BuildingState> OnStaticStateChange { get; } = new();

    /// <summary>Raised when a building is finished, and again when the camera shows it.</summary>
    public static Notice<Building> OnBuildingUnlocked { get; } = new();
    public static Notice<Buildings.BuildingSaveData> OnSetId { get; } = new();
    public Notice<Building> OnFocusBuildingEnd { get; } = new();

    /// <summary>Null before the first frame.</summary>
    public Buildings Buildings { get; private set; } = null!;

    /// <summary>The save has been read.</summary>
    public bool IsInit { get; private set; }
    public bool HasBuildingToFocus => _buildingsToFocus.Count > 0;

    public Buildings.BuildingSaveData? GetBuildingData(string id) => Buildings.GetBuildingData(id);
    public bool IsNextBuilding(string id) => Buildings.IsNextBuilding(id);

    public static Node? WaitingSpot(Building building) => MapPoint.Find($"{building.Id}_waiting");
    public static Node? WorkingSpot(Building building) => MapPoint.Find($"{building.Id}_working");
    public static FixedQuaternion Turned(Node spot) => FixedQuaternion.Euler(0, spot.LocalEuler.Y.ToFixed(), 0);

    /// <summary>Lets the camera show the building as soon as nothing else is open. Several are shown one after the other.</summary>
    public void FocusOnBuilding(Building buildingToFocus)
    {
        _buildingsToFocus.Enqueue(buildingToFocus);
        if (_buildingsToFocus.Count == 1) Run(Focus());
    }

    /// <summary>Puts the tenant at his place of work in the building, or in front of it to wait.</summary>
    public static void AssignTenant(Building building, NPCView tenant, bool working)
    {
        if ((working ? WorkingSpot(building) : WaitingSpot(building)) is not { } spot) return;
        MultiplayerManager.Send(new TeleportEntityCommand
        {
            Entity = tenant.EntityView.Entity, Position = spot.Position.ToFixed(), Rotation = Turned(spot),
        });
        tenant.SetState(working ? NPCManager.NPCState.Working : NPCManager.NPCState.Waiting);
    }

    public void ManageBuilderNPC()
    {
        if (Buildings.GetPriorityBuilding() is not { } building || WaitingSpot(building) is not { } spot
            || NPCManager.Instance?.GetNPCData(NPCRole.Builder) is not { } builder) return;
        if (builder.View.OrNone() is { } view)
        {
            if (Vector3.Distance(view.Node.Position, spot.Position) < NearEnough) return;
            MultiplayerManager.Send(new MoveNPCToPositionCommand { Entity = view.EntityView.Entity, Position = spot.Position.ToFixed() });
            view.CharacterView.Animator.Play("Move");
        }
        else if (!_hasSentBuilder)
        {
            // The builder appears only some ticks after the command. Until then, he must not be created a second time.
            _hasSentBuilder = true;
            Call(builder, spot);
        }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        GameManager.OnStateChange.Subscribe(this, _ => Leave());
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () =>
        {
            if (GameManager.IsAtHome) Run(Enter());
        });
        LevelManager.OnLevelUpPlayer.Subscribe(this, PreviewNextBuilding);
        NPCManager.OnNPCSpawnedEvent.Subscribe(this, newcomer =>
        {
            if (Buildings.Here.FirstOrDefault(building => building.TenantType == newcomer.Role) is { } building)
                AssignTenant(building, newcomer.View!, building.State == Building.BuildingState.Open);
        });
    }

    /// <summary>Creates the buildings. Not in <c>OnCreated</c>, because their requirements read other managers, which exist only now.</summary>
    protected override void OnStarted()
    {
        var player = new Progress(ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, GameManager.Instance!.Story);
        Buildings = new(GameAssets.Rules, player);
        Buildings.OnStaticStateChange += (building, before, now) =>
        {
            if (before != now && now == Building.BuildingState.Open && TenantOf(building)?.View.OrNone() is { } tenant)
                AssignTenant(building, tenant, working: true);
            OnStaticStateChange.Raise(building, before, now);
        };
        Buildings.OnBuildingUnlocked += building =>
        {
            OnBuildingUnlocked.Raise(building);
            FocusOnBuilding(building);

            // Otherwise, a game that crashes now would show the building again at its next start. The save waits for the next frame, because the level that has
            // opened the building may not be complete yet.
            Invoke(static () => SaveManager.Instance?.TrySave(), 0);
        };
        Buildings.OnSetId += OnSetId.Raise;
        GameManager.Instance.OnStoryIndexSet.Subscribe(this, _ => PreviewNextBuilding());
        SaveManager.Keep(this, "building_data", Buildings.ToSave, Read, () => Buildings.Unread.Count);
    }

    private void Read(JsonNode? saved)
    {
        Buildings.FromSave(saved);
        IsInit = true;
    }

    /// <summary>Puts the buildings and their tenants into the headquarters. It first waits for the map, which may be loaded later than the player's
    /// character.</summary>
    private IEnumerator<Wait> Enter()
    {
        yield return Wait.Until(static () => Scenes.Find<Lobby>() != null);
        _hasSentBuilder = false;
        Buildings.Enter();
        foreach (var building in Buildings.Here)
        {
            MapPoint.Find(building.Id)?.Add(BuildingView.Build(building));
            if (TenantOf(building) is { } tenant && WaitingSpot(building) is { } spot) Call(tenant, spot);
        }
        CancelInvoke(PreviewNextBuilding);
        Invoke(PreviewNextBuilding, PreviewDelay);
    }

    private void Leave()
    {
        StopAll();
        CancelInvoke(PreviewNextBuilding);
        Buildings?.Leave();
        _buildingsToFocus.Clear();
    }

    private void PreviewNextBuilding()
    {
        if (!GameManager.IsAtHome) return;
        Buildings.PreviewNextBuilding();
        ManageBuilderNPC();
    }

    private static NPCManager.NPCData? TenantOf(Building building) => NPCManager.Instance?.GetNPCData(building.TenantType);

    private static void Call(NPCManager.NPCData person, Node spot) => MultiplayerManager.Send(new SpawnEntityCommand
    {
        EntityPrototype = person.Prototype, Position = spot.Position.ToFixed(), Rotation = Turned(spot),
    });

    private IEnumerator<Wait> Focus()
    {
        while (_buildingsToFocus.TryPeek(out var building))
        {
            yield return Wait.Until(static () => UIManager.Instance is { IsLoading: false } screens && !screens.IsUIOpen()
                && GameManager.IsAtHome);
            if (CameraManager.Instance is { } cameras && MapCamera.Find(building.Id) is { } camera)
            {
                cameras.SetCameraPriorityTo(camera, null, BlendSeconds);
                yield return Wait.Seconds(Built);
                OnBuildingUnlocked.Raise(building);
                yield return Wait.Seconds(Back - Built);

                // The camera turns back only if it still shows the building: the player may have opened a screen that moved it elsewhere.
                if (camera.Priority > 0) cameras.SetCameraPriorityTo(CameraManager.CameraType.Lobby, null, BlendSeconds);
                yield return Wait.Seconds(Over - Back);
            }
            _buildingsToFocus.TryDequeue(out _);
            OnFocusBuildingEnd.Raise(building);
        }
    }
}
