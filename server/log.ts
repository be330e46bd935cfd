/** The server's log: one line a finding, on the standard error output. */

export function log(text: string): void {
	// What clients send may end up here; it must not forge lines or colour the terminal.
	console.error(text.replace(/\p{Cc}+/gu, ' '));
}
