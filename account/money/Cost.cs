namespace Draskel.Accounts;

/// <summary>A price as designers write it: <c>["Gold", 300]</c>.</summary>
public struct Cost
{
    public ResourceType Currency;
    [Allowed(0, 100000000)] public int Amount;
}
