namespace Draskel.Accounts;

/// Something that has to be so before a skill or a building opens.
/// Designers' own stay as they are: each owner asks a copy `For` the player.
public abstract class Requirement
{
    private Progress? _player;

    /// What is looked at has changed. Only between `Register` and `Unregister`.
    public event Action? OnRequirementUpdate;

    protected Progress Player => _player ?? throw new InvalidOperationException("Designers' own requirements know no player: ask a copy.");

    /// There is nothing to look at, so it is always met.
    protected bool ForceMet { get; set; }

    public bool IsMet() => ForceMet || Test();
    public abstract string GetDescription();
    public string GetDescriptionWithStatus() => $"{GetDescription()} <sprite name=\"{(IsMet() ? "check" : "cross")}\">";

    public virtual void Register() { }
    public virtual void Unregister() { }

    public Requirement For(Progress player)
    {
        var copy = (Requirement)MemberwiseClone();
        (copy._player, copy.OnRequirementUpdate) = (player, null);
        return copy;
    }

    /// Once all upgrades of the tree are there.
    internal virtual void Init(TimedUpgrade owner, UpgradeTree tree) { }

    protected abstract bool Test();
    protected void RequirementUpdate() => OnRequirementUpdate?.Invoke();
}

public static class RequirementExtension
{
    public static string GetDescription(this IEnumerable<Requirement> requirements) =>
        string.Concat(requirements.Select(requirement => requirement.GetDescriptionWithStatus() + "\n"));
}
