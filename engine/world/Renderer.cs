namespace Draskel.Engine;

/// <summary>Draws a model at its node, with the first of its materials. Without any material it isn't drawn.</summary>
public class Renderer : Component
{
    private static readonly Material[] Plain = [new()];

    private Material[] _materials = Plain;
    private bool _ownsMaterials;

    public Mesh? Mesh { get; set; }

    /// <summary>The nodes that carry the parts of a figure, in the order of <c>Part</c>. Empty: the figure stands at ease.</summary>
    public Node[] Bones { get; set; } = [];

    /// <summary>The renderer's own materials. If it shares its materials with others, they are copied when this is first read. The array is a copy, too: to use
    /// other materials, set the property.</summary>
    public Material[] Materials
    {
        get
        {
            if (!_ownsMaterials) _materials = [.. _materials.Select(material => material.Copy())];
            _ownsMaterials = true;
            return [.. _materials];
        }
        set
        {
            _materials = [.. value];
            _ownsMaterials = true;
        }
    }

    /// <summary>The materials themselves, which other renderers may use, too. <c>Materials</c> copies them first, so that a change shows only here.</summary>
    public Material[] SharedMaterials
    {
        get => [.. _materials];
        set
        {
            // Reuses the array, because each hit on a character sets its materials several times.
            if (_materials == Plain || _materials.Length != value.Length) _materials = new Material[value.Length];
            value.CopyTo(_materials, 0);
            _ownsMaterials = false;
        }
    }

    public bool CastShadows { get; set; } = true;

    /// <summary>Whether the figure's shape is seen through whatever hides it. Set it for the player's own team only.</summary>
    public bool ShinesThrough { get; set; }

    /// <summary>The box around the model, in the world.</summary>
    public Bounds Bounds => Mesh == null ? new(Node.Position, default) : Mesh.Bounds.Placed(Node.World);

    internal Material? Material => _materials.Length > 0 ? _materials[0] : null;

    internal override void SwitchedOn() => VisibleObjects.Renderers.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Renderers.Remove(this);

    protected internal override void CopyFrom(Component original)
    {
        var other = (Renderer)original;
        Mesh = other.Mesh;
        CastShadows = other.CastShadows;
        ShinesThrough = other.ShinesThrough;
        if (other._ownsMaterials) Materials = other._materials;
        else SharedMaterials = other._materials;
    }
}
