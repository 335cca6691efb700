namespace Draskel.Engine;

/// <summary>One drawn frame, from the window's events to the finished picture. Views and screens rely on the order of its steps; the comments below say
/// why.</summary>
public static class Engine
{
    /// <summary>Runs one frame on the thread that calls it. Tasks that start in a frame go on within frames, on the same thread. <c>hands</c>: plays instead of
    /// the player, by changing the input of this frame.</summary>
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

    private static void RunSteps(WindowInput input, float seconds)
    {
        // 1. The clock, the window and the player's keys.
        Clock.Advance(seconds);
        Device.Read(input);
        Canvas.FitWindow();
        Keys.Read(input);

        // 2. Fingers, before the pointer: when the player grabs a tile, a cover is laid over the screen, and the press must already hit that cover.
        Fingers.Step(input);

        // 3. Pointer events, and letters for the focused field. A swipe is raised in this step, polled in step 5 and cleared in step 16.
        PointerDispatcher.Step(input);

        // 4. What other threads and tasks posted: a match that was found can start its session in this very frame.
        MainThread.RunPosted();

        // 5. The raid moves on: everything below reads the newest frame.
        Sessions.Simulate();

        // 6. Scenes that have loaded are built now, so that the map's objects hear this frame's events.
        RaidMap.Follow();
        Scenes.Step();

        // 7. Views of new entities: all are bound, then started, then placed. Before 9: a projectile's view must hear that the projectile was fired.
        FrameWriteGuard.Begin();
        EntityViews.Show();

        // 8. Views read the raid. Before the animation: they set the goals of hands and heads.
        SessionCallbacks.UpdateViews();

        // 9. The raid's events. After 7: the new character must be the local one before views hear of the old one's death.
        Sessions.DeliverEvents();

        // 10. Views of entities that are gone are removed. After 9: such a view may still have to show its entity's end.
        EntityViews.RemoveVanished();

        // 11. Fixed steps, and contacts between colliders. After 7: pins and lasers use the places of this frame.
        Hooks.RunFixedSteps();
        Contacts.Step();

        // 12. The frames of all components. After 7: a component that copies a view's place needs the new place.
        Hooks.StartPending();
        Hooks.RunFrames();
        FrameWriteGuard.End();

        // 13. Routines and delayed calls.
        CoroutineRunner.Step();
        DelayedCalls.Step();

        // 14. Tweens. After 12: if a component and a tween write the same value, the tween's is seen.
        Tweens.Step();

        // 15. Animation. After 14: tweens move the goals of hands and feet.
        Animation.Step();

        // 16. The late frames of all components, which use and clear what was gathered during the frame.
        Hooks.StartPending();
        Hooks.RunLateFrames();

        // 17. Destroyed nodes are removed.
        DestroyQueue.Bury();

        // 18. The layout. After 17: destroyed cells must not take up room any more.
        Layout.Run();
        ScrollArea.ClampAll();
        Text.RaiseChanged();

        // 19. Routines that wait for the end of the frame. After 18: tiles read the final places of their cells. Before the picture: it must not show anything
        // that has yet to start.
        CoroutineRunner.EndFrame();

        // 20. The camera. After 15, which moves the nodes that it follows, and after 14, which changes how much each of them counts.
        CameraRig.Step();

        // The sounds. After 20: where a sound is heard depends on the camera.
        Sounds.Step();

        // 21. The picture is drawn.
        FrameOutput.Draw();
        Sessions.EndFrame();
    }

    /// <summary>Raised when the game ends, before its window closes.</summary>
    public static Notice Closing { get; } = new();

    /// <summary>Ends the game. Call it before the window closes: the game saves itself while all its parts still exist.</summary>
    public static void Close()
    {
        Closing.Raise();
        Device.Leave();

        // If the player had left the game before, `Leave` does nothing, and the preferences may have changed since.
        Prefs.Save();
    }

    /// <summary>Resets the whole engine, as if the program had just started.</summary>
    public static void Reset()
    {
        Sessions.Reset();
        Scenes.Reset();
        Hooks.Reset();
        CoroutineRunner.Reset();
        DelayedCalls.Reset();
        Tweens.KillAll();
        MainThread.Reset();
        SimulationEvents.Reset();
        CameraRig.Reset();
        Sounds.Reset();
        PointerDispatcher.Reset();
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
