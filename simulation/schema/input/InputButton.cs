namespace Draskel.Simulation;

/// <summary>A button as the raid remembers it: the ticks in which it last went up and down, so that a press counts in one tick only.</summary>
[Record, NotInPrototype]
public partial struct InputButton
{
    public int UpTick;
    public int DownTick;
    public int LastUpdate;

    /// <summary>Creates a button for an input on its way into the raid. It only says whether the button is held. The frame has a button of its own, which
    /// compares this with the tick before and stores when it changed.</summary>
    public InputButton(bool isDown)
    {
        UpTick = isDown ? 0 : 1;
        DownTick = isDown ? 1 : 0;
        LastUpdate = 1;
    }

    public readonly bool IsDown => DownTick > UpTick;
    public readonly bool WasPressed => DownTick == LastUpdate && DownTick > 0;
    public readonly bool WasReleased => UpTick == LastUpdate && UpTick > DownTick;

    public void Update(int tick, bool isDown)
    {
        LastUpdate = tick;
        if (isDown && (UpTick > DownTick || (UpTick | DownTick) == 0)) DownTick = tick;
        else if (!isDown && DownTick > UpTick) UpTick = tick;
    }
}
