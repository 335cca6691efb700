namespace Draskel.Simulation;

public class DogConfig : Asset;
