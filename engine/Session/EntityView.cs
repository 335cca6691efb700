using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// Shows an entity of the raid. Stands on the root of the entity's template, which follows the entity.
public class EntityView : Component
{
    float staysUntil;

    public EntityView() { }

    /// Bound without a session: for samples, which raise the entity's events themselves.
    public EntityView(EntityHandle entity) => Entity = entity;

    /// None until it is bound, and in previews.
    public EntityHandle Entity { get; internal set; }

    /// Whether the view is kept when its entity has gone, and reused for another one: for things that come by the hundred.
    public bool IsReused { get; set; }

    internal AssetGuid Template { get; set; }

    /// Where it was seen in the frame before this one.
    internal Vector3 LastPlace { get; set; }

    /// Raised when the view has got its entity, before OnStarted.
    public Notice<Game> Instantiated { get; } = new();

    /// Raised when the entity has gone, after its last events.
    public Notice Destroyed { get; } = new();

    /// For an event that has just moved its entity elsewhere: the view stays where it was for some seconds, until something hides the jump.
    public void StayBehind(float seconds)
    {
        Node.Position = LastPlace;
        staysUntil = Clock.Time + seconds;
    }

    public bool IsBehind => Clock.Time < staysUntil;
}
