namespace Draskel.Client;

/// What the client knows of its own raid: the chosen mode, the local player and everybody's views.
public sealed class GameManager : Manager<GameManager>
{
    /// Players see the map for as long before they are asked to confirm.
    const float SecondsToReady = 2;

    readonly List<CharacterView> playerViews = [];

    public static Notice OnLocalPlayerViewCreatedEvent { get; } = new();

    /// What is played next.
    public PlayData PlayData { get; set; } = GameAssets.Find<PlayData>("mode_desert");

    /// None before the local player's character is there.
    public EntityView? LocalView { get; private set; }

    public bool IsInSameTeamAsLocal(EntityHandle entity) =>
        Q.IsRunning && TryGetTeam(Q.Me, out var own) && TryGetTeam(entity, out var other) && own == other;

    public CharacterView? GetPlayerView(EntityHandle entity) => playerViews.Find(view => view.Entity == entity);

    public void Add(CharacterView view)
    {
        playerViews.Add(view);
        if (!Q.FP.TryGet(view.Entity, out PlayerLink link) || !Q.Game.IsLocal(link.Player)) return;
        LocalView = view.Node.Get<EntityView>();
        OnLocalPlayerViewCreatedEvent.Raise();
    }

    public void Remove(CharacterView view) => playerViews.Remove(view);

    protected override void OnCreated()
    {
        base.OnCreated();
        Scenes.ActiveChanged.Subscribe(this, FollowMap);
        SimulationEvents.Subscribe<EventOnGameReadyToStart>(this, _ => Q.Game.Send(new ReadyToStartVerificationCommand()));
    }

    void FollowMap()
    {
        if (Scenes.Find<MapManager>() != null) Invoke(SayReady, SecondsToReady);
    }

    void SayReady()
    {
        if (Q.IsRunning) Q.Game.Send(new ReadyToStartCommand());
    }

    static bool TryGetTeam(EntityHandle entity, out int team)
    {
        team = 0;
        if (Q.FP.TryGet(entity, out PlayerLink link)) team = link.TeamID;
        else if (Q.FP.TryGet(entity, out AutomaticTurret turret)) team = turret.TeamID;
        else if (Q.FP.TryGet(entity, out Drone drone)) team = drone.TeamID;
        else if (Q.FP.TryGet(entity, out Dog dog)) team = dog.TeamID;
        else return false;
        return true;
    }
}
