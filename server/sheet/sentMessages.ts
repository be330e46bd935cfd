/** For tests: what a page sends, handled at once and without a connection. */

import { vyx } from '../../src/protocol/input';
import { sheetMessages } from './messages';
import type { SheetView } from './SheetView';

export function send(view: SheetView, line: string): void {
	const word = /^\S*/.exec(line)![0];
	sheetMessages.findLast((handler) => handler.word === word)!.handle(view, line, new Uint8Array());
}

export function run(view: SheetView, ...commands: string[]): void {
	for (const command of commands) send(view, vyx.write({ command: `.vyx:${command}` }));
}
