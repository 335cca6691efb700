namespace Draskel.Simulation;

public class ExecutionConfig : Asset;
