namespace Draskel.Engine;

/// <summary>One drawn frame, from the window's events to the finished picture. Views and screens rely on this order; each line says what breaks when it moves.</summary>
public static class Engine
{
    /// <summary>Runs everything, on the thread that calls it. Tasks that start in a frame go on in frames.
    /// <c>hands</c> play in the player's place: they change his input for this frame.</summary>
    public static void Frame(WindowInput input, float seconds, Action<WindowInput>? hands = null)
    {
        var outside = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(MainThread.Context);
        MainThread.Enter();
        try
        {
            hands?.Invoke(input);
            RunSteps(input, seconds);
        }
        finally { SynchronizationContext.SetSynchronizationContext(outside); }
    }

    static void RunSteps(WindowInput input, float seconds)
    {
        // 1. The window, the clock and the player's hands.
        Clock.Advance(seconds);
        Device.Read(input);
        Canvas.FitWindow();
        Keys.Read(input);

        // 2. Fingers before the pointer: a tile that is grabbed puts a blocker over the list, and the press must already hit that.
        Fingers.Step(input);

        // 3. Pointer events, and letters for the focused field. A swipe is raised here, polled in 5 and cleared in 16.
        Pointer.Step(input);

        // 4. What other threads and tasks posted: a match that was found can start its session in this very frame.
        MainThread.RunPosted();

        // 5. The raid moves on: everything below reads the newest frame.
        Sessions.Simulate();

        // 6. Scenes that have loaded are built now, so that the map's objects hear this frame's events.
        RaidMap.Follow();
        Scenes.Step();

        // 7. Views: all are bound, then started, then placed. A projectile's view must hear that it was fired.
        FrameWriteGuard.Begin();
        EntityViews.Show();

        // 8. Views read the raid. Sets the goals of hands and heads, so before the animation.
        SessionCallbacks.UpdateViews();

        // 9. After 7: the new character must be the local one before views hear of the old one's death.
        Sessions.DeliverEvents();

        // 10. After 9: the end of a thing is shown by a view whose entity is already gone.
        EntityViews.RemoveVanished();

        // 11. After 7: pins and lasers use the places of this frame. Exits before enters.
        Hooks.RunFixedSteps();
        Contacts.Step();

        // 12. After 7: what copies a placed view must find it placed.
        Hooks.StartPending();
        Hooks.RunFrames();
        FrameWriteGuard.End();

        // 13.
        Routines.Step();
        Invocations.Step();

        // 14. After 12: where both write a value, the tween shows.
        Tweens.Step();

        // 15. After 14: tweens move the goals of hands and feet.
        Animation.Step();

        // 16. Late: what was gathered during the frame is used and cleared.
        Hooks.StartPending();
        Hooks.RunLateFrames();

        // 17. The dead leave.
        DestroyQueue.Bury();

        // 18. After 17: destroyed cells must not take up room any more.
        Layout.Run();
        Scroll.ClampAll();
        Text.RaiseChanged();

        // 19. After 18: tiles read the final places of their cells. Before drawing: nothing flashes unstarted.
        Routines.EndFrame();

        // 20. After the animation that moves its anchors and the tweens of its weights.
        CameraRig.Step();

        // After 20: where a sound is heard depends on the camera.
        Sounds.Step();

        // 21.
        Picture.Draw();
        Sessions.EndFrame();
    }

    /// <summary>The player closes the window.</summary>
    public static Notice Closing { get; } = new();

    /// <summary>Before the window is torn down: the game saves itself while everything still stands.</summary>
    public static void Close()
    {
        Closing.Raise();
        Device.Leave();
    }

    /// <summary>As if the program had just started.</summary>
    public static void Reset()
    {
        Sessions.Reset();
        Scenes.Reset();
        Hooks.Reset();
        Routines.Reset();
        Invocations.Reset();
        Tweens.KillAll();
        MainThread.Reset();
        SimulationEvents.Reset();
        CameraRig.Reset();
        Sounds.Reset();
        Pointer.Reset();
        Fingers.Reset();
        Keys.Reset();
        Layout.Reset();
        Text.Reset();
        Device.Reset();
        Canvas.FitWindow();
        Prefs.Reset();
        Clock.Reset();
    }
}
