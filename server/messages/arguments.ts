/** The arguments of engine commands: each is a record with its type and its value. */

export function argumentIn(args: unknown, name: string): unknown {
	return (args as Record<string, { value?: unknown } | undefined> | undefined)?.[name]?.value;
}
