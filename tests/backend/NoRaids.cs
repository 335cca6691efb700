using Draskel.Lockstep;

namespace Draskel.Backend.Tests;

/// For servers whose relays carry no raid here.
internal static class NoRaids
{
    public static SessionRules Rules { get; } = new(null!, new(), static (_, _) => null);
}
