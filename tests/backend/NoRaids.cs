using Draskel.Lockstep;

namespace Draskel.Backend.Tests;

/// For servers whose relays carry no raid here.
internal static class NoRaids
{
    public static Task<SessionRules> Rules { get; } = Task.FromResult(new SessionRules(null!, new(), static (_, _) => null));
}
