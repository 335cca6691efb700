namespace Draskel.Accounts;

/// Numbers of items outside of raids. They count down, so that they never meet those from inside.
public static class ItemIds
{
    private static int _last = -1999;

    public static int Next() => Interlocked.Decrement(ref _last);
}
