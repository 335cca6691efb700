using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Numbers, and things of the scene.
public static partial class Extender
{
    /// Not held between the ends.
    public static float Remap(float from, float fromMin, float fromMax, float toMin, float toMax) =>
        (from - fromMin) / (fromMax - fromMin) * (toMax - toMin) + toMin;

    /// Halves go to the even neighbour.
    public static Vector3 Round(Vector3 vector3, int decimalPlaces)
    {
        var factor = 1f;
        for (var i = 0; i < decimalPlaces; i++) factor *= 10;
        return new(MathF.Round(vector3.X * factor) / factor, MathF.Round(vector3.Y * factor) / factor, MathF.Round(vector3.Z * factor) / factor);
    }

    /// A part of the way, which counts as no longer than that.
    public static Vector3 MoveLerpClamp(Vector3 source, Vector3 target, float speed, float maxDirectionMagnitude)
    {
        var way = target - source;
        if (way.Length() > maxDirectionMagnitude) way = way.SetMagnitude(maxDirectionMagnitude);
        return source + way * speed;
    }

    public static float DistanceCompare(Node a, Node b) => Vector3.Distance(a.Position, b.Position);
    public static Vector3 AveragePositions(this IEnumerable<Vector3> list) => list.Average();

    /// The least by the comparer, of nothing none.
    public static T? GetObjectFromNearestValue<T>(T source, IEnumerable<T> concurrent, Func<T, T, float> comparer) => concurrent.MinBy(each => comparer(each, source));
    public static Node GetNearestFrom(Node source, IEnumerable<Node> targets) => targets.MinBy(target => DistanceCompare(source, target))!;
    public static bool IsGoodDistance(Vector3 initPos, IEnumerable<Vector3> posToCheck, float distance) => !posToCheck.Any(place => place.DistanceLesserThan(initPos, distance));

    /// The place of one weight, drawn by weight. An endless one always comes; -1 when there is none above zero.
    public static int GetRandomWeightedIndex(float[]? weights)
    {
        if (weights is not { Length: > 0 }) return -1;
        var endless = Array.FindIndex(weights, float.IsPositiveInfinity);
        if (endless >= 0) return endless;
        var (drawn, sum) = (Chance.Next(0f, 1f) * weights.Where(static weight => weight > 0).Sum(), 0f);
        for (var i = 0; i < weights.Length; i++)
        {
            if (!(weights[i] > 0)) continue;
            sum += weights[i];
            if (drawn <= sum) return i;
        }
        return Array.FindLastIndex(weights, static weight => weight > 0);
    }

    /// Spreads an amount over counters, most where the curve stays longest.
    public static int[] SpreadAlong(int amount, int size, Func<float, float> distribution)
    {
        var counters = new int[size];
        for (var i = 0; i < amount; i++) counters[Math.Clamp((int)(distribution(Chance.Next(0f, 1f)) * size), 0, size - 1)]++;
        return counters;
    }

    public static void DestroyChildren(this Node node)
    {
        for (var i = node.Children.Count - 1; i >= 0; i--) node.Children[i].Destroy();
    }

    /// All below it, not itself.
    public static void ChangeMaterialRecursively(this Node node, Material material)
    {
        foreach (var child in node.Children)
        {
            if (child.Get<Renderer>() is { } renderer) renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(_ => material)];
            child.ChangeMaterialRecursively(material);
        }
    }

    public static bool Includes(int mask, int layer) => (mask & 1 << layer) != 0;
    public static bool IsNotNullAndPlaying(this Tween? tween) => tween is { Playing: true };

    /// Once, a little later. It ends with its component.
    public static Routine DelayedCall(this Component behaviour, float delay, Action action)
    {
        return behaviour.Run(Wait());

        IEnumerator<Wait> Wait()
        {
            yield return Draskel.Engine.Wait.Seconds(delay);
            action();
        }
    }

    /// The effect stays where it is and ends by itself, whatever becomes of its owner.
    public static void PlayWorldAndClean(this ParticleEffect effect)
    {
        effect.Node.SetParent(null);
        (effect.Loop, effect.WhenFinished) = (false, WhenDone.Destroy);
        effect.Play();
    }

    public static void StopWorldAndClean(this ParticleEffect effect)
    {
        effect.Node.SetParent(null);
        (effect.Loop, effect.WhenFinished) = (false, WhenDone.Destroy);
        effect.Stop();
    }

    /// The same for a sound: a copy of its source plays it to the end.
    public static void PlayWorldAndClean(this AudioSource source)
    {
        if (source.Clip == null) return;
        var copy = new AudioSource
        {
            Clip = source.Clip, Volume = source.Volume, Pitch = source.Pitch, SpatialBlend = source.SpatialBlend, Group = source.Group,
            MinDistance = source.MinDistance, MaxDistance = source.MaxDistance, Room = source.Room, RollOff = source.RollOff,
        };
        var node = new Node("TempAudio") { copy };
        node.Position = source.Node.Position;
        Scenes.Add(node);
        copy.Play();
        copy.Invoke(node.Destroy, source.Clip.Length);
    }
}

public static class ExtenderUI
{
    /// "No": it shakes, and never drifts away from its place.
    public static void FailShake(UiRect rect)
    {
        Tweens.Kill(rect, complete: true);
        rect.ShakePosition(.5f, new(10), vibrato: 20);
    }

    /// Jumps there.
    public static Scroll ScrollTo(this Scroll instance, UiRect child)
    {
        Canvas.ForceUpdate();
        var way = instance.Viewport.ToLocal(child.Position) - instance.Viewport.ToLocal(instance.Viewport.Position);
        instance.Content.Anchored -= new Vector2(instance.Horizontal ? way.X : 0, instance.Vertical ? way.Y : 0);
        return instance;
    }

    public static bool IsTouchingUi(Vector2 position) => UiHits.At(position).Count > 0;
    public static bool IsTouchingUi(this Finger touch) => IsTouchingUi(touch.Position);

    public static UiRect SetLeft(this UiRect rt, float left)
    {
        rt.OffsetMin = rt.OffsetMin with { X = left };
        return rt;
    }

    public static UiRect SetRight(this UiRect rt, float right)
    {
        rt.OffsetMax = rt.OffsetMax with { X = -right };
        return rt;
    }
}
