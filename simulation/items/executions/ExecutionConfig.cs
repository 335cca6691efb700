namespace Draskel.Simulation;

[AssetFolder("executions")]
public class ExecutionConfig : Asset;
