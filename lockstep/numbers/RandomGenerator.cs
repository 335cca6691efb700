namespace Draskel.Lockstep;

/// <summary>SplitMix64: any seed is good, and every draw costs exactly one step of the state, so peers can't drift apart.</summary>
public struct RandomGenerator(ulong seed)
{
    public ulong State = seed;

    /// <summary>From 0 to 1, which is exclusive.</summary>
    public Fixed Next() => Fixed.FromRaw((long)(Draw() >> (64 - Fixed.FractionBits)));

    /// <summary>From <c>min</c> to <c>max</c>, which is exclusive. Equal bounds give <c>min</c>, without a draw.</summary>
    public int Next(int min, int max) => min == max ? min : (int)Between(min, max);

    /// <summary>From <c>min</c> to <c>max</c>, which is exclusive. Equal bounds give <c>min</c>, but cost a draw.</summary>
    public Fixed Next(Fixed min, Fixed max) => Fixed.FromRaw(Between(min.Raw, max.Raw));

    /// <summary>Another generator, whose draws say nothing about those of this one.</summary>
    public RandomGenerator Split() => new(Draw());

    private long Between(long min, long max)
    {
        var draw = Draw();
        // Bounds in the wrong order count down from the first one.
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
