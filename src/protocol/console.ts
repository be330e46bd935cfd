/** What the console of who looks after a server asks of it, on a socket of its own. Questions are words; answers have JSON. */

import { jsonForm, textForm } from './forms';

/** Below the server's own address. */
export const CONSOLE_PATH = '/vexa/adminsocket';

/** What is measured, as a series of numbers with the latest one last: in KB, in percent, in bytes a second. */
export const statistics = [
	'mem_stats',
	'cpu_stats',
	'sent_activity',
	'recv_activity',
	'connection_activity',
] as const;
export type Statistic = (typeof statistics)[number];

/** → Has these come by themselves: "subscribe mem_stats documents". */
export const subscribe = textForm('subscribe');

/** ← */
export const series = Object.fromEntries(
	statistics.map((name) => [name, jsonForm<number[]>(`${name}:`)]),
) as Record<Statistic, ReturnType<typeof jsonForm<number[]>>>;

/** By the ids of their fields. */
export type ConsoleSettings = Record<string, string>;
/** → "settings" ← with what holds; → `set` changes some. */
export const consoleSettings = jsonForm<ConsoleSettings>('settings:');
export const setSettings = jsonForm<ConsoleSettings>('set');

export interface OpenDocumentRecord {
	id: string;
	pid: number;
	host: string;
	/** The names of those who have it open. */
	users: string[];
	name: string;
	/** KB. */
	memory: number;
	/** Seconds since it was opened, and since somebody did something in it. */
	elapsed: number;
	idle: number;
	modified: boolean;
	/** What was changed is in the storage. */
	uploaded: boolean;
}
/** → "documents" ← */
export const openDocuments = jsonForm<OpenDocumentRecord[]>('documents:');
/** → Stores it and closes it for everybody: "closedocument id=7". */
export const closeDocument = textForm('closedocument');

/** → "uptime" ← Seconds since the server began. */
export const uptime = jsonForm<number>('uptime:');

/** → "audit" ← */
export const consoleAudit = jsonForm<{ status: string; details: string }[]>('audit:');

/** → "history" ← Documents that are open, and those that no longer are. */
export const consoleHistory = jsonForm<{ documents: object[]; expired: object[] }>('history:');

export interface LogLine {
	time: string;
	channel: string;
	text: string;
}
/** → "log" ← */
export const consoleLog = jsonForm<LogLine[]>('log:');

/** Of each channel: "information", or "none". → "loglevels" ← with all; → `setLogLevels` changes some. */
export const logLevels = jsonForm<Record<string, string>>('loglevels:');
export const setLogLevels = jsonForm<Record<string, string>>('setloglevels');

/** → "version" ← */
export const consoleVersion = jsonForm<{ server: string; serverBuild: string; engineBuild: string }>(
	'version:',
);

export interface ClusterServer {
	serverId: string;
	podname?: string;
	/** Of its console. */
	ingressUrl: string;
	routeToken: string;
}
/** → "servers" ← */
export const clusterServers = jsonForm<ClusterServer[]>('servers:');

/** → Stores everything and ends the server. */
export const shutdown = 'shutdown';
