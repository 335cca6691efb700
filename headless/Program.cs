Console.WriteLine("No command yet.");
