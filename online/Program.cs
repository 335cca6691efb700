Console.WriteLine("No relay yet.");
