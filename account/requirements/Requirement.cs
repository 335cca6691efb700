namespace Draskel.Accounts;

/// <summary>A condition that has to be met before a skill or a building opens, or a <c>TriggerAction</c> happens. Requirements of the designers' data know no
/// player: <c>For</c> makes a copy that does.</summary>
public abstract class Requirement
{
    private Progress? _player;

    /// <summary>What the requirement depends on has changed. Raised only between <c>Register</c> and <c>Unregister</c>.</summary>
    public event Action? OnRequirementUpdate;

    protected Progress Player => _player ?? throw new InvalidOperationException("Designers' own requirements know no player: ask a copy.");

    /// <summary>True: what the requirement depends on doesn't exist, such as an upgrade before the first one. The requirement is always met then.</summary>
    protected bool ForceMet { get; set; }

    public bool IsMet() => ForceMet || Test();
    public abstract string GetDescription();
    public string GetDescriptionWithStatus() => $"{GetDescription()} <sprite name=\"{(IsMet() ? "check" : "cross")}\">";

    public virtual void Register() { }
    public virtual void Unregister() { }

    public Requirement For(Progress player)
    {
        var copy = (Requirement)MemberwiseClone();
        copy._player = player;
        copy.OnRequirementUpdate = null;
        return copy;
    }

    /// <summary>Lets a requirement find the other upgrade that it depends on. <c>owner</c>: the upgrade that has this requirement. Called once all upgrades of
    /// the tree exist.</summary>
    internal virtual void Init(TimedUpgrade owner, UpgradeTree tree) { }

    protected abstract bool Test();
    protected void RequirementUpdate() => OnRequirementUpdate?.Invoke();
}

public static class RequirementExtension
{
    public static string GetDescription(this IEnumerable<Requirement> requirements) =>
        string.Concat(requirements.Select(requirement => requirement.GetDescriptionWithStatus() + "\n"));
}
