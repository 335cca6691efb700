namespace Draskel.Lockstep;

public enum CharacterMovementType { FreeFall, Horizontal }

/// <summary>How a body can really move, after walls and other bodies around it were taken into account.</summary>
public struct CharacterMovement
{
    /// <summary>How far above the ground the body begins, so that floors and low steps don't stop it.</summary>
    private static readonly Fixed FreeHeight = Fixed.Ratio(3, 10);
    private static readonly Fixed BodyHeight = Fixed.Ratio(15, 10);

    /// <summary>If a wall is nearer than this, the body moves along it instead of into it.</summary>
    private static readonly Fixed Skin = Fixed.Ratio(1, 10);

    /// <summary>If less than this is left of the wished direction, the body stands still. Otherwise, a body that runs head-on into a wall would slide along it
    /// at full speed.</summary>
    private static readonly Fixed ShortestTangent = Fixed.Ratio(25, 100);

    private const int Passes = 3;

    public CharacterMovementType Type;

    /// <summary>The wished direction without what leads into something solid. Zero when hardly anything is left.</summary>
    public FixedVector3 Tangent;

    /// <summary>The movement that pushes the body away from the obstacles that it overlaps.</summary>
    public FixedVector3 Correction;

    /// <summary>How deep the deepest overlap is. An overlap with another character counts half.</summary>
    public Fixed Penetration;
    public bool Grounded;

    internal static CharacterMovement Compute(Frame frame, EntityHandle entity, CharacterControllerConfig config, FixedVector3 direction)
    {
        var feet = frame.Ref<Transform3D>(entity).Position;
        var contacts = new CharacterContacts(frame, config, feet + new FixedVector3(0, FreeHeight, 0), BodyHeight, Skin)
            .Find(entity, stackalloc CharacterContacts.Contact[CharacterContacts.Most]);

        var movement = new CharacterMovement { Tangent = direction.Normalized };
        for (var pass = 0; pass < Passes; pass++)
        {
            foreach (ref readonly var contact in contacts)
            {
                // Characters don't stop the body, so that it can push its way out when they surround it.
                var into = contact.GivesWay ? 0 : FixedVector3.Dot(movement.Tangent, contact.Normal);
                if (into < 0) movement.Tangent -= contact.Normal * into;

                movement.GetOutOf(contact);
                movement.Penetration = Fixed.Max(movement.Penetration, contact.Depth);
            }
        }

        // The map's own walls are handled last, so that nothing can push the body through them: neither a crowd nor a wall that a player has thrown.
        foreach (ref readonly var contact in contacts)
        {
            if (!contact.GivesWay && !contact.IsScenery) movement.GetOutOf(contact);
        }

        for (var pass = 0; pass < Passes; pass++)
        {
            foreach (ref readonly var contact in contacts)
            {
                if (contact.IsScenery) movement.GetOutOf(contact);
            }
        }

        movement.StayOnThisSide(frame, config, feet + new FixedVector3(0, FreeHeight + Skin, 0));

        if (movement.Tangent.Length < ShortestTangent) movement.Tangent = default;
        movement.Grounded = frame.Physics.LineCast(
            feet + new FixedVector3(0, FreeHeight, 0), feet - new FixedVector3(0, Skin, 0), Layers.Ground, QueryOptions.Solid, out _);
        movement.Type = movement.Grounded ? CharacterMovementType.Horizontal : CharacterMovementType.FreeFall;
        return movement;
    }

    /// <summary>Shortens a correction that would push the body through a wall of the map. An object that was thrown onto the body can push it so far that it
    /// passes walls which it doesn't touch yet.</summary>
    private void StayOnThisSide(Frame frame, CharacterControllerConfig config, FixedVector3 body)
    {
        if (Correction.SqrLength <= config.Radius * config.Radius) return;
        if (frame.Physics.LineCast(body, body + Correction, config.LayerMask & Layers.Scenery, QueryOptions.Solid, out var wall))
            Correction *= wall.CastDistanceNormalized;
    }

    /// <summary>Adds the movement that takes the body out of one obstacle. What the correction so far already does for this is left out.</summary>
    private void GetOutOf(in CharacterContacts.Contact contact)
    {
        var depth = contact.Depth - FixedVector3.Dot(Correction, contact.Normal);
        if (depth > 0) Correction += contact.Normal * depth;
    }
}
