namespace Draskel.Client;

/// <summary>A model, and the pose in which it is shown somewhere. The rotation is in degrees.</summary>
public sealed record PreviewTransform(Node Preview, Vector3 Position = default, Vector3 Rotation = default, float Scale = 1)
{
    /// <summary>A pose in which the model is turned, its longest side is <c>size</c> long, and its middle lies at <c>middle</c>.</summary>
    public static PreviewTransform Fitted(Node preview, float size, Vector3 rotation, Vector3 middle = default)
    {
        var bounds = preview.Get<Renderer>()!.Mesh!.Bounds;
        var scale = size / MathF.Max(bounds.Size.X, MathF.Max(bounds.Size.Y, bounds.Size.Z));
        return new(preview, middle - Vector3.Transform(bounds.Centre * scale, Angles.Rotation(rotation)), rotation, scale);
    }

    /// <summary>A copy of the model in this pose.</summary>
    public Node ShowUnder(Node parent)
    {
        var copy = Preview.Copy(parent);
        copy.LocalPosition = Position;
        copy.LocalEuler = Rotation;
        copy.LocalScale = new(Scale);
        copy.Active = true;
        copy.SetLayer(parent.Layer, withChildren: true);
        return copy;
    }
}

/// <summary>How a stack of <c>Amount</c> items lies on the ground.</summary>
public sealed record PreviewTransformAmountPair(int Amount, PreviewTransform PreviewTransform);
