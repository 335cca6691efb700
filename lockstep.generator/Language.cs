namespace System.Runtime.CompilerServices;

// Records need it, and the runtime that generators are written for lacks it.
internal static class IsExternalInit;
