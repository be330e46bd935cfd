/** The server's log: one line a finding, on the standard error output, and the last ones for its console. */

import type { LogLine } from '../src/protocol/console';

/** "page" is what browsers report. */
export type LogChannel = 'server' | 'page';

export const channelLevels: Record<LogChannel, string> = { server: 'information', page: 'information' };

const KEPT = 1000;
export const latestLines: LogLine[] = [];

export function log(text: string, channel: LogChannel = 'server'): void {
	if (channelLevels[channel] === 'none') return;
	// What clients send may end up here; it must not forge lines or colour the terminal.
	const line = text.replace(/\p{Cc}+/gu, ' ');
	console.error(line);
	latestLines.push({ time: new Date().toISOString(), channel, text: line });
	if (latestLines.length > KEPT) latestLines.shift();
}
