namespace Draskel.Accounts;

/// <summary>An amount of one currency. Without a currency, only an amount of 0 can be paid.</summary>
public readonly record struct Price(ResourceData? resourceData, int Amount)
{
    public enum CurrentAmountFormat { NONE, PARENTHESIS, SLASH }

    public override string ToString() => $"<sprite name=\"{resourceData?.id}\"> {Amount}";

    /// <summary>The price together with how much the player has. <c>PARENTHESIS</c>: all his money, in brackets. <c>SLASH</c>: his progress up to the price,
    /// such as 40/100.</summary>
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
