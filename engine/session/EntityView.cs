using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Shows an entity of the raid. Stands on the root of the entity's template, which follows the entity.</summary>
public class EntityView : Component
{
    private float _staysUntil;

    public EntityView() { }

    /// <summary>Makes a view that is bound without a session. It is for samples, which raise the entity's events themselves.</summary>
    public EntityView(EntityHandle entity) => Entity = entity;

    /// <summary>The entity that this view shows. <c>None</c> until the view is bound, and in previews.</summary>
    public EntityHandle Entity { get; internal set; }

    /// <summary>Whether the view is kept when its entity has gone, and reused for another one: for things that come by the hundred.</summary>
    public bool IsReused { get; set; }

    internal AssetGuid Template { get; set; }

    /// <summary>Where it was seen in the frame before this one.</summary>
    internal Vector3 LastPlace { get; set; }

    /// <summary>Raised when the view has got an entity. For a new view, this is before OnStarted.</summary>
    public Notice<Game> Instantiated { get; } = new();

    /// <summary>Raised when the entity has gone, after its last events.</summary>
    public Notice Destroyed { get; } = new();

    /// <summary>Call it in an event that has just moved the entity elsewhere: the view stays where it was for some seconds, until something hides the
    /// jump.</summary>
    public void StayBehind(float seconds)
    {
        Node.Position = LastPlace;
        _staysUntil = Clock.Time + seconds;
    }

    public bool IsBehind => Clock.Time < _staysUntil;
}
