namespace Draskel.Client;

/// Shows something of one entity: the local player's character, the entity it was given, or the one whose view it hangs on.
public abstract class EntityDisplayer : Component
{
    EntityView? _entityView;

    /// Follows the local player from session to session.
    public bool _isLocal { get; init; }

    /// `None` until the displayer is bound.
    protected EntityHandle _entityRef { get; private set; }

    public void SetEntityView(EntityView view)
    {
        _entityView?.Instantiated.Unsubscribe(Bind);
        _entityView = view;
        if (view.Entity.IsNone) view.Instantiated.Subscribe(this, Bind);
        else if (Q.IsRunning) Bind(Q.Game);
    }

    /// Shows the entity's present state: no event is raised again for what happened before.
    protected abstract void OnBound();

    protected override void OnCreated()
    {
        if (_isLocal) GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () => SetEntityView(GameManager.Instance!.LocalView!));
        var view = _isLocal ? GameManager.Instance?.LocalView.OrNone() : Node.InParents<EntityView>();
        if (_entityView == null && view != null) SetEntityView(view);
    }

    /// Subscribes only to events that are about the displayer's entity.
    protected void Subscribe<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        SimulationEvents.Subscribe<TEvent>(this, happened =>
        {
            if (!_entityRef.IsNone && about(happened) == _entityRef) handler(happened);
        });

    void Bind(Game game)
    {
        _entityRef = _entityView!.Entity;
        OnBound();
    }
}
