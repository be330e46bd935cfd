/** Answers to engine commands: their results, their states and their values. */

import { excerpt, jsonForm, MessageError, type MessageForm, payloadOf, readJson } from './forms';

export interface CommandResult {
	commandName: string;
	success?: boolean | 'true' | 'false';
	result?: unknown;
	isAutosave?: boolean;
}

/** ← One for every command that ran; it ends the busy state. */
export const vyxCommandResult = jsonForm<CommandResult>('vyxcommandresult:');

export interface CommandState {
	commandName: string;
	state?: unknown;
	enabled?: boolean | string;
	[name: string]: unknown;
}

/** ← The state of a command: ".vyx:Bold=true", or a JSON record where a text doesn't do. */
export const stateChanged: MessageForm<CommandState> = {
	prefix: 'statechanged:',
	write({ commandName, ...rest }) {
		const plain = typeof rest.state === 'string' && Object.keys(rest).length === 1;
		return `statechanged: ${plain ? `${commandName}=${rest.state}` : JSON.stringify({ commandName, ...rest })}`;
	},
	read(line) {
		const payload = payloadOf(line, 'statechanged:');
		const trimmed = payload.trim();
		if (trimmed.startsWith('{') && trimmed.endsWith('}')) {
			try {
				return JSON.parse(trimmed) as CommandState;
			} catch {
				// Not JSON after all: a command name and a text like any other.
			}
		}
		const at = payload.indexOf('=');
		return at < 0
			? { commandName: '', state: '' }
			: { commandName: payload.slice(0, at), state: payload.slice(at + 1) };
	},
};

export interface CommandValues {
	/** Empty for lists of comments and pages of objects, which come as they are. */
	commandName: string;
	commandValues: unknown;
	/** The newest input that the values reflect, where the line names one; 0 before the first. */
	inputSequence?: number;
}

/** ← The values of a command, such as the fonts or the styles that there are. */
export const commandValues: MessageForm<CommandValues> = {
	prefix: 'commandvalues:',
	write({ inputSequence, ...values }) {
		const newest = inputSequence === undefined ? '' : `inputSequence=${inputSequence} `;
		const record = values.commandName ? values : values.commandValues;
		return `commandvalues: ${newest}${JSON.stringify(record)}`;
	},
	read(line) {
		const payload = payloadOf(line, 'commandvalues:');
		const start = payload.indexOf('{');
		if (start < 0) throw new MessageError(`No values in: ${excerpt(line)}`);
		const sequence = Number(/inputSequence=(\d+)/.exec(payload.slice(0, start))?.[1]);
		const record = readJson(payload.slice(start), 'commandvalues:') as CommandValues;
		const values = 'commandName' in record ? record : { commandName: '', commandValues: record };
		return sequence >= 0 ? { ...values, inputSequence: sequence } : values;
	},
};
