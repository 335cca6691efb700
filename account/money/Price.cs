namespace Draskel.Accounts;

/// <summary>An amount of one currency. Without a currency, only an amount of 0 can be paid.</summary>
public readonly record struct Price(ResourceData? ResourceData, int Amount)
{
    public enum CurrentAmountFormat { None, Parenthesis, Slash }

    public override string ToString() => $"<sprite name=\"{ResourceData?.ResourceId}\"> {Amount}";

    /// <summary>The price together with how much the player has. <c>Parenthesis</c>: all his money, in brackets. <c>Slash</c>: his progress up to the price,
    /// such as 40/100.</summary>
    public string ToString(CurrentAmountFormat format, Wallet wallet)
    {
        var has = wallet.GetResource(ResourceData)?.Amount ?? 0;
        return format switch
        {
            CurrentAmountFormat.Parenthesis => $"{this}({has})",
            CurrentAmountFormat.Slash => $"<sprite name=\"{ResourceData?.ResourceId}\"> {Math.Min(has, Amount)}/{Amount}",
            _ => ToString(),
        };
    }
}
