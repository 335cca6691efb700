/*
 * Picks one material when it is created and gives that same one to all the renderers it handles.
 * MultipleRenderers decides whether those are the array or the single renderer, both when fetching
 * and when assigning.
 */
namespace Draskel.Client;

/// <summary>Gives its renderers one of several materials, chosen at random.</summary>
public sealed class RandomMaterialSwitch : Component
{
    public bool MultipleRenderers { get; init; }
    public bool FetchRenderersAtRuntime { get; init; } = true;
    public Renderer? Renderer { get; set; }
    public Renderer[] Renderers { get; set; } = [];
    public Material[] Materials { get; init; } = [];

    public void FetchRenderers()
    {
        if (MultipleRenderers) Renderers = Node.AllInChildren<Renderer>();
        else Renderer = Node.Get<Renderer>();
    }

    protected override void OnCreated()
    {
        // Fetching comes first and replaces renderers that were set by hand. To keep those, turn
        // FetchRenderersAtRuntime off.
        if (FetchRenderersAtRuntime) FetchRenderers();
        if (Materials.Random() is not { } material) return;
        // The whole list is replaced, so a renderer that had several materials is left with one.
        if (!MultipleRenderers) Renderer?.SharedMaterials = [material];
        else
            foreach (var renderer in Renderers) renderer.SharedMaterials = [material];
    }
}
