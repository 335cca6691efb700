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

    /// When its entity has gone it is put away, and switched on again for another one: for what comes by the hundred.
    public bool IsUsedAgain { get; set; }

    internal AssetGuid Template { get; set; }

    /// Where it was seen in the frame before this one.
    internal Vector3 LastPlace { get; set; }

    /// The entity is known from here on. Comes before OnStarted.
    public Notice<Game> Instantiated { get; } = new();

    /// The entity has gone, and its last events were told.
    public Notice Destroyed { get; } = new();

    /// For an event that has just moved its entity elsewhere: it is still seen where it was, until something hides the jump.
    public void StayBehind(float seconds) => (Node.Position, staysUntil) = (LastPlace, Clock.Time + seconds);
    public bool IsBehind => Clock.Time < staysUntil;
}
