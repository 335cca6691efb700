using System.Collections.Concurrent;
using System.Numerics;
using Draskel.Engine.Figures;
using Draskel.Engine.Models;
using Draskel.Engine.Shapes;
using Raylib_cs;

namespace Draskel.Engine;

/// <summary>The shape of a model. It is built when its size is needed or when it is drawn. Each model of the catalogue has one mesh, which all its renderers
/// share.</summary>
public class Mesh
{
    private static readonly ConcurrentDictionary<string, Mesh> Models = [], Figures = [];
    private static readonly ConcurrentDictionary<CharacterAppearance, Mesh> Characters = [];

    // All characters whose meshes the graphics card holds, so that these can be freed. `Characters` may lack some of them: `DropUnseenCharacters` removes a
    // character there while its renderer is hidden. That renderer keeps the mesh, and may draw it again later.
    private static readonly List<Mesh> CharactersOnCard = [];

    private readonly Lock _building = new();

    /// <summary>Adds the model's parts to the builder, and returns the proportions of a figure. It returns null if the model is no figure.</summary>
    private Func<ShapeBuilder, Proportions?>? _build;
    private volatile bool _isBuilt;
    private bool _isEmpty;

    /// <summary>Whether screens show the model from nearby. It then keeps bevels that are too small to be seen in a raid.</summary>
    private bool _isPortrayed;
    private ShapeBuilder? _shape;
    private Proportions? _body;
    private Bounds _bounds;
    private Vector3 _meanCorner;
    private FigureModel? _onCard;

    /// <summary>How the weapon is held. Null: the model is no weapon, and comes with none.</summary>
    internal WeaponAttribute? Weapon { get; private init; }

    /// <summary>A thing of the catalogue: a weapon, an item, a device, a vehicle.</summary>
    public static Mesh Of(string model) => Models.GetOrAdd(model, static id =>
    {
        var entry = Catalogues.Models[id];
        return new()
        {
            Weapon = entry.Info as WeaponAttribute,
            _build = shape =>
            {
                entry.Build(shape);
                return null;
            },
        };
    });

    /// <summary>An enemy, an animal or one of the people of the headquarters, with its weapon.</summary>
    public static Mesh OfFigure(string kind) => Figures.GetOrAdd(kind, static id =>
    {
        var entry = Catalogues.Figures[id];
        var weapon = entry.Info.Weapon is { } held ? Catalogues.Models[held] : null;
        return new()
        {
            Weapon = weapon?.Info as WeaponAttribute,
            _build = shape =>
            {
                var body = entry.Build(shape);
                weapon?.Build(shape.On(Part.Weapon));
                return body;
            },
        };
    });

    /// <summary>A player's character with empty hands.</summary>
    public static Mesh OfCharacter(CharacterAppearance look) =>
        Characters.GetOrAdd(look, static look => new()
        {
            _isPortrayed = true,
            _build = shape => Catalogues.Outfits[look.Outfit].Build(shape, look),
        });

    /// <summary>Frees the meshes of all characters that aren't drawn now, because each raid brings others. If such a character is drawn again, its mesh is
    /// built again.</summary>
    internal static void DropUnseenCharacters()
    {
        var seen = VisibleObjects.Renderers.Select(static renderer => renderer.Mesh).ToHashSet();
        foreach (var (look, mesh) in Characters)
            if (!seen.Contains(mesh)) Characters.TryRemove(look, out _);
        foreach (var mesh in CharactersOnCard)
            if (!seen.Contains(mesh)) mesh.Drop();
        CharactersOnCard.RemoveAll(static mesh => mesh._onCard == null);
    }

    /// <summary>Makes a mesh of the shapes that <c>build</c> adds, instead of a model from the catalogue.</summary>
    public static Mesh Built(Action<ShapeBuilder> build) => new()
    {
        _build = shape =>
        {
            build(shape);
            return null;
        },
    };

    /// <summary>The box around the model, in the space of the node that shows it.</summary>
    public Bounds Bounds
    {
        get
        {
            Build();
            return _bounds;
        }
        init => _bounds = value;
    }

    /// <summary>The mean of all its corners.</summary>
    public Vector3 MeanCorner
    {
        get
        {
            Build();
            return _meanCorner;
        }
    }

    /// <summary>The proportions of a figure, whose parts move against each other, each on a bone of its own. Null: it is no figure.</summary>
    public Proportions? Body
    {
        get
        {
            Build();
            return _body;
        }
    }

    /// <summary>Returns the model as the graphics card holds it. The first call brings it there. Null: there is nothing to draw.</summary>
    internal FigureModel? OnCard()
    {
        if (_onCard != null) return _onCard;
        Build();
        if (_isEmpty || _build == null) return null;
        _onCard = new((_shape ?? NewShape()).Upload(), _body ?? new(), null);
        _shape = null;
        if (_isPortrayed) CharactersOnCard.Add(this);
        if (!FrameOutput.Quality.CoarseShadows) return _onCard;
        var shadow = new ShapeBuilder { ForShadow = true };
        _build!(shadow);
        return _onCard = _onCard with { Shadow = shadow.Upload() };
    }

    private void Drop()
    {
        lock (_building)
        {
            if (_onCard is { } figure)
            {
                Raylib.UnloadMesh(figure.Mesh);
                if (figure.Shadow is { } shadow) Raylib.UnloadMesh(shadow);
            }
            _onCard = null;
            _shape = null;
            _isBuilt = false;
        }
    }

    private void Build()
    {
        if (_isBuilt || _build == null) return;
        lock (_building)
        {
            if (_isBuilt) return;
            var built = NewShape();
            _isEmpty = built.TriangleCount == 0;
            if (!_isEmpty)
            {
                // The shape is kept only if there is a screen: without one, it would never be drawn.
                if (FrameOutput.Screen != null) _shape = built;
                _meanCorner = AxisConversion.WithinModel(built.MeanCorner());
                var (min, max) = built.Bounds();
                _bounds = _body is { } figure ? StandingFigure(figure) : new(AxisConversion.WithinModel((min + max) / 2), max - min);
            }
            _isBuilt = true;
        }
    }

    private ShapeBuilder NewShape()
    {
        var built = new ShapeBuilder { FinestBevel = FrameOutput.Quality.FinestBevel * (_isPortrayed ? .25f : 1) };
        _body = _build!(built);
        return built;
    }

    /// <summary>The size of a standing figure. It can't be measured: the mesh has each part of the figure around its own joint.</summary>
    private static Bounds StandingFigure(Proportions body) =>
        new(new Vector3(0, .9f, 0) * body.Size, new Vector3(1.3f, 1.9f, 1.3f) * body.Size);
}
