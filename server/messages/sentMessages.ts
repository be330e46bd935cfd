/** For tests: what a page sends, handled at once and without a connection. */

import { vyx } from '../../src/protocol/input';
import type { View } from '../View';
import type { MessageHandler } from './handler';

export function senders(handlers: readonly MessageHandler[]) {
	const send = (view: View, line: string, payload = '') => {
		const word = /^\S*/.exec(line)![0];
		handlers
			.findLast((handler) => handler.word === word)!
			.handle(view, line, new TextEncoder().encode(payload));
	};
	const run = (view: View, ...commands: string[]) => {
		for (const command of commands) send(view, vyx.write({ command: `.vyx:${command}` }));
	};
	return { send, run };
}
