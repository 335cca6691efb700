namespace Draskel.Simulation;

/// The kinds of weapons that players know. Missions ask for them.
public enum WeaponType { Other, Pistol, Ballistic, Melee, Shotgun, Sniper, Explosif, Laser }
