using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine.Rendering;

/// <summary>Models that each have a paint: a colour and a fourth number. In <c>Stage.Painted</c>, the model's own colours are multiplied with this colour. If
/// the number is above 0, it is added glow. Below 0, it says how much of a hit shows, and is lower by another 2 for characters on the player's team.
/// <c>Stage.Ghosts</c> and <c>Stage.Shells</c> use the number in other ways.</summary>
public sealed class PaintedModels : IDisposable
{
    private readonly Dictionary<uint, InstanceBatch> _batches = [];

    public FigureList Figures { get; } = new();

    internal void Add(FigureModel model, in Matrix4x4 place, Vector4 paint, ShadowMode showing = ShadowMode.InBoth)
    {
        if (!_batches.TryGetValue(model.Mesh.VaoId, out var batch))
            _batches[model.Mesh.VaoId] = batch = new(model.Mesh) { Shadow = model.Shadow };
        batch.Add(place.Painted(paint), showing);
    }

    public void Clear()
    {
        foreach (var batch in _batches.Values) batch.Clear();
        Figures.Clear();
    }

    public void Dispose()
    {
        foreach (var batch in _batches.Values) batch.Dispose();
        Figures.Dispose();
    }

    internal void Draw(WorldProgram forModels, WorldProgram forFigures, ref DrawCount count, bool forShadows = false, bool? giants = null)
    {
        Figures.Draw(forFigures, ref count, forShadows ? FigureKind.Shadow : FigureKind.Seen, giants);
        foreach (var batch in _batches.Values) batch.Draw(forModels, ref count, forShadows);
    }
}

internal static class PaintEncoding
{
    /// <summary>Nothing but the model's own colours.</summary>
    public static readonly Vector4 None = new(1, 1, 1, 0);

    /// <summary>How far below 0 the fourth number of a paint is for a full hit on a character of the player's team.</summary>
    public const float OursStruck = 3;

    /// <summary>Stores the paint in the last column of a place, which is always 0 0 0 1 and so needn't be kept.</summary>
    public static Matrix4x4 Painted(this Matrix4x4 place, Vector4 paint)
    {
        (place.M14, place.M24, place.M34, place.M44) = (paint.X, paint.Y, paint.Z, paint.W);
        return place;
    }
}
