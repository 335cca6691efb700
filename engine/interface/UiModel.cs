using System.Numerics;
using System.Runtime.CompilerServices;
using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>Models that hang in the interface, below a node that isn't a rectangle. They are measured in canvas units. Their picture lies on the picture sheet,
/// and is drawn again only when they look different. So they are clipped, faded and ordered like all other pictures.</summary>
internal sealed class UiModel : Graphic
{
    /// <summary>Free pixels around the models in their picture, where an outline has room.</summary>
    private const float Margin = 4;

    private const int ManyNames = 256;

    private static readonly ConditionalWeakTable<Node, UiModel> Known = [];
    private static readonly Dictionary<string, WeakReference<UiModel>> ByName = [];
    private static int _made;

    private readonly Node _root;
    private readonly string _name = $"hung/{++_made}";
    private readonly List<(Renderer Model, Matrix4x4 Place)> _parts = [];
    private int _look;
    private Bounds _box;

    private UiModel(Node root)
    {
        _root = root;
        if (ByName.Count > ManyNames)
            foreach (var (old, model) in ByName) if (!model.TryGetTarget(out _)) ByName.Remove(old);
        ByName[_name] = new(this);
    }

    /// <summary>The models below a node. Null: there are no active ones.</summary>
    public static UiModel? Of(Node node)
    {
        using var found = PooledList<Renderer>.Take();
        node.Collect(found.Items, inactive: false);
        if (found.Items.Count == 0) return null;
        var hung = Known.GetValue(node, static root => new(root));
        hung.Read(found.Items);
        return hung;
    }

    public static UiModel? Find(string name) => ByName.TryGetValue(name, out var model) && model.TryGetTarget(out var hung) ? hung : null;

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (_parts.Count == 0 || _root.Parent is not UiRect rect) return;
        var pivot = new Vector2(area.X + rect.Pivot.X * area.Width, area.Y + (1 - rect.Pivot.Y) * area.Height);
        paint.Live(_name, _look, new(pivot.X + _box.Min.X, pivot.Y - _box.Max.Y, _box.Size.X, _box.Size.Y));
    }

    /// <summary>Puts the models on a stage, where they fill its camera's picture. <c>middle</c>: what the camera looks at. <c>height</c>: how many units it
    /// sees from top to bottom.</summary>
    public void Put(Stage stage, Vector3 middle, float height)
    {
        var scale = height / _box.Size.Y;
        var fit = Matrix4x4.CreateTranslation(-_box.Centre) * Matrix4x4.CreateScale(scale)
            * Matrix4x4.CreateTranslation(AxisConversion.Of(middle));
        foreach (var (model, place) in _parts)
        {
            if (model.Mesh?.OnCard() is not { } mesh || model.Material is not { } material) continue;
            Put(material.IsGhost ? stage.Ghosts : stage.Painted, model, mesh, place * fit, material.Paint());
            foreach (var outline in VisibleObjects.Outlines)
            {
                if (outline.Width <= 0 || !outline.Renderers.Contains(model)) continue;
                var color = new Vector3(outline.Color.R, outline.Color.G, outline.Color.B) / 255;
                Put(stage.Shells, model, mesh, place * fit, new(color, outline.Width * scale));
                Put(stage.Outlined, model, mesh, place * fit, material.Paint());
            }
        }
    }

    private static void Put(PaintedModels models, Renderer model, FigureModel mesh, in Matrix4x4 place, Vector4 paint)
    {
        if (model.Mesh!.Body == null) models.Add(mesh, AxisConversion.OfModel(place), paint);
        else models.Figures.Add(mesh, Poses.Idle, AxisConversion.OfModel(place), paint);
    }

    private void Read(List<Renderer> models)
    {
        _parts.Clear();
        var hash = new HashCode();
        Bounds? all = null;
        foreach (var model in models)
        {
            if (!model.IsOn || model.Mesh == null || model.Material is not { } material) continue;
            var place = Below(model.Node);
            _parts.Add((model, place));
            var bounds = model.Mesh.Bounds.Placed(place);
            all = all?.Around(bounds) ?? bounds;
            hash.Add(place);
            hash.Add(model.Mesh);
            hash.Add(material.Paint());
        }
        foreach (var outline in VisibleObjects.Outlines)
            foreach (var model in models)
                if (outline.Renderers.Contains(model)) hash.Add((outline.Width, outline.Color));

        _look = hash.ToHashCode();
        _box = all ?? default;
        _box = _box with { Size = _box.Size + new Vector3(2 * Margin) };
    }

    /// <summary>Converts places in a node to places in the rectangle on which the models hang. Where the rectangle itself stands makes no difference.</summary>
    private Matrix4x4 Below(Node node)
    {
        var place = Matrix4x4.Identity;
        for (Node? at = node; at != null && at != _root.Parent; at = at.Parent)
            place *= Matrix4x4.CreateScale(at.LocalScale) * Matrix4x4.CreateFromQuaternion(at.LocalRotation)
                * Matrix4x4.CreateTranslation(at.LocalPosition);
        return place;
    }
}
