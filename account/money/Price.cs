namespace Draskel.Accounts;

/// So much of one currency; without a currency it is nothing.
public readonly record struct Price(ResourceData? resourceData, int Amount)
{
    public enum CurrentAmountFormat { NONE, PARENTHESIS, SLASH }

    public override string ToString() => $"<sprite name=\"{resourceData?.id}\"> {Amount}";

    /// Beside it what the player has: all of it in brackets, or as progress that stops at the price.
    public string ToString(CurrentAmountFormat format, Wallet wallet)
    {
        var has = wallet.GetResource(resourceData)?.amount ?? 0;
        return format switch
        {
            CurrentAmountFormat.PARENTHESIS => $"{this}({has})",
            CurrentAmountFormat.SLASH => $"<sprite name=\"{resourceData?.id}\"> {Math.Min(has, Amount)}/{Amount}",
            _ => ToString(),
        };
    }
}
