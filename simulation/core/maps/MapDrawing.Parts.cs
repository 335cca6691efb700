namespace Draskel.Simulation;

// The rows of a map's file. Each may be written as a list of its values.
public sealed partial class MapDrawing
{
    public struct Place
    {
        public string name;
        public Fixed x, z;
    }

    public struct Block
    {
        public Fixed x, z, width, depth;
        public int? yaw;
    }

    public struct Round
    {
        public Fixed x, z, radius;
    }

    public struct House
    {
        public Fixed x, z, width, depth;

        /// The sides with a door: N, S, E and W.
        public string doors;
    }

    public struct Loot
    {
        public Fixed x, z;
        public LootPointType type;
        public LootAmount amount;
    }

    /// An entity that is there from the start.
    public struct Entity
    {
        public required string prototype;
        public required FixedVector3 at;
        public Fixed yaw;

        /// Components that differ from the prototype's.
        public ComponentPrototype[]? set;
    }

    public struct Box
    {
        public required string name;
        public required FixedVector3 at, size;
    }

    /// A place that notices who is in it: a box by its size, a ball by its radius, an upright capsule by its height as well.
    public struct Volume
    {
        public required string name;
        public required FixedVector3 at;
        public FixedVector3 size;
        public Fixed radius, height;
    }

    public struct Point
    {
        public required string name;
        public required FixedVector3 at;

        /// Of cameras, downward.
        public Fixed pitch;

        /// Where somebody looks who stands there.
        public Fixed yaw;
    }

    /// A thing that is drawn: its footprint, or a factor on its own size twice.
    public struct Prop
    {
        public string name;
        public Fixed x, z;
        public int yaw;
        public FixedVector2 size;
    }
}

/// As a weight it decides on items and on guards.
public enum LootAmount { Small, Medium, Big, VeryBig }
