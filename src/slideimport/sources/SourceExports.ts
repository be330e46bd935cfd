/**
 * Has sources write slides to files, for inserts and for updates of linked slides. An answer doesn't say which request
 * it is for: so each source has one at a time.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { exportedSlides, exportSlides } from '../../protocol/slides/sources';
import { SlideImportSession } from './SlideImportSession';

interface Request {
	command: string;
	/** With what the source has said, or nothing when it can't be asked any more. */
	answer(json?: string): void;
}

export class SourceExports {
	/** The first of each source is under way. */
	private readonly requests = new Map<string, Request[]>();

	constructor(map: DocumentView) {
		const { signal } = map;
		map.on(
			'remotedoccommandresult',
			({ source, textMsg = '' }) => {
				const { prefix } = exportedSlides;
				if (textMsg.startsWith(prefix)) this.end(source, textMsg.slice(prefix.length).trim());
			},
			signal,
		);
		map.on('remotelinks', () => this.dropUnreachable(), signal);
		// After a cut the answer is lost, or the question.
		map.on('statusindicator', ({ statusType }) => statusType === 'reconnected' && this.askAgain(), signal);
	}

	/** All slides, or those with these ids. Gives the name of the file, or an empty text. */
	async write(source: string, parts?: string[]): Promise<string> {
		const json = await new Promise<string | undefined>((answer) => {
			const waiting = this.requests.get(source) ?? [];
			waiting.push({ command: exportSlides.write({ slides: parts }), answer });
			this.requests.set(source, waiting);
			if (waiting.length === 1) this.send(source);
		});
		return json === undefined ? '' : SlideImportSession.stagedExportName(json);
	}

	private send(source: string): void {
		const [request] = this.requests.get(source) ?? [];
		if (!request) return;
		if (isConnected(source)) SlideImportSession.sendRemoteCommand(source, request.command);
		else this.end(source);
	}

	private end(source: string, json?: string): void {
		this.requests.get(source)?.shift()?.answer(json);
		this.send(source);
	}

	private dropUnreachable(): void {
		for (const source of this.requests.keys()) if (!isConnected(source)) this.end(source);
	}

	private askAgain(): void {
		for (const source of this.requests.keys()) this.send(source);
	}
}

function isConnected(source: string): boolean {
	return app.remoteLinks?.find(({ persistentLink }) => persistentLink === source)?.state === 'connected';
}
