namespace System.Runtime.CompilerServices;

// The compiler needs this class for records. The runtime that generators are written for lacks it.
internal static class IsExternalInit;
