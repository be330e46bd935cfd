/** What goes into engine commands, and what comes back beside that they have worked. */

/** Most arguments are records with a type and a value. */
export function argumentIn(args: unknown, name: string): unknown {
	return (args as Record<string, { value?: unknown } | undefined> | undefined)?.[name]?.value;
}

/** What a command gives whose result says more. */
export class Answer {
	constructor(readonly content: object) {}
}

/** For Paste, where the client could not know whether anything had been copied here: what its clipboard held. */
export function clipboardIn(args: unknown): { mimetype: string; content: string } | undefined {
	for (const mimetype of ['text/html', 'text/plain']) {
		const content = argumentIn(args, mimetype);
		if (typeof content === 'string') return { mimetype, content };
	}
	return undefined;
}
