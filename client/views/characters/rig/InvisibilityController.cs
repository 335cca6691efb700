namespace Draskel.Client;

/// Shows cloaks and smoke. A cloaked character is a shimmer for everybody; one in smoke is gone for all but its own team.
public sealed class InvisibilityController : Component
{
    static readonly Material[] _refractionMaterial = [new() { Blend = Blend.SeeThrough }];

    /// What the renderers wore before; empty while nothing shimmers.
    readonly Dictionary<Renderer, Material[]> initialMaterials = [];

    public required CharacterView Character { get; init; }
    public required Flickerer Flickerer { get; init; }

    /// What would give a cloaked opponent away.
    public required Node Signs { get; init; }

    EntityView View => Node.Get<EntityView>()!;

    protected override void OnStarted()
    {
        var own = new OwnEvents(this, View);
        own.Hear<EventEntityTurnedInvisible>(static e => e.Entity, e => Hide(e.InvisibilityType));
        own.Hear<EventEntityTurnedVisible>(static e => e.Entity, _ =>
        {
            EndShimmer();
            Node.Active = Signs.Active = true;
        });
    }

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);

    void Hide(InvisibilityType type)
    {
        var isOpponent = Q.FP.TryGet(View.Entity, out PlayerLink own) && Q.FP.TryGet(Q.Me, out PlayerLink local)
            && own.TeamID != local.TeamID;
        if (type == InvisibilityType.Partial) Shimmer();
        else EndShimmer();
        Signs.Active = !isOpponent;
        Node.Active = type == InvisibilityType.Partial || !isOpponent;
    }

    void Shimmer()
    {
        if (initialMaterials.Count > 0) return;
        Flickerer.HardReset();
        foreach (var renderer in Character.MaterialController.GetRenderers().Concat(Character.WeaponView?.MeshRenderers ?? []))
        {
            initialMaterials[renderer] = renderer.SharedMaterials;
            (renderer.SharedMaterials, renderer.CastShadows) = (_refractionMaterial, false);
        }
        Flickerer.SetNewMatFlicker();
        Character.HeadController.Enabled = false;
        Character.HeadController.OpenEyes();
    }

    void EndShimmer()
    {
        if (initialMaterials.Count == 0) return;
        Flickerer.HardReset();
        foreach (var (renderer, materials) in initialMaterials) (renderer.SharedMaterials, renderer.CastShadows) = (materials, true);
        initialMaterials.Clear();
        Flickerer.SetNewMatFlicker();
        Character.HeadController.Enabled = !Character.IsBusy(CharacterView.Busy.Dead);
    }
}
