namespace Draskel.Lockstep;

/// <summary>A random generator (SplitMix64), which works with any seed. Every draw advances <c>State</c> by exactly one step, so all peers draw the same
/// numbers.</summary>
public struct RandomGenerator(ulong seed)
{
    public ulong State = seed;

    /// <summary>A random number from 0 to 1. It can be 0, but never 1.</summary>
    public Fixed Next() => Fixed.FromRaw((long)(Draw() >> (64 - Fixed.FractionBits)));

    /// <summary>From <c>min</c> to <c>max</c>, which is exclusive. Equal bounds give <c>min</c>, without a draw.</summary>
    public int Next(int min, int max) => min == max ? min : (int)Between(min, max);

    /// <summary>From <c>min</c> to <c>max</c>, which is exclusive. Equal bounds give <c>min</c>, but cost a draw.</summary>
    public Fixed Next(Fixed min, Fixed max) => Fixed.FromRaw(Between(min.Raw, max.Raw));

    /// <summary>Makes another generator with random numbers of its own. Its seed is drawn from this one.</summary>
    public RandomGenerator Split() => new(Draw());

    private long Between(long min, long max)
    {
        var draw = Draw();
        // If `max` is less than `min`, the result lies between `min` and `max` as well: it counts down from `min`.
        return max >= min
            ? min + (long)Math.BigMul(draw, (ulong)(max - min), out _)
            : min - (long)Math.BigMul(draw, (ulong)(min - max), out _);
    }

    private ulong Draw()
    {
        State += 0x9E3779B97F4A7C15;
        var mixed = State;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return mixed ^ (mixed >> 31);
    }
}
