namespace Draskel.Simulation;

/// <summary>The state of a single weapon, wherever it is.</summary>
[Record]
public partial struct Weapon
{
    public ushort Level;
    private readonly short _gap;
    public int Charge;                // for a charged shot
    public int CurrentAmmo;
    public int DoneActions;           // shots of the present burst
    public Bool32 HasTriggeredDestroyOnReload;
    public Bool32 LeftRightToggle;    // which barrel is next
    public AssetRefWeaponConfig Config;
    public EntityHandle Owner;
    public Fixed ActionTimer;         // 0: no burst is running
    public Fixed AnticipationTimer;   // 0: not being wound up
    public Fixed FireRateFactor;      // 0 to 1, while a gun speeds up
    public Fixed FireTimer;           // seconds saved up; a shot costs one interval
    public Fixed OverHeatTimer;       // seconds left
    public Fixed ReloadTimer;         // seconds left
}

[AssetReference(typeof(WeaponConfig), Seed = 293)] public partial struct AssetRefWeaponConfig;

/// <summary>A weapon went into a character's hands.</summary>
[Signal] public interface ISignalOnWeaponEquipped { void OnWeaponEquipped(Frame frame, EntityHandle owner, Weapon weapon); }

/// <summary>A weapon begins to wind up. The shot follows.</summary>
[Signal] public interface ISignalOnWeaponAnticipation { void OnWeaponAnticipation(Frame frame, Weapon weapon, EntityHandle source); }

/// <summary>A weapon fired.</summary>
[Signal] public interface ISignalOnWeaponAction { void OnWeaponAction(Frame frame, Weapon weapon, EntityHandle source); }
