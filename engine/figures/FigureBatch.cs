using Draskel.Engine.Rendering;

namespace Draskel.Engine.Figures;

internal enum FigureKind
{
    /// <summary>Shows its shape through whatever hides it.</summary>
    ShiningThrough,
    Seen,

    /// <summary>Outside the picture, but its shadow may fall into it.</summary>
    Shadow,
}

/// <summary>All figures with one mesh, drawn at once.</summary>
internal sealed class FigureBatch(FigureModel model)
{
    // The figures of each `FigureKind`, in the order of the kinds' numbers. One draw call draws all figures from the first kind up to the wanted one: for
    // shadows, these are all three kinds.
    private readonly List<PosedFigure>[] _figures = [[], [], []];
    private int _first;

    public FigureModel Model => model;

    public void Clear()
    {
        foreach (var kind in _figures) kind.Clear();
    }

    public void Add(PosedFigure figure, bool isSeen)
    {
        var kind = !isSeen ? FigureKind.Shadow : figure.ShinesThrough ? FigureKind.ShiningThrough : FigureKind.Seen;
        _figures[(int)kind].Add(figure);
    }

    public void Write(BoneTexture bones)
    {
        _first = bones.Count;
        foreach (var kind in _figures)
            foreach (var figure in kind) figure.Write(bones.Next());
    }

    public void Draw(WorldProgram program, ref DrawCount draws, FigureKind last)
    {
        var instances = 0;
        for (var kind = 0; kind <= (int)last; kind++) instances += _figures[kind].Count;
        if (instances == 0) return;

        var mesh = last == FigureKind.Shadow ? model.Shadow ?? model.Mesh : model.Mesh;
        program.Set(Uniform.FirstFigure, _first);
        program.Draw(mesh, instances);
        draws.Add(mesh.TriangleCount * instances);
    }
}
