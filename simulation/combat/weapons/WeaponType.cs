namespace Draskel.Simulation;

/// How players call a kind of weapon. Missions ask for it.
public enum WeaponType { Other, Pistol, Ballistic, Melee, Shotgun, Sniper, Explosif, Laser }
