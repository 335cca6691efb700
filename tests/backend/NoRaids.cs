using Draskel.Lockstep;

namespace Draskel.Backend.Tests;

/// <summary>Rules for servers whose relays carry no raid in these tests.</summary>
internal static class NoRaids
{
    public static Task<SessionRules> Rules { get; } = Task.FromResult(new SessionRules(null!, new(), static (_, _) => null));
}
