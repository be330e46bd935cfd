/**
 * The keys of the list, one after the other. After some commands only the server knows which slides there are, and which of
 * them shows: what starts from there waits for its answer, and so does all that the user does behind it, also elsewhere.
 */

import { InputSequence, InputTicket } from '../../app/connection/InputSequence';
import { BEHIND_A_COMMAND, sendInput, sendWaitingInput } from '../../app/connection/sendInput';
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

/** What the user has done elsewhere since the step before it. */
interface Elsewhere extends Step {
	messages: (string | Blob)[];
	hasCommand: boolean;
}

export class KeySteps {
	/** The last such command that isn't answered. */
	private command?: InputTicket;
	/** There was one while the keyboard was elsewhere. Nobody asks for its answer until the list needs it. */
	private hadCommandElsewhere = false;
	private waiting: (Step | Elsewhere)[] = [];

	constructor(private readonly list: PartsPreview) {}

	follow(map: DocumentView, signal: AbortSignal): void {
		map.on('commandsent', ({ commandName }) => this.onCommand(commandName), signal);
		const onAnswer = ({ inputSequence }: { inputSequence: number }) => {
			if (this.command?.appliedBy(inputSequence)) this.onAnswer();
		};
		map.on('inputanswered', onAnswer, signal);
		// The server has a new view, which answers nothing of what was sent before.
		map.on('viewreplaced', () => this.onAnswer(), signal);
		signal.addEventListener('abort', () => {
			this.command = undefined;
			app.socket.outbox.detour = undefined;
		});
	}

	fromShownSlide(run: Step['run']): void {
		this.take({ run, isFromShownSlide: true });
	}

	/** For commands: the server knows where it is. */
	next(run: Step['run']): void {
		this.take({ run, isFromShownSlide: false });
	}

	/** A click on a slide, from which the next key goes on: the answer to the command would lead back from there. */
	toSlide(run: Step['run']): void {
		this.next(() => {
			run();
			if (this.isCommandDueElsewhere() || this.command) this.awaitAnswer();
		});
	}

	private take(step: Step): void {
		// A click before it may still wait for its second half.
		sendWaitingInput();
		if (step.isFromShownSlide && this.isCommandDueElsewhere() && !this.command) this.awaitAnswer();
		this.waiting.push(step);
		this.goOn();
	}

	/** Only once for each. */
	private isCommandDueElsewhere(): boolean {
		const { hadCommandElsewhere } = this;
		this.hadCommandElsewhere = false;
		return hadCommandElsewhere && app.socket.outbox.isInputDue;
	}

	private goOn(): void {
		const { outbox } = app.socket;
		outbox.detour = undefined;
		while (this.waiting.length && !(this.command && this.waiting[0].isFromShownSlide)) {
			this.waiting.shift()!.run();
		}
		if (this.waiting.length) outbox.detour = (message) => this.elsewhere().messages.push(message);
	}

	private elsewhere(): Elsewhere {
		const last = this.waiting.at(-1);
		if (last && 'messages' in last) return last;
		const step: Elsewhere = {
			messages: [],
			hasCommand: false,
			isFromShownSlide: false,
			run: () => {
				for (const message of step.messages) app.socket.outbox.send(InputSequence.renew(message));
				if (step.hasCommand) this.awaitAnswer();
			},
		};
		this.waiting.push(step);
		return step;
	}

	private onCommand(name: string): void {
		if (!leadingElsewhere.has(name)) return;
		if (app.socket.outbox.detour) this.elsewhere().hasCommand = true;
		else if (this.list.partsFocused) this.awaitAnswer();
		else this.hadCommandElsewhere = true;
	}

	private awaitAnswer(): void {
		const command = new InputTicket();
		this.command = command;
		sendInput(BEHIND_A_COMMAND, [command]);
		this.hurry(command);
	}

	private hurry(command: InputTicket): void {
		const onSilence = () => {
			if (command !== this.command) return;
			const { socket } = app;
			// It can't say anything yet.
			const isOnItsWay = !socket.connected() || socket.outbox.isHeld || socket.outbox.isReceiptDue;
			if (isOnItsWay) this.hurry(command);
			else this.onAnswer();
		};
		app.timerRegistry.setTimeout('slidekeys', onSilence, PATIENCE);
	}

	private onAnswer(): void {
		this.command = undefined;
		// So it stays behind the keys that go now.
		if (app.socket.outbox.detour) sendWaitingInput();
		this.goOn();
	}
}
