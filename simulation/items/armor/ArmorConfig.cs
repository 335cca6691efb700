namespace Draskel.Simulation;

[AssetFolder("armor")]
public class ArmorConfig : ItemConfig
{
    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref Armor armor) { }
}
