namespace Draskel.Accounts;

/// <summary>An amount of one currency. Without a currency, only an amount of 0 can be paid.</summary>
public readonly record struct Price(ResourceData? resourceData, int Amount)
{
    public enum CurrentAmountFormat { NONE, PARENTHESIS, SLASH }

    public override string ToString() => $"<sprite name=\"{resourceData?.id}\"> {Amount}";

    /// <summary>The price with what the player has: all of it in brackets, or as progress that stops at the price, such as 40/100.</summary>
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
