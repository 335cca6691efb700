namespace Draskel.Lockstep;

/// <summary>What stands at the sides of an upright body.</summary>
internal readonly ref struct CharacterContacts(Frame frame, CharacterControllerConfig config, FixedVector3 feet, Fixed height, Fixed skin)
{
    public const int Most = 16;

    private readonly FixedVector3 _middle = feet + new FixedVector3(0, height / 2, 0);
    private readonly Fixed _halfLine = Fixed.Max(0, (height / 2) - config.Radius);
    private readonly Fixed _reach = config.Radius + skin;

    public ReadOnlySpan<Contact> Find(EntityHandle body, Span<Contact> room)
    {
        // The map comes first, so that no crowd hides a wall.
        var count = 0;
        Find(body, new QueryFilter(config.LayerMask, QueryOptions.Statics), room, ref count);

        // A character on the ground has its collider switched off: others walk over it and don't push it along.
        var isStanding = frame.TryGet<PhysicsCollider3D>(body, out var collider) && collider.Enabled;
        var layers = isStanding ? config.LayerMask : config.LayerMask & ~Layers.Characters;
        Find(body, new QueryFilter(layers, QueryOptions.Entities), room, ref count);
        return WithoutSeams(room[..count]);
    }

    private void Find(EntityHandle body, in QueryFilter filter, Span<Contact> room, ref int count)
    {
        var course = new BroadPhaseCast(_middle, _reach);
        foreach (var number in frame.Colliders.Find(_middle, _middle, _reach, filter))
        {
            if (number == body.Index || !frame.Physics.TryPlace(number, filter, course, out var shape)) continue;
            Add(shape, number < Frame.MaxEntities ? frame.Physics.ColliderOf(number).Layer : Layers.Walls, room, ref count);
        }
    }

    private void Add(in PlacedShape shape, int layer, Span<Contact> room, ref int count)
    {
        if (count == room.Length) return;
        var surface = shape.SurfaceNear(shape.NearestOnUpright(_middle, _halfLine));
        if (surface.Distance >= _reach) return;

        // A surface that is only below or above neither stops nor pushes.
        var normal = surface.Normal.ToVector().XOZ;
        if (normal.SqrLength < Fixed.Ratio(1, 10)) return;
        var depth = config.Radius - surface.Distance;
        var givesWay = Layers.Characters.Contains(layer);
        room[count++] = new()
        {
            Shape = shape,
            Point = surface.Point,
            Normal = normal.Normalized,
            Depth = givesWay && depth > 0 ? depth / 2 : depth,
            GivesWay = givesWay,
            IsScenery = Layers.Scenery.Contains(layer),
        };
    }

    /// <summary>Drops contacts with edges that lie within a nearer thing: where two parts of a wall meet, the farther one only seems to stand in the way.</summary>
    private static ReadOnlySpan<Contact> WithoutSeams(Span<Contact> contacts)
    {
        var count = 0;
        for (var i = 0; i < contacts.Length; i++)
        {
            var isCovered = false;
            foreach (ref readonly var other in contacts)
            {
                // Characters cover nothing, and things of players don't cover the map.
                if (other.GivesWay || (contacts[i].IsScenery && !other.IsScenery)) continue;
                if (other.Depth <= contacts[i].Depth) continue;
                if (other.Shape.SurfaceNear(contacts[i].Point).Distance <= Fixed.Ratio(1, 100)) isCovered = true;
            }

            contacts[i].IsCovered = isCovered;
        }

        foreach (ref readonly var contact in contacts)
        {
            if (!contact.IsCovered) contacts[count++] = contact;
        }

        return contacts[..count];
    }

    internal struct Contact
    {
        public PlacedShape Shape;

        /// <summary>The point on the shape's surface that is nearest to the body.</summary>
        public FixedVector3 Point;

        /// <summary>Level, away from the thing.</summary>
        public FixedVector3 Normal;

        /// <summary>How deep the body is in the thing. Below zero while they only stand near each other.</summary>
        public Fixed Depth;

        /// <summary>A character: it doesn't stop the body, and takes half of the push.</summary>
        public bool GivesWay;

        /// <summary>Part of the map, and not put there by a player.</summary>
        public bool IsScenery;
        public bool IsCovered;
    }
}
