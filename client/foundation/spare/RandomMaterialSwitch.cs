namespace Draskel.Client;

/// <summary>Gives its renderers one of several materials, chosen at random.</summary>
public sealed class RandomMaterialSwitch : Component
{
    public bool _multipleRenderers { get; init; }
    public bool _fetchRenderersAtRuntime { get; init; } = true;
    public Renderer? _renderer { get; set; }
    public Renderer[] _renderers { get; set; } = [];
    public Material[] _materials { get; init; } = [];

    public void FetchRenderers()
    {
        if (_multipleRenderers) _renderers = Node.AllInChildren<Renderer>();
        else _renderer = Node.Get<Renderer>();
    }

    protected override void OnCreated()
    {
        if (_fetchRenderersAtRuntime) FetchRenderers();
        if (_materials.Random() is not { } material) return;
        if (!_multipleRenderers) _renderer?.SharedMaterials = [material];
        else
            foreach (var renderer in _renderers) renderer.SharedMaterials = [material];
    }
}
