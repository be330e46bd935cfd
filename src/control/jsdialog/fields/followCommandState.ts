/** For fields that send their value as a command of the engine, and show its state. */

import type { CommandStatus } from '../../../map/handler/StateChanges';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';

/** Milliseconds for which the answer to a value may be on its way. */
const IN_FLIGHT_TIMEOUT_MS = 1500;

/**
 * The field shows the state of the command, but none that answers an older value than the last: after a few quick
 * steps it would jump back. Gives the function that takes each value that is sent.
 */
export function followCommandState(
	builder: JSDialogBuilder,
	container: HTMLElement,
	command: string,
	apply: (state: string) => void,
): (value: unknown) => void {
	let sent: string[] = [];
	let lastSent = 0;
	const onState = ({ value: state }: CommandStatus) => {
		if (state === undefined || !container.isConnected) return;
		if (Date.now() - lastSent > IN_FLIGHT_TIMEOUT_MS) sent = [];
		const at = sent.indexOf(String(state));
		const isOlder = at >= 0 && at < sent.length - 1;
		sent = isOlder ? sent.slice(at + 1) : [];
		if (!isOlder) apply(String(state));
	};
	builder.map.stateChangeHandler.follow(command, onState, builder.signal);
	return (value) => {
		sent.push(String(value));
		lastSent = Date.now();
	};
}
