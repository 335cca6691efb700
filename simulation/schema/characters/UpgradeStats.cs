/*
 * Holds the skill tree's bonuses as one plain value, which each `PlayerCharacter` embeds as
 * `UpgradeStatsData` and which `UpgradeStatsCommand` carries from the headquarters.
 */
namespace Draskel.Simulation;

/// <summary>What the skill tree gives a character.</summary>
[Record(Seed = 521)]
public partial struct UpgradeStats
{
    public ushort GearSlotUnlock;         // passive slots
    [WithoutRule] public ushort GoldPerEnemyModifier;
    public ushort BackpackSlotModifier;   // cells
    public ushort PocketSlotUnlock;       // cells of the pockets
    public ushort QuickItemSlotUnlock;    // quick-action slots
    /// <summary>
    /// Five ushorts take 10 bytes, so these 2 bring the first `Bool32` to offset 12, a multiple of
    /// 4.
    /// </summary>
    private readonly short _gap;
    public Bool32 ArmorSlotUnlock;
    public Bool32 DashAvailable;
    [WithoutRule] public Bool32 SecondWeaponSlotUnlock;
    [WithoutRule] public Bool32 SquadManInfoUnlock;
    /// <summary>
    /// Four flags of 4 bytes after offset 12 end at 28, and these 4 bytes start the `Fixed` values
    /// at 32, a multiple of 8.
    /// </summary>
    private readonly int _gap2;
    public Fixed BulletSpreadModifier;
    [WithoutRule] public Fixed CrawlSpeedModifier;
    public Fixed DashCooldownModifier;
    public Fixed DiscoverItemsModifier;
    public Fixed DodgeChanceModifier;     // percent
    [WithoutRule] public Fixed GoldStackModifier;
    public Fixed HealthModifier;          // points
    public Fixed HpGainWhenReviveModifier;
    public Fixed ReloadSpeedModifier;     // percent
    public Fixed ReviveCooldownModifier;
    [WithoutRule] public Fixed SpeedHealingModifier;
    public Fixed SpeedModifier;
    [WithoutRule] public Fixed TrinketConversionModifier;
    public Fixed WeaponDamageModifier;
    [WithoutRule] public Fixed WeaponMovementPenaltyModifier;
}

/// <summary>The skill tree changed while the headquarters are open.</summary>
[Command(12, Sender.Headquarters)]
public partial class UpgradeStatsCommand
{
    /// <summary>
    /// The whole set, not a difference: a field that the sender leaves unset is zero or false here.
    /// </summary>
    public UpgradeStats Upgrades;
}
