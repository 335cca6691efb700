namespace Draskel.Client;

/// A raid that isn't over for this player. `Name`: empty until it has begun for him. `HasCompany`: others were there when he
/// saw it last, and could take what he leaves behind.
/// `IsLocal`: it ends with the program, and that is no end of his.
public sealed record OpenRaid(string Mode, string Name = "", bool HasCompany = true, bool IsLocal = false)
{
    public bool HasBegun => Name != "";
}
