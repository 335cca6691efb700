namespace Draskel.Simulation;

/// <summary>What a character's free hand does.</summary>
public enum QuickActionItemAnimation { NONE, THROW, SLAM_DOWN, CASTING, CLICK, INGEST, SHOOT_UP, SELF_INJECTION, SLASH }
