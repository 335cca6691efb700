namespace Draskel.Simulation;

/// <summary>The player confirmed a new look.</summary>
[Command(13, Sender.Headquarters)]
public partial class UpdatePlayerCosmeticsCommand
{
    public bool Gender;
    public bool HideHelmet;
    public int SkinToneIndex;
    public int HairColorIndex;
    public int HairStyleIndex;
}

/// <summary>A character looks like this from now on.</summary>
[Event(24)]
public partial class EventCosmeticsChanged
{
    public EntityHandle Character;
    public Bool32 Gender;
    public int SkinToneIndex;
    public int HairColorIndex;
    public int HairStyleIndex;
    public Bool32 HideHelmet;
}
