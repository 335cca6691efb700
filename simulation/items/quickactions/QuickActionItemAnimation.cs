namespace Draskel.Simulation;

/// <summary>The gesture that a character makes when it uses a quick item or begins to reload.</summary>
public enum QuickActionItemAnimation { NONE, THROW, SLAM_DOWN, CASTING, CLICK, INGEST, SHOOT_UP, SELF_INJECTION, SLASH }
