namespace Draskel.Client;

/// <summary>Lists the renderers of one model, for components that change how it looks when it is hit, dead or cloaked.</summary>
public sealed class MaterialController : Component
{
    public List<Renderer> Renderers { get; init; } = [];

    public List<Renderer> GetRenderers() => Renderers;

    /// <summary>Takes over all renderers that are active below this node.</summary>
    public void FetchRenderers()
    {
        Renderers.Clear();
        Renderers.AddRange(Node.AllInChildren<Renderer>());
    }

    public Material[] GetSharedMaterials(Renderer renderer) => renderer.SharedMaterials;
    public void SetSharedMaterials(Renderer renderer, Material[] materials) => renderer.SharedMaterials = materials;
}
