/*
 * When space goes down, asks DamageNumbersDisplayer for QuantityOfDamageNumbers numbers in the
 * same frame, all with the same value and at the same place, Offset from the node; without a
 * displayer nothing happens.
 */
namespace Draskel.Client;

/// <summary>Shows damage numbers when the space key is pressed.</summary>
public sealed class DamageNumberTester : Component
{
    public required FloatingText DamageNumberToTest { get; init; }
    public Vector3 Offset { get; init; } = new(0, 2, 0);
    public int Value { get; init; } = 10;
    public bool IsSecondary { get; init; }
    public int QuantityOfDamageNumbers { get; init; } = 1;

    protected override void OnFrame()
    {
        if (!Keys.Down(Key.Space)) return;
        for (var i = 0; i < QuantityOfDamageNumbers; i++)
            DamageNumbersDisplayer.Instance?.TestDamageNumber(DamageNumberToTest, Node.Position + Offset, Value, IsSecondary);
    }
}
