namespace Draskel.Engine;

/// The sun shines along its node's forward. Others are lamps and throw no shadows.
public class Light : Component
{
    public float Intensity { get; set; } = 1;
    public Color Color { get; set; } = Color.White;
    public int Mask { get; set; } = -1;
    public bool Shadows { get; set; }
}
