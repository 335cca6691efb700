using System.Numerics;

namespace Draskel.Engine;

/// <summary>Turns what the system reports of fingers on a touch screen into the touches of each frame.</summary>
public sealed class FingerQueue
{
    private readonly Queue<(int Finger, bool? IsDown, Vector2 Place)> _heard = [];

    /// <summary>The fingers on the screen. <c>Finger</c> is the system's number, <c>Index</c> the game's: the lowest that was free.</summary>
    private readonly List<(int Finger, int Index, Vector2 Place)> _down = [];

    /// <summary><c>isDown</c>: null if the finger has only moved. <c>place</c>: from the window's top left.</summary>
    public void Hear(int finger, bool? isDown, Vector2 place) => _heard.Enqueue((finger, isDown, place));

    /// <summary>Lifts all fingers.</summary>
    public void Clear()
    {
        _heard.Clear();
        _down.Clear();
    }

    /// <summary>Writes the next frame's touches, with places from the window's top left. In a frame in which fingers land, nothing else happens, and none lands in
    /// one in which others are lifted. Otherwise, short taps would be lost, and a finger that moves quickly would press something else than what it has
    /// touched.</summary>
    public void Read(List<Touch> touches)
    {
        bool? last = null;
        while (_heard.TryPeek(out var next) && (last == null || (last == true) == (next.IsDown == true)))
        {
            var (finger, isDown, place) = _heard.Dequeue();
            last = isDown ?? last;
            var known = _down.FindIndex(other => other.Finger == finger);
            if (isDown == true && known < 0) Land(finger, place);
            else if (isDown == false && known >= 0) _down.RemoveAt(known);
            else if (isDown == null && known >= 0) _down[known] = _down[known] with { Place = place };
        }
        touches.Clear();
        foreach (var (_, index, place) in _down) touches.Add(new(index, place));
    }

    private void Land(int finger, Vector2 place)
    {
        var index = 0;
        while (index < _down.Count && _down[index].Index == index) index++;
        _down.Insert(index, (finger, index, place));
    }
}
