using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The compass: it points from the local player to his team's way out.</summary>
public sealed class ExitCompass : Component
{
    private Coroutine? _startRoutine;
    private EntityHandle _exit;

    public Node? PosTarget { get; private set; }

    /// <summary>The visible part of the compass.</summary>
    public required Node Compass { get; init; }

    /// <summary>Degrees, clockwise. 0: the way out is in the direction of the picture's upper edge.</summary>
    public float Angle { get; private set; }
    public float Distance { get; private set; }

    /// <summary>Makes the compass at its place in the raid's HUD.</summary>
    public static UiRect Build()
    {
        var face = new UiRect("Face", At.Full()) { Active = false };
        var compass = new ExitCompass { Compass = face };
        face.Add(new CustomGraphic(compass.Paint) { HitTarget = false });
        return new("Compass", At.Top(370, -70, 96, 96)) { compass, face };
    }

    protected override void OnEnabled()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(this, OnGameStart);
        ExtractView.OnExtractViewSpawn.Subscribe(this, OnExtractSpawn);
        ExtractView.OnExtractActivated.Subscribe(this, OnExtractActivated);

        // Looks for the way out again: it may have opened while a lesson hid the compass.
        foreach (var view in Scenes.FindAll<ExtractView>())
        {
            OnExtractSpawn(view);
            if (IsOwn(view) && IsOpen(view.Entity)) OnExtractActivated(view);
        }
    }

    protected override void OnDisabled()
    {
        SimulationEvents.Unsubscribe<EventOnGameStart>(this);
        ExtractView.OnExtractViewSpawn.Unsubscribe(OnExtractSpawn);
        ExtractView.OnExtractActivated.Unsubscribe(OnExtractActivated);
        Stop(_startRoutine);
    }

    /// <summary>Points from the player's present view, which is a new one after a respawn.</summary>
    protected override void OnFrame()
    {
        if (!PosTarget.Alive() || GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        var way = PosTarget.Position - player.Node.Position;
        (Angle, Distance) = (ViewPieces.SignedAngle(Vector3.UnitZ, way), way.Length());

        // Hides the compass once the helicopter has left, since it doesn't come back.
        if (Q.IsRunning && Q.FV.TryGet(_exit, out Extraction zone) && zone.State == ExtractionState.Closed) Compass.Active = false;
    }

    private static bool IsOwn(ExtractView view) => Q.IsRunning
        && Q.FV.TryGet(view.Entity, out Extraction zone) && Q.FV.TryGet(Q.Me, out PlayerLink link) && link.TeamId == zone.TeamId;

    private void OnGameStart(EventOnGameStart _)
    {
        Stop(_startRoutine);
        _startRoutine = Run(DelayedStart());
    }

    private static bool IsOpen(EntityHandle exit) =>
        Q.IsRunning && Q.FV.TryGet(exit, out Extraction zone) && zone.State is not (ExtractionState.Hidden or ExtractionState.Closed);

    /// <summary>Shows the compass when a raid for loot starts. If the team has to reach a score first, the compass stays hidden until the way out opens. For a
    /// player who returns to the raid, the way out may be open already.</summary>
    private IEnumerator<Wait> DelayedStart()
    {
        while (Q.Me.IsNone) yield return Wait.Frame;
        Compass.Active = GameManager.Instance!.PlayData is { IsForLoot: true, ScoreMode: ScoreMode.None } || IsOpen(_exit);
    }

    private void OnExtractSpawn(ExtractView extractView)
    {
        if (!IsOwn(extractView)) return;
        PosTarget = extractView.Node;
        _exit = extractView.Entity;
    }

    private void OnExtractActivated(ExtractView extractView)
    {
        if (IsOwn(extractView)) Compass.Active = true;
    }

    private void Paint(Painter paint, Rect area)
    {
        if (PosTarget.Alive())
            ExitPointer.Draw(paint, area.Centre, float.DegreesToRadians(Angle), (int)MathF.Round(Distance));
    }
}
