namespace Draskel.Simulation;

/// The player confirmed a new look.
[Command(13, Sender.Headquarters)]
public partial class UpdatePlayerCosmeticsCommand
{
    public bool gender;
    public bool hideHelmet;
    public int skinToneIndex;
    public int hairColorIndex;
    public int hairStyleIndex;
}

/// A character looks like this from now on.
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
