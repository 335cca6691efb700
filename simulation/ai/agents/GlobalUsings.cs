global using Behaviour = Draskel.Lockstep.Behaviour<Draskel.Simulation.HFSMAgent>;
