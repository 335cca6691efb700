using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Numbers, positions and random choices.
public static partial class Extender
{
    /// <summary>Converts a value from one range to another. It isn't clamped: a value outside of the first range gives one outside of the second.</summary>
    public static float Remap(float from, float fromMin, float fromMax, float toMin, float toMax) =>
        (from - fromMin) / (fromMax - fromMin) * (toMax - toMin) + toMin;

    /// <summary>Halves are rounded to the even neighbour.</summary>
    public static Vector3 Round(Vector3 vector3, int decimalPlaces)
    {
        var factor = 1f;
        for (var i = 0; i < decimalPlaces; i++) factor *= 10;
        return Vector3.Round(vector3 * factor) / factor;
    }

    /// <summary>Goes a part of the way from <c>source</c> to <c>target</c>. <c>speed</c>: how large that part is, from 0 to 1. A way that is longer than
    /// <c>maxDirectionMagnitude</c> counts as that long.</summary>
    public static Vector3 MoveLerpClamp(Vector3 source, Vector3 target, float speed, float maxDirectionMagnitude)
    {
        var way = target - source;
        if (way.Length() > maxDirectionMagnitude) way = way.SetMagnitude(maxDirectionMagnitude);
        return source + way * speed;
    }

    public static float DistanceCompare(Node a, Node b) => Vector3.Distance(a.Position, b.Position);
    public static Vector3 AveragePositions(this IEnumerable<Vector3> list) => list.Average();

    /// <summary>The element for which the comparer gives the least value. Null: there are no elements.</summary>
    public static T? GetObjectFromNearestValue<T>(T source, IEnumerable<T> concurrent, Func<T, T, float> comparer) =>
        concurrent.MinBy(each => comparer(each, source));

    public static Node? GetNearestFrom(Node source, IEnumerable<Node> targets) => targets.MinBy(target => DistanceCompare(source, target));

    public static bool IsGoodDistance(Vector3 initPos, IEnumerable<Vector3> posToCheck, float distance) =>
        !posToCheck.Any(place => place.DistanceLesserThan(initPos, distance));

    /// <summary>A random number between x and y.</summary>
    public static float Random(this Vector2 v) => v.RandomRangeInclusive();

    public static Vector3 RandomInsideBounds(this Bounds bounds)
    {
        var (min, max) = (bounds.Min, bounds.Max);
        return new(Chance.Next(min.X, max.X), Chance.Next(min.Y, max.Y), Chance.Next(min.Z, max.Z));
    }

    /// <summary>A random index, drawn by the weights. An infinite weight always wins. -1: no weight is above zero.</summary>
    public static int GetRandomWeightedIndex(float[]? weights)
    {
        if (weights is not { Length: > 0 }) return -1;
        var endless = Array.FindIndex(weights, float.IsPositiveInfinity);
        if (endless >= 0) return endless;
        var drawn = Chance.Next(0f, 1f) * weights.Where(static weight => weight > 0).Sum();
        var sum = 0f;
        for (var i = 0; i < weights.Length; i++)
        {
            if (!(weights[i] > 0)) continue;
            sum += weights[i];
            if (drawn <= sum) return i;
        }
        return Array.FindLastIndex(weights, static weight => weight > 0);
    }

    /// <summary>Draws <c>amount</c> random numbers from 0 to 1, puts each through <c>distribution</c>, and counts how many results lie in each of <c>size</c>
    /// equal ranges. Ranges in which <c>distribution</c> is flat get the most.</summary>
    public static int[] SpreadAlong(int amount, int size, Func<float, float> distribution)
    {
        var counters = new int[size];
        for (var i = 0; i < amount; i++) counters[Math.Clamp((int)(distribution(Chance.Next(0f, 1f)) * size), 0, size - 1)]++;
        return counters;
    }
}
