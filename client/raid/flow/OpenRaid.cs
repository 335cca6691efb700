namespace Draskel.Client;

/// A raid that isn't over for this player. `Name`: empty until it has begun for him. `HasCompany`: others could take what he leaves there.
public sealed record OpenRaid(string Mode, string Name = "", bool HasCompany = true)
{
    public bool HasBegun => Name != "";
}
