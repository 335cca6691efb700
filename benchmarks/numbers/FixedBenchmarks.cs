using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>The arithmetic that the raid's rules use. Each figure is for one operation.</summary>
public class FixedBenchmarks
{
    private const int Count = 1000;

    private readonly Fixed[] _numbers = new Fixed[Count];
    private readonly FixedVector3[] _vectors = new FixedVector3[Count];

    public FixedBenchmarks()
    {
        var random = new RandomGenerator(1);
        for (var i = 0; i < Count; i++)
        {
            _numbers[i] = random.Next(Fixed.Half, 100);
            _vectors[i] = new FixedVector3(random.Next((Fixed)(-50), 50), 1, random.Next((Fixed)(-50), 50));
        }
    }

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Multiply() => Sum(static (a, _) => a * a);

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Divide() => Sum(static (a, _) => Fixed.One / a);

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Sqrt() => Sum(static (a, _) => FixedMath.Sqrt(a));

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Sin() => Sum(static (a, _) => FixedMath.Sin(a));

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Atan2() => Sum(static (a, b) => FixedMath.Atan2(a, b.X));

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Length() => Sum(static (_, b) => b.Length);

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Normalise() => Sum(static (_, b) => b.Normalized.X);

    [Benchmark(OperationsPerInvoke = Count)]
    public Fixed Turn() => Sum(static (a, b) => (FixedQuaternion.Euler(0, a, 0) * b).X);

    private Fixed Sum(Func<Fixed, FixedVector3, Fixed> operation)
    {
        var sum = Fixed.Zero;
        for (var i = 0; i < Count; i++) sum += operation(_numbers[i], _vectors[i]);
        return sum;
    }
}
