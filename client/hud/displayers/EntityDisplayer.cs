namespace Draskel.Client;

/// <summary>Shows something about one entity: the local player's character, the entity of <c>SetEntityView</c>, or the one on whose view this component
/// hangs.</summary>
public abstract class EntityDisplayer : Component
{
    private EntityView? _entityView;

    /// <summary>Whether the displayer shows the local player's character. In each session it finds his new one by itself.</summary>
    public bool IsLocal { get; init; }

    /// <summary><c>None</c> until the displayer is bound.</summary>
    protected EntityHandle EntityRef { get; private set; }

    public void SetEntityView(EntityView view)
    {
        _entityView?.Instantiated.Unsubscribe(Bind);
        _entityView = view;
        if (view.Entity.IsNone) view.Instantiated.Subscribe(this, Bind);
        else if (Q.IsRunning) Bind(Q.Game);
    }

    /// <summary>The displayer has an entity now, and shows its present state: events from before aren't raised again.</summary>
    protected abstract void OnBound();

    protected override void OnCreated()
    {
        if (IsLocal) GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () => SetEntityView(GameManager.Instance!.LocalView!));
        var view = IsLocal ? GameManager.Instance?.LocalView.OrNone() : Node.InParents<EntityView>();
        if (_entityView == null && view != null) SetEntityView(view);
    }

    /// <summary>Subscribes only to events that are about the displayer's entity.</summary>
    protected void Subscribe<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        SimulationEvents.Subscribe<TEvent>(this, happened =>
        {
            if (!EntityRef.IsNone && about(happened) == EntityRef) handler(happened);
        });

    private void Bind(Game game)
    {
        EntityRef = _entityView!.Entity;
        OnBound();
    }
}
