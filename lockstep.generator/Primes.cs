using System.Collections.Generic;
using System.Linq;

namespace Draskel.Lockstep.Generator;

/// <summary>Prime numbers, for the seeds of hashes.</summary>
internal static class Primes
{
    /// <summary>The primes from <c>first</c> on, in ascending order.</summary>
    public static IEnumerable<int> From(int first) => Enumerable.Range(first, 1 << 20).Where(IsPrime);

    private static bool IsPrime(int number)
    {
        for (var divisor = 2; divisor * divisor <= number; divisor++)
        {
            if (number % divisor == 0) return false;
        }

        return number > 1;
    }
}
