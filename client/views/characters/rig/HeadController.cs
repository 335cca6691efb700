/*
 * Shuts and opens a pair of eyelids by one timer. OnStarted draws a random delay; OnFrame counts
 * up to it, shows the lids for BlinkingDuration, then hides them, sets the timer to zero and draws
 * the next delay. On puts the controller and its lid renderer on the same head node, with a skin
 * material for this head alone.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Lets a character blink. Open eyes are part of its mesh; lids in the colour of its skin cover them.</summary>
public sealed class HeadController : Component
{
    private static readonly Mesh LidMesh = Mesh.Built(static shape =>
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            shape.Paint(0xFFFFFF).At(side * .058f, .149f, .134f).Box(.05f, .056f, .02f, .004f);
            shape.Paint(0x40282A).At(side * .058f, .124f, .135f).Box(.05f, .012f, .02f, .002f);
        }
    });

    private readonly Material _skin = new();
    private readonly Renderer _lids = new() { Mesh = LidMesh, CastShadows = false, Enabled = false };
    private float _blinkDelay, _timeSinceLastBlink;

    /// <summary>Seconds between two blinks: the shortest and the longest time.</summary>
    public Vector2 BlinkMinMaxDelay { get; init; } = new(2, 5);
    public float BlinkingDuration { get; init; } = .12f;

    public bool AreEyesClosed => _lids.Enabled;

    public static HeadController On(Node head)
    {
        var controller = new HeadController();
        controller._lids.SharedMaterials = [controller._skin];
        head.Add(controller);
        head.Add(controller._lids);
        return controller;
    }

    public void SetSkinTone(int rgb) => _skin["_BaseColor"] = Colors.Hex(rgb);
    public void CloseEyes() => _lids.Enabled = true;
    public void OpenEyes() => _lids.Enabled = false;
    public float GetRandomBlinkDelay() => Engine.ClientRandom.Next(BlinkMinMaxDelay.X, BlinkMinMaxDelay.Y);

    /// <summary>
    /// Moves the timer to the end of the wait, so OnFrame opens the lids again after
    /// BlinkingDuration. CloseEyes alone, during the wait, leaves them shut until the next timed
    /// blink ends.
    /// </summary>
    public void Blink()
    {
        _timeSinceLastBlink = _blinkDelay;
        CloseEyes();
    }

    protected override void OnStarted() => _blinkDelay = GetRandomBlinkDelay();

    protected override void OnFrame()
    {
        _timeSinceLastBlink += Clock.Delta;
        if (_timeSinceLastBlink < _blinkDelay) return;
        // With a delay of 3, the lids are shut from 3 to 3.12 seconds.
        if (_timeSinceLastBlink < _blinkDelay + BlinkingDuration)
        {
            CloseEyes();
            return;
        }
        OpenEyes();
        _timeSinceLastBlink = 0;
        _blinkDelay = GetRandomBlinkDelay();
    }
}
