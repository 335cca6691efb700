namespace Draskel.Simulation;

// The rows of a map's file. Each may be written as a list of its values.
public sealed partial class MapDefinition
{
    public struct Place
    {
        public string Name;
        public Fixed X, Z;
    }

    public struct Block
    {
        public Fixed X, Z, Width, Depth;
        public int? Yaw;
    }

    public struct Round
    {
        public Fixed X, Z, Radius;
    }

    public struct House
    {
        public Fixed X, Z, Width, Depth;

        /// <summary>The sides that have a door, each as one of the letters N, S, E and W.</summary>
        public string Doors;
    }

    public struct LootSpot
    {
        public Fixed X, Z;
        public LootPointType Type;
        public LootAmount Amount;
    }

    /// <summary>An entity that is there from the start.</summary>
    public struct Entity
    {
        public required string Prototype;
        public required FixedVector3 At;
        public Fixed Yaw;

        /// <summary>Components that differ from the prototype's.</summary>
        public ComponentPrototype[]? Set;
    }

    public struct Box
    {
        public required string Name;
        public required FixedVector3 At, Size;
    }

    /// <summary>A trigger: a box if it has a size, a sphere if it has a radius, an upright capsule if it has a height as well.</summary>
    public struct Volume
    {
        public required string Name;
        public required FixedVector3 At;
        public FixedVector3 Size;
        public Fixed Radius, Height;
    }

    public struct Point
    {
        public required string Name;
        public required FixedVector3 At;

        /// <summary>How far down a camera looks, in degrees.</summary>
        public Fixed Pitch;

        /// <summary>The direction in which a character or a camera looks there, in degrees.</summary>
        public Fixed Yaw;
    }

    /// <summary>An object that is only drawn, and stops nobody. <c>Size</c>: its width and depth. For props with a natural size, both numbers are its
    /// scale.</summary>
    public struct Prop
    {
        public string Name;
        public Fixed X, Z;
        public int Yaw;
        public FixedVector2 Size;
    }
}

/// <summary>How much loot a place has. The amount also decides how many guards it gets.</summary>
public enum LootAmount { Small, Medium, Big, VeryBig }
