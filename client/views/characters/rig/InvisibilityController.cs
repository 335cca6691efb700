namespace Draskel.Client;

/// <summary>Shows cloaks and smoke. A cloaked character is a shimmer for everybody; one in smoke is gone for all but its own team.</summary>
public sealed class InvisibilityController : SessionCallbacks
{
    private static readonly Material[] RefractionMaterial = [new() { Blend = Blend.SeeThrough }];

    /// <summary>The renderers' own materials while the figure shimmers. Empty: it doesn't.</summary>
    private readonly Dictionary<Renderer, Material[]> _initialMaterials = [];

    public required CharacterView Character { get; init; }
    public required Flickerer Flickerer { get; init; }

    /// <summary>The node of the figure, which is switched off in smoke. This component is on another node, since it must notice when the smoke is
    /// gone.</summary>
    public required Node Stand { get; init; }

    /// <summary>The ring and other marks, which would give a cloaked opponent away.</summary>
    public required Node Signs { get; init; }

    /// <summary>The colliders that other characters touch. They are off while the figure is hidden.</summary>
    public required Collider[] Touch { get; init; }

    /// <summary>Reads the verified frame: an opponent that is hidden by a wrong prediction would shoot unseen.</summary>
    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Verified;
        var entity = Node.Get<EntityView>()!.Entity;
        if (!frame.TryGet(entity, out Target target)) return;
        var hidden = target.HiddenBy(frame);
        if (hidden == InvisibilityType.Partial) Shimmer();
        else EndShimmer();

        var isOpponent = hidden != null && GameManager.Instance?.IsInSameTeamAsLocal(entity) == false;
        var hasBoarded = frame.IsAboard(entity);
        Show(Signs, !isOpponent && !hasBoarded);
        Show(Stand, !isOpponent || hidden == InvisibilityType.Partial);
        foreach (var collider in Touch) collider.Enabled = Stand.Active;
    }

    private static void Show(Node part, bool shown)
    {
        if (part.Active != shown) part.Active = shown;
    }

    private void Shimmer()
    {
        if (_initialMaterials.Count > 0) return;
        Flickerer.HardReset();
        foreach (var renderer in Character.MaterialController.GetRenderers().Concat(Character.WeaponView?.MeshRenderers ?? []))
        {
            _initialMaterials[renderer] = renderer.SharedMaterials;
            renderer.SharedMaterials = RefractionMaterial;
            renderer.CastShadows = false;
        }
        Flickerer.SetNewMatFlicker();
        Character.HeadController.Enabled = false;
        Character.HeadController.OpenEyes();
    }

    private void EndShimmer()
    {
        if (_initialMaterials.Count == 0) return;
        Flickerer.HardReset();
        foreach (var (renderer, materials) in _initialMaterials)
        {
            renderer.SharedMaterials = materials;
            renderer.CastShadows = true;
        }
        _initialMaterials.Clear();
        Flickerer.SetNewMatFlicker();
        Character.HeadController.Enabled = !Character.IsBusy(CharacterView.Busy.Dead);
    }
}
