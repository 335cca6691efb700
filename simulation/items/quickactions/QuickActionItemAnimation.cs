namespace Draskel.Simulation;

/// <summary>The gesture that a character makes when it uses a quick item or begins to reload.</summary>
public enum QuickActionItemAnimation { None, Throw, SlamDown, Casting, Click, Ingest, ShootUp, SelfInjection, Slash }
