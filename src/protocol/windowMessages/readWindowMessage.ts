/** Messages between windows: the editor, the page that frames it, and the pages that it frames. All are JSON text. */

/** Nothing for what isn't such a message: browser extensions and other scripts post to the same windows. */
export function readWindowMessage<Message extends { MessageId: string }>(data: unknown): Message | undefined {
	if (typeof data !== 'string') return undefined;
	try {
		const message = JSON.parse(data);
		return typeof message?.MessageId === 'string' ? message : undefined;
	} catch {
		return undefined;
	}
}
