namespace Draskel.Simulation;

/// What a character's free hand does.
public enum QuickActionItemAnimation { NONE, THROW, SLAM_DOWN, CASTING, CLICK, INGEST, SHOOT_UP, SELF_INJECTION, SLASH }
