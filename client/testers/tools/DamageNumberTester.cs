namespace Draskel.Client;

/// <summary>Shows damage numbers when the space key is pressed.</summary>
public sealed class DamageNumberTester : Component
{
    public required FloatingText DamageNumberToTest { get; init; }
    public Vector3 offset { get; init; } = new(0, 2, 0);
    public int value { get; init; } = 10;
    public bool isSecondary { get; init; }
    public int quantityOfDamageNumbers { get; init; } = 1;

    protected override void OnFrame()
    {
        if (!Keys.Down(Key.Space)) return;
        for (var i = 0; i < quantityOfDamageNumbers; i++)
            DamageNumbersDisplayer.Instance?.TestDamageNumber(DamageNumberToTest, Node.Position + offset, value, isSecondary);
    }
}
