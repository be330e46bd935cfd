/** What the server tells who looks after it, and does for them. Whoever comes here has given the password. */

import type { Server } from 'node:http';
import { hostname } from 'node:os';
import type { WebSocket } from 'ws';
import {
	closeDocument,
	clusterServers,
	consoleAudit,
	consoleHistory,
	consoleLog,
	consoleSettings,
	consoleVersion,
	logLevels,
	type OpenDocumentRecord,
	openDocuments,
	type Statistic,
	series,
	setLogLevels,
	setSettings,
	shutdown,
	statistics,
	subscribe,
	uptime,
} from '../../src/protocol/console';
import { error } from '../../src/protocol/session';
import { findingsOfAudit } from '../audit';
import type { Library } from '../Library';
import { channelLevels, type LogChannel, latestLines, log } from '../log';
import { SERVER_VERSION } from '../page';
import { type Pace, Statistics } from './Statistics';

/** Milliseconds after which consoles see that a document is another one now. */
const TELLING_DELAY = 1000;
/** Milliseconds between two reports of a document in which somebody works. */
const USE_TOLD = 5000;
/** Milliseconds for which input is on its way to a document that is being closed. */
const UNDERWAY = 1000;

/**
 * Takes the whole line, first word included. Undefined means that nothing is sent back.
 */
type Answer = (line: string) => string | undefined;

/**
 * Messages from a console are looked up in `answers` by their first word, and the reply goes to
 * that socket alone. News goes the other way, through `tell`, to each socket that has subscribed
 * to the topic: statistics as they are reported, and documents when the timer finds a difference.
 */
export class Console {
	private readonly statistics: Statistics;
	/** What each has asked to hear of. */
	private readonly topics = new Map<WebSocket, ReadonlySet<string>>();
	/**
	 * Documents closed from a console, the latest first.
	 */
	private readonly expired: object[] = [];
	/**
	 * Names of documents within the `UNDERWAY` wait. `documents` leaves them out, so they vanish
	 * from lists at once and can't be closed twice.
	 */
	private readonly closing = new Set<string>();
	/** They hold for as long as the server runs. */
	private readonly limits = { limit_virt_mem_mb: '0', limit_stack_mem_kb: '8000', limit_file_size_mb: '0' };
	/**
	 * The last state told, as JSON, against which `tellOfDocuments` compares.
	 */
	private toldDocuments = '';
	private readonly timer: NodeJS.Timeout;

	constructor(
		http: Server,
		private readonly library: Library,
		private readonly shutDown: () => void,
	) {
		this.statistics = new Statistics(http, (name, values) => this.tell(name, series[name].write(values)));
		// Without `unref` this timer alone would keep the process running.
		this.timer = setInterval(() => this.tellOfDocuments(), TELLING_DELAY).unref();
	}

	stop(): void {
		clearInterval(this.timer);
		this.statistics.stop();
		for (const socket of this.topics.keys()) socket.terminate();
	}

	connect(socket: WebSocket): void {
		this.topics.set(socket, new Set());
		socket.on('close', () => this.topics.delete(socket));
		// An `error` event that nobody listens to is thrown, and could end the whole server.
		socket.on('error', () => {});
		socket.on('message', (data) => {
			const line = String(data);
			try {
				// For "set a=1" this is "set". A line that doesn't start with a word character
				// looks up the empty name.
				const answer = this.answers[/^\w+/.exec(line)?.[0] ?? ''];
				// Replaces the earlier topics of this socket; they don't add up.
				if (line.startsWith(subscribe.prefix))
					this.topics.set(socket, new Set(subscribe.read(line).split(' ')));
				else if (!answer) throw new Error(`Unknown message: ${line.slice(0, 100)}`);
				else {
					const reply = answer(line);
					if (reply) socket.send(reply);
				}
			} catch (failure) {
				// A message that can't be handled gets no reply, but the connection stays open for
				// the next.
				log(`Console: ${(failure as Error).message}`);
			}
		});
	}

	/**
	 * Built before the constructor sets `statistics`, so entries must read `this` only when they
	 * are called.
	 */
	private readonly answers: Record<string, Answer | undefined> = {
		...Object.fromEntries(
			statistics.map((name: Statistic) => [name, () => series[name].write(this.statistics.series[name])]),
		),
		settings: () => consoleSettings.write(this.settings),
		set: (line) => {
			this.change(setSettings.read(line));
			return consoleSettings.write(this.settings);
		},
		documents: () => openDocuments.write(this.documents),
		// The reply already lacks the document, although it is closed only after the wait. Without
		// an id in the line nothing matches in `close`, and the list comes back as it is.
		closedocument: (line) => {
			this.close(/id=(\S+)/.exec(closeDocument.read(line))?.[1] ?? '');
			return openDocuments.write(this.documents);
		},
		uptime: () => uptime.write(Math.round(process.uptime())),
		audit: () => consoleAudit.write(findingsOfAudit()),
		history: () =>
			consoleHistory.write({
				documents: this.documents.map(({ name, users, elapsed }) => ({ name, users, elapsed })),
				expired: this.expired,
			}),
		log: () => consoleLog.write(latestLines),
		loglevels: () => logLevels.write(channelLevels),
		setloglevels: (line) => {
			// Channels that the server doesn't have are skipped; the reply shows the levels that
			// now hold.
			for (const [channel, level] of Object.entries(setLogLevels.read(line))) {
				if (Object.hasOwn(channelLevels, channel)) channelLevels[channel as LogChannel] = level;
			}
			return logLevels.write(channelLevels);
		},
		version: () =>
			consoleVersion.write({
				server: SERVER_VERSION,
				serverBuild: `Node ${process.version}, ${process.platform}`,
				engineBuild: 'bundled with the server',
			}),
		servers: () =>
			clusterServers.write([{ serverId: '1', podname: hostname(), ingressUrl: '', routeToken: '' }]),
		[shutdown]: () => {
			log('The console ends the server');
			this.shutDown();
			return undefined;
		},
	};

	private tell(topic: string, line: string): void {
		for (const [socket, topics] of this.topics) if (topics.has(topic)) socket.send(line);
	}

	// --- Documents

	private get documents(): OpenDocumentRecord[] {
		const secondsSince = (time: number) => Math.round((Date.now() - time) / 1000);
		// Everything that lists documents for consoles comes through here, `close` included.
		const open = this.library.documents.filter(({ name }) => !this.closing.has(name));
		return open.map((document) => ({
			id: document.name,
			pid: process.pid,
			host: hostname(),
			users: [...document.views.values()].map(({ userName }) => userName),
			name: document.title,
			memory: Math.ceil(document.size / 1024),
			elapsed: secondsSince(document.openedAt),
			idle: secondsSince(document.usedAt),
			modified: document.isModified,
			uploaded: !this.library.isUnstored(document),
		}));
	}

	private tellOfDocuments(): void {
		// With no subscriber the list isn't even built, and `toldDocuments` stays as it was.
		if (![...this.topics.values()].some((topics) => topics.has('documents'))) return;
		const { documents } = this;
		// The console lets the times run by itself, until a document is used.
		const used = this.library.documents.map(({ usedAt }) => Math.floor(usedAt / USE_TOLD));
		// `elapsed` and `idle` grow by themselves and would make each round a difference, so they
		// are left out. Use counts in steps of `USE_TOLD`: times of 12000 and 14999 both give 2,
		// and 15000 gives 3, which tells the list anew.
		const known = JSON.stringify([used, documents.map(({ elapsed, idle, ...rest }) => rest)]);
		if (known === this.toldDocuments) return;
		this.toldDocuments = known;
		this.tell('documents', openDocuments.write(documents));
	}

	/** Its pages stay closed, and say why. What they have sent before is taken in first. */
	private close(id: string): void {
		// Looked for in the filtered list first, so that a second request during the wait ends
		// here.
		const document = this.documents.some((known) => known.id === id) && this.library.find(id);
		if (!document) return;
		const tell = () => {
			for (const { client } of document.views.values()) {
				client.send(error.write({ cmd: 'load', kind: 'closedbyadmin' }));
			}
		};
		this.closing.add(document.name);
		tell();
		// The pages were told at once, but their views stay for this second, so that input already
		// sent still reaches the document.
		setTimeout(() => {
			// Somebody may have come meanwhile.
			tell();
			this.library.close(document);
			// Parked views have a client without `close`, hence the optional call.
			for (const { client } of document.views.values()) client.close?.();
			this.closing.delete(document.name);
			this.expired.unshift({ name: document.title, closed: new Date().toISOString() });
		}, UNDERWAY);
	}

	// --- Settings

	private get settings(): Record<string, string> {
		// Read from the statistics each time, so the reply shows the pace that they really keep.
		// All values go out as strings.
		const { mem, cpu } = this.statistics.pace;
		return {
			mem_stats_size: String(mem.size),
			mem_stats_interval: String(mem.interval),
			cpu_stats_size: String(cpu.size),
			cpu_stats_interval: String(cpu.interval),
			...this.limits,
		};
	}

	private change(changes: Record<string, string>): void {
		for (const [name, text] of Object.entries(changes)) {
			// "2.6" becomes 3 and empty text 0. "abc" becomes NaN, for which every comparison is
			// false: that is why the test below is `!(value >= 0)`, since `value < 0` would let it
			// through.
			const value = Math.round(Number(text));
			if (!(value >= 0)) throw new Error(`Not a number for ${name}`);
			// "cpu_stats_interval" gives "cpu" and "interval". Other names give no `kind` and are
			// looked for among the limits; those unknown there too are passed over.
			const [, kind, what] = /^(mem|cpu)_stats_(size|interval)$/.exec(name) ?? [];
			if (kind) this.statistics.setPace(kind as 'mem' | 'cpu', what as keyof Pace, value);
			else if (Object.hasOwn(this.limits, name))
				this.limits[name as keyof typeof this.limits] = String(value);
		}
	}
}
