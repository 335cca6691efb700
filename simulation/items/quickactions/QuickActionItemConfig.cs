namespace Draskel.Simulation;

[AssetFolder("quick-actions")]
public class QuickActionItemConfig : ItemConfig
{
    public QuickActionItemType Type { get; init; }

    /// The user stands still for the moment in which it begins to work.
    public bool StopOnUse { get; init; }

    /// The user can't turn while it is in use.
    public bool LockRotationOnUse { get; init; }

    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref QuickActionItem quickActionItem) { }

    /// Charges come back while the item rests, wherever it lies.
    public virtual void Reload(Frame frame, ref QuickActionItem quickActionItem, Fixed time) { }
}

/// What an item is good for.
public enum QuickActionItemType { HEAL, GRENADE, OTHER }
