namespace Draskel.Accounts;

/// <summary>Experience that a raid has brought and that is paid at its end.</summary>
public sealed record XpBonus(string IdBonus, string Description)
{
    public float Xp { get; set; }
    public int Times { get; set; } = 1;
}
