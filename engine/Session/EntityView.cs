using Draskel.Lockstep;

namespace Draskel.Engine;

/// Shows an entity of the raid. Stands on the root of the entity's template, which follows the entity.
public class EntityView : Component
{
    public EntityView() { }

    /// Bound without a session: for samples, which raise the entity's events themselves.
    public EntityView(EntityHandle entity) => Entity = entity;

    /// None until it is bound, and in previews.
    public EntityHandle Entity { get; internal set; }

    /// When its entity has gone it is put away, and switched on again for another one: for what comes by the hundred.
    public bool IsUsedAgain { get; set; }

    internal AssetGuid Template { get; set; }

    /// The entity is known from here on. Comes before OnStarted.
    public Notice<Game> Instantiated { get; } = new();

    /// The entity has gone, and its last events were told.
    public Notice Destroyed { get; } = new();
}
