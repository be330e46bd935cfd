/**
 * The keys of the list, one after the other. After some commands only the server knows which slides there are, and which of
 * them shows: what starts from there waits for its answer, and so do the keys behind it.
 */

import { InputTicket } from '../../app/connection/InputSequence';
import { BEHIND_A_COMMAND, sendInput } from '../../app/connection/sendInput';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { PartsPreview } from './PartsPreview';

const leadingElsewhere = new Set(
	['Undo', 'Redo', 'InsertPage', 'DuplicatePage', 'DeletePage', 'Paste'].map((name) => `.vyx:${name}`),
);

/** Milliseconds. Not all servers say which input they have applied, and no key may wait for ever. */
const PATIENCE = 2000;

interface Step {
	run(): unknown;
	isFromShownSlide: boolean;
}

export class KeySteps {
	/** The last such command that isn't answered. */
	private command?: InputTicket;
	private waiting: Step[] = [];

	constructor(private readonly list: PartsPreview) {}

	follow(map: DocumentView, signal: AbortSignal): void {
		map.on('commandsent', ({ commandName }) => this.onCommand(commandName), signal);
		const onAnswer = ({ inputSequence }: { inputSequence: number }) => {
			if (this.command?.appliedBy(inputSequence)) this.onAnswer();
		};
		map.on('inputanswered', onAnswer, signal);
		// The server has a new view, which answers nothing of what was sent before.
		map.on('viewreplaced', () => this.onAnswer(), signal);
	}

	get areWaiting(): boolean {
		return this.waiting.length > 0;
	}

	fromShownSlide(run: Step['run']): void {
		this.take({ run, isFromShownSlide: true });
	}

	/** For commands: the server knows where it is. */
	next(run: Step['run']): void {
		this.take({ run, isFromShownSlide: false });
	}

	/** Nothing holds the next key back. */
	finish(): void {
		for (const { run } of this.waiting.splice(0)) run();
	}

	private take(step: Step): void {
		this.waiting.push(step);
		this.goOn();
	}

	private goOn(): void {
		while (this.waiting.length && !(this.command && this.waiting[0].isFromShownSlide)) {
			this.waiting.shift()!.run();
		}
	}

	private onCommand(name: string): void {
		if (!this.list.partsFocused || !leadingElsewhere.has(name)) return;
		const command = new InputTicket();
		this.command = command;
		sendInput(BEHIND_A_COMMAND, [command]);
		app.timerRegistry.setTimeout('slidekeys', () => command === this.command && this.onAnswer(), PATIENCE);
	}

	private onAnswer(): void {
		this.command = undefined;
		// People may have gone on elsewhere.
		if (!this.list.hasKeyboard()) this.waiting = [];
		this.goOn();
	}
}
