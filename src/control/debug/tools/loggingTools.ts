/*
 * Builds the logging entries of the debug panel. Some set flags on the debug manager or the
 * socket, which other code reads, and others hold an object or a callback on the manager for as
 * long as they are on. Switching off clears these again, after ending whatever still observes
 * something. Entries about tiles are left out when the document isn't drawn from them.
 */
import { app } from '../../../core/app';
import { toggleTileDumping } from '../../../protocol/tiles';
import type { DebugManager } from '../DebugManager';
import { EventDelayWatch } from '../measurements/EventDelayWatch';
import type { DebugTool } from '../panel/tool';
import { flag } from './flag';
import { watchKeysAtTheDocument } from './keyLog';
import { PageChangesWatch } from './PageChangesWatch';
import { type Situation, when } from './situation';

export function loggingTools(debug: DebugManager, { isFromTiles }: Situation): DebugTool[] {
	const { socket } = app;
	return [
		{
			name: 'Performance Tracing',
			startsOn: socket.traceEventRecordingToggle,
			onAdd: () => socket.setTraceEventLogging(true),
			onRemove: () => socket.setTraceEventLogging(false),
		},
		{
			name: 'Protocol Logging',
			startsOn: true,
			onAdd() {
				socket.protocolLogging = true;
			},
			onRemove() {
				socket.protocolLogging = false;
			},
		},
		{ name: 'Log incoming messages', startsOn: true, ...flag(debug, 'logIncomingMessages') },
		{ name: 'Log outgoing messages', startsOn: true, ...flag(debug, 'logOutgoingMessages') },
		{
			name: 'Log keyboard events',
			startsOn: true,
			...flag(debug, 'logKeyboardEvents', watchKeysAtTheDocument),
		},
		{ name: 'Log Trace', ...flag(debug, 'logTrace') },
		{ name: 'Verbose JSDialog log', ...flag(debug, 'logDialogs') },
		...when<DebugTool>(
			isFromTiles,
			{
				name: 'Tile Dumping',
				// Tile dumping is switched by a message over the socket, so nothing is kept here.
				onAdd: () => socket.sendMessage(toggleTileDumping.write('true')),
				onRemove: () => socket.sendMessage(toggleTileDumping.write('false')),
			},
			{
				name: 'Debug Deltas',
				onAdd() {
					// The presence of this callback is the switch itself. Bytes are padded to two
					// hex digits, so 10 and 255 read as '0a ff' and columns stay even.
					debug.logDelta = (coords, { rawData, isKeyframe }) => {
						const kind = isKeyframe ? 'keyframe' : 'delta';
						const bytes = Array.from(rawData, (byte) => byte.toString(16).padStart(2, '0'));
						app.console.log(`${kind} for ${coords}: ${rawData.length} bytes`, bytes.join(' '));
					};
				},
				onRemove() {
					debug.logDelta = undefined;
				},
			},
		),
		{
			name: 'Event delay watchdog',
			startsOn: true,
			onAdd() {
				debug.eventDelayWatch = new EventDelayWatch(debug);
			},
			onRemove() {
				// Optional, since switching off may find no watch, and ended before the last
				// reference to it goes.
				debug.eventDelayWatch?.end();
				debug.eventDelayWatch = undefined;
			},
		},
		{
			name: 'DOM touching outside task',
			startsOn: true,
			onAdd() {
				debug.pageChangesWatch = new PageChangesWatch();
			},
			onRemove() {
				// Dropping the reference alone wouldn't stop it, because the browser keeps an
				// observer alive while the nodes it observes exist.
				debug.pageChangesWatch?.pause();
				debug.pageChangesWatch = undefined;
			},
		},
		{
			name: 'DOM touching - breakpoint',
			onAdd() {
				// The flag belongs to the class, so it holds for the present watch and for later
				// ones, whichever tool is switched on first. Without a watch it has no effect.
				PageChangesWatch.stopsAtFindings = true;
			},
			onRemove() {
				PageChangesWatch.stopsAtFindings = false;
			},
		},
	];
}
