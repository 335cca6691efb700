namespace Draskel.Accounts;

/// <summary>Ids of items outside of raids. They count down from below zero, so that they never equal the ids that raids give to items.</summary>
public static class ItemIdGenerator
{
    private static int _last = -1999;

    public static int Next() => Interlocked.Decrement(ref _last);
}
