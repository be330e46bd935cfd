/** How the server bears what people do: measured in steady steps, from which graphs are drawn. */

import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import { type Statistic, statistics } from '../../src/protocol/console';

/** As the console changes them. */
export interface Pace {
	/** How many numbers are kept. */
	size: number;
	/** Milliseconds. */
	interval: number;
}

/** With fewer numbers there is no line. */
const least: Pace = { size: 2, interval: 200 };
/** Timers that are to wait longer don't wait at all. */
const MOST = 2 ** 31 - 1;

export class Statistics {
	readonly series = Object.fromEntries(statistics.map((name) => [name, []])) as unknown as Record<
		Statistic,
		number[]
	>;
	readonly pace: Record<'mem' | 'cpu', Pace> = {
		mem: { size: 100, interval: 5000 },
		cpu: { size: 100, interval: 5000 },
	};
	private readonly sockets = new Set<Socket>();
	/** Of connections that have ended. */
	private readonly past = { sent: 0, received: 0 };
	private latest = { time: performance.now(), cpu: process.cpuUsage(), sent: 0, received: 0 };
	private readonly timers: Partial<Record<'mem' | 'cpu', NodeJS.Timeout>> = {};

	constructor(
		http: Server,
		private readonly onMeasured: (name: Statistic, values: number[]) => void,
	) {
		http.on('connection', (socket) => {
			this.sockets.add(socket);
			socket.on('close', () => {
				this.sockets.delete(socket);
				this.past.sent += socket.bytesWritten;
				this.past.received += socket.bytesRead;
			});
		});
		this.measure('mem');
		this.measure('cpu');
	}

	get traffic(): { sent: number; received: number } {
		const { sent, received } = this.past;
		const open = [...this.sockets];
		return {
			sent: open.reduce((sum, { bytesWritten }) => sum + bytesWritten, sent),
			received: open.reduce((sum, { bytesRead }) => sum + bytesRead, received),
		};
	}

	stop(): void {
		for (const timer of Object.values(this.timers)) clearTimeout(timer);
	}

	/** It holds at once: what was waited for until now may have been far away. */
	setPace(kind: 'mem' | 'cpu', what: keyof Pace, value: number): void {
		this.pace[kind][what] = Math.max(least[what], Math.min(value, MOST));
		this.measureLater(kind);
	}

	private measureLater(kind: 'mem' | 'cpu'): void {
		clearTimeout(this.timers[kind]);
		this.timers[kind] = setTimeout(() => this.measure(kind), this.pace[kind].interval).unref();
	}

	/** Takes the figures of now, and the next ones in their time. */
	private measure(kind: 'mem' | 'cpu'): void {
		const measured: Partial<Record<Statistic, number>> =
			kind === 'mem' ? { mem_stats: Math.round(process.memoryUsage.rss() / 1024) } : this.measureActivity();
		const { size } = this.pace[kind];
		for (const [name, value] of Object.entries(measured)) {
			const series = this.series[name as Statistic];
			series.push(value);
			series.splice(0, series.length - size);
			this.onMeasured(name as Statistic, series);
		}
		this.measureLater(kind);
	}

	private measureActivity(): Partial<Record<Statistic, number>> {
		const { time, cpu, sent, received } = this.latest;
		const used = process.cpuUsage(cpu);
		const now = { time: performance.now(), cpu: process.cpuUsage(), ...this.traffic };
		this.latest = now;
		const seconds = Math.max(0.001, (now.time - time) / 1000);
		return {
			cpu_stats: Math.round((used.user + used.system) / 10_000 / seconds),
			sent_activity: Math.round((now.sent - sent) / seconds),
			recv_activity: Math.round((now.received - received) / seconds),
			connection_activity: this.sockets.size,
		};
	}
}
