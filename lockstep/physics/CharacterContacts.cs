namespace Draskel.Lockstep;

/// <summary>Finds the colliders that stop or push an upright body from the side.</summary>
internal readonly ref struct CharacterContacts(Frame frame, CharacterControllerConfig config, FixedVector3 feet, Fixed height, Fixed skin)
{
    public const int Most = 16;

    private readonly FixedVector3 _middle = feet + new FixedVector3(0, height / 2, 0);
    private readonly Fixed _halfLine = Fixed.Max(0, (height / 2) - config.Radius);
    private readonly Fixed _reach = config.Radius + skin;

    public ReadOnlySpan<Contact> Find(EntityHandle body, Span<Contact> room)
    {
        // Looks for parts of the map first. There is room for only a few contacts, and a crowd mustn't take the room of a wall.
        var count = 0;
        Find(body, new QueryFilter(config.LayerMask, QueryOptions.Statics), room, ref count);

        // When a character has lost all its health, its collider is switched off. It then doesn't touch other characters, so that they can walk over it without
        // pushing it along.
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

        // Leaves out surfaces that are only above or below the body: they neither stop nor push it.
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

    /// <summary>Removes contacts whose point lies within a nearer obstacle. Where two parts of a wall meet, the body would otherwise get stuck at the hidden
    /// edge of the farther one.</summary>
    private static ReadOnlySpan<Contact> WithoutSeams(Span<Contact> contacts)
    {
        var count = 0;
        for (var i = 0; i < contacts.Length; i++)
        {
            var isCovered = false;
            foreach (ref readonly var other in contacts)
            {
                // A character never hides another obstacle, and a part of the scenery is only hidden by other scenery.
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

        /// <summary>The horizontal direction from the obstacle to the body.</summary>
        public FixedVector3 Normal;

        /// <summary>How far the obstacle pushes the body away: as far as the body is inside of it, or half as far if the obstacle is a character. Below zero:
        /// the body only stands near the obstacle.</summary>
        public Fixed Depth;

        /// <summary>True: the obstacle is a character. It doesn't stop the body, and takes half of the push.</summary>
        public bool GivesWay;

        /// <summary>True: the obstacle is on one of the layers <c>Layers.Scenery</c>. Barrels, and walls that players have set up, aren't.</summary>
        public bool IsScenery;
        public bool IsCovered;
    }
}
