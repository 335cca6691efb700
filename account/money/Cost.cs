namespace Draskel.Accounts;

/// A price as designers write it: `["Gold", 300]`.
public struct Cost
{
    public ResourceType Currency;
    [Allowed(0, 100000000)] public int Amount;
}
