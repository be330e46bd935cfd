import { expect, test, vi } from 'vitest';
import { consoleSettings } from '../../protocol/console';
import { Settings } from './Settings';

test('settings are saved once the server says so', () => {
	/** The page has the only one. */
	let line!: Line;
	class Line {
		/**
		 * `send` compares with `WebSocket.OPEN`, which the stub replaces too.
		 */
		static readonly OPEN = 1;
		readyState = 0;
		onmessage?: (event: MessageEvent) => void;
		constructor() {
			line = this;
		}
		send() {}
	}
	vi.stubGlobal('WebSocket', Line);
	Settings('localhost');
	const form = document.querySelector('form')!;
	const save = () => form.dispatchEvent(new SubmitEvent('submit', { cancelable: true }));
	const answer = () => line.onmessage!(new MessageEvent('message', { data: consoleSettings.write({}) }));
	const told = () => form.querySelector('[role=status]')!.textContent;
	// The line isn't open yet, so the answer confirms nothing.
	save();
	answer();
	expect(told()).toBe('');
	line.readyState = Line.OPEN;
	save();
	expect(told()).toBe('');
	answer();
	expect(told()).toBe('Settings saved');
	vi.unstubAllGlobals();
});
