namespace Draskel.Simulation;

[AssetFolder("interactables")]
public class InteractableConfig : Asset;
