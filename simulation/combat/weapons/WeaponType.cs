namespace Draskel.Simulation;

/// <summary>The kinds of weapons that players know. Missions ask for them.</summary>
public enum WeaponType { Other, Pistol, Ballistic, Melee, Shotgun, Sniper, Explosive, Laser }
