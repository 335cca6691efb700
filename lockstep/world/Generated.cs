namespace Draskel.Lockstep;

// Until the generator writes these.
public partial struct Transform3D : IComponent<Transform3D>
{
    public static int TypeIndex => 0;
    public static void Serialize(ref Transform3D record, FrameSerializer serializer) { }
    public static void ClearPointers(ref Transform3D record) { }
}

public partial struct View : IComponent<View>
{
    public static int TypeIndex => 1;
    public static void Serialize(ref View record, FrameSerializer serializer) { }
    public static void ClearPointers(ref View record) { }
}

public partial struct MapEntityLink : IComponent<MapEntityLink>
{
    public static int TypeIndex => 2;
    public static void Serialize(ref MapEntityLink record, FrameSerializer serializer) { }
    public static void ClearPointers(ref MapEntityLink record) { }
}

public partial struct AgentState : IRecord<AgentState>
{
    public static void Serialize(ref AgentState record, FrameSerializer serializer) { }
    public static void ClearPointers(ref AgentState record) { }
}

internal static class LockstepSchema
{
    public static ComponentType[] FrameworkComponents => [new ComponentType<Transform3D>(), new ComponentType<View>(), new ComponentType<MapEntityLink>()];
}
