/**
 * Something that the settings page offers and only the engine knows, such as its spelling rules. The engine is
 * asked once, and one that doesn't answer holds nobody up for long.
 */

import { app } from '../../core/app';
import { commandValuesRequest } from '../../protocol/input';

/** Milliseconds. */
const LONGEST_WAIT = 2000;

/** Where `app` keeps the answer. */
type Field = 'sentenceCheckingPackages' | 'remoteGrammarCheckers' | 'translationProviders';

export class EngineList {
	/** Settles with the answer, or without one when the time is up. */
	private _question?: Promise<void>;
	/** While the question waits. */
	private _resolve?: () => void;

	constructor(
		readonly command: string,
		private readonly _field: Field,
		private readonly _read: (answer: unknown) => unknown,
	) {}

	isKnown(): boolean {
		return Boolean(app[this._field]);
	}

	ask(): Promise<void> {
		if (this._question) return this._question;
		const question = Promise.withResolvers<void>();
		this._question = question.promise;
		this._resolve = question.resolve;
		app.socket.sendMessage(commandValuesRequest.write({ command: this.command }));
		const giveUp = () => {
			if (this._resolve !== question.resolve) return;
			this._resolve = this._question = undefined;
			question.resolve();
		};
		app.timerRegistry.setTimeout('enginelist', giveUp, LONGEST_WAIT);
		return this._question;
	}

	take(answer: unknown): void {
		Object.assign(app, { [this._field]: this._read(answer) });
		this._resolve?.();
		this._resolve = undefined;
	}

	/** The next one who asks gets a new answer. */
	forget(): void {
		app[this._field] = undefined;
		if (!this._resolve) this._question = undefined;
	}
}
