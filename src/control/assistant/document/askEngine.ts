/*
 * Turns a command sent over the socket into a promise, settled by the map event that carries the
 * same command name or by a timer after 5000 ms. Either way the listener goes.
 */
import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { MapEvents } from '../../../map/events';
import { commandValuesRequest } from '../../../protocol/input';

const LONGEST_WAIT = 5000;

/** What the engine has to say on a command. Rejects when it doesn't say it in time. */
export function askEngine<Values>(map: DocumentView, command: string): Promise<Values | undefined> {
	return new Promise((resolve, reject) => {
		const waiting = new AbortController();
		const fail = () => {
			waiting.abort();
			reject(new Error(`The engine has not answered ${command}`));
		};
		const timer = app.timerRegistry.setTimeout('assistantquestion', fail, LONGEST_WAIT);
		const take = ({ commandName, commandValues }: MapEvents['commandvalues']) => {
			// Answers to other commands arrive through the same event and leave this one waiting.
			if (commandName !== command) return;
			app.timerRegistry.clearTimeout(timer);
			waiting.abort();
			resolve(commandValues as Values | undefined);
		};
		map.on('commandvalues', take, waiting.signal);
		app.socket.sendMessage(commandValuesRequest.write({ command }));
	});
}
