namespace Draskel.Simulation;

[AssetFolder("quick-actions")]
public class QuickActionItemConfig : ItemConfig
{
    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref QuickActionItem quickActionItem) { }
}
