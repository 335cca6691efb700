namespace Draskel.Simulation;

[AssetFolder("weapons")]
public class WeaponConfig : ItemConfig
{
    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref Weapon weapon) { }
}
