namespace Draskel.Simulation;

// The rows of a map's file. Each may be written as a list of its values.
public sealed partial class MapDefinition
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

        /// <summary>The sides that have a door, each as one of the letters N, S, E and W.</summary>
        public string doors;
    }

    public struct Loot
    {
        public Fixed x, z;
        public LootPointType type;
        public LootAmount amount;
    }

    /// <summary>An entity that is there from the start.</summary>
    public struct Entity
    {
        public required string prototype;
        public required FixedVector3 at;
        public Fixed yaw;

        /// <summary>Components that differ from the prototype's.</summary>
        public ComponentPrototype[]? set;
    }

    public struct Box
    {
        public required string name;
        public required FixedVector3 at, size;
    }

    /// <summary>A trigger: a box if it has a size, a sphere if it has a radius, an upright capsule if it has a height as well.</summary>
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

        /// <summary>How far down a camera looks, in degrees.</summary>
        public Fixed pitch;

        /// <summary>The direction in which a character or a camera looks there, in degrees.</summary>
        public Fixed yaw;
    }

    /// <summary>An object that is only drawn, and stops nobody. <c>size</c>: its width and depth. For props with a natural size, both numbers are its
    /// scale.</summary>
    public struct Prop
    {
        public string name;
        public Fixed x, z;
        public int yaw;
        public FixedVector2 size;
    }
}

/// <summary>How much loot a place has. The amount also decides how many guards it gets.</summary>
public enum LootAmount { Small, Medium, Big, VeryBig }
