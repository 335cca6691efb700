namespace Draskel.Simulation;

[AssetFolder("armor")]
public class ArmorConfig : ItemConfig
{
    public int BonusHealthPoints { get; init; }
    public ushort ArmorBonusPercentPerLevel { get; init; }

    /// Of a hit's own damage, added to each hit that the wearer deals.
    public Fixed BonusWeaponDamagePercentage { get; init; }

    /// Percent.
    public Fixed BonusMoveSpeedPercentage { get; init; }
    public int BonusDashCharges { get; init; }

    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref Armor armor) { }

    /// Health points that it gives at its level.
    public int GetArmor(in Armor armor) => BonusHealthPoints + ((BonusHealthPoints * armor.Level * ArmorBonusPercentPerLevel) + 99) / 100;
}
