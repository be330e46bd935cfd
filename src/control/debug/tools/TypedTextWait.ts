/** Holds typed letters back for a while, so that those which follow leave with them. */

import { addWaitingInput } from '../../../app/connection/sendInput';
import { app } from '../../../core/app';

type Send = (text: string) => void;

let text = '';
let sendText: Send | undefined;
let timer: number | undefined;
/** The numbers of what has left and isn't answered yet. */
let inFlight: number[] = [];

function sendWhatWaits(): void {
	if (!sendText) return;
	const [waiting, send] = [text, sendText];
	app.timerRegistry.clearTimeout(timer);
	text = '';
	sendText = undefined;
	send(waiting);
	inFlight.push(app.file.inputSequence);
}

// Commands go behind it.
addWaitingInput(sendWhatWaits);

export interface TypedTextLimits {
	/** Milliseconds. */
	wait?: number;
	/** How much of it may be sent and not yet answered. */
	mostInFlight?: number;
}

export class TypedTextWait {
	private readonly lifetime = new AbortController();
	private isDue = false;

	constructor(private readonly limits: TypedTextLimits) {
		const { signal } = this.lifetime;
		// The caret moves among letters that show, and those show once they have left.
		const options = { capture: true, signal };
		window.addEventListener('pointerdown', sendWhatWaits, options);
		const onKey = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) => {
			if (key.length > 1 || ctrlKey || altKey || metaKey) sendWhatWaits();
		};
		window.addEventListener('keydown', onKey, options);
		const onAnswer = (answered: number) => {
			inFlight = inFlight.filter((sequence) => sequence > answered);
			this.sendIfAllowed();
		};
		app.map.on('inputanswered', ({ inputSequence }) => onAnswer(inputSequence), signal);
		// The new view answers nothing of what has left.
		app.map.on('viewreplaced', () => onAnswer(Number.POSITIVE_INFINITY), signal);
	}

	add(typed: string, send: Send): void {
		text += typed;
		if (sendText) return;
		sendText = send;
		const { wait = 0 } = this.limits;
		this.isDue = wait === 0;
		const onTime = () => {
			this.isDue = true;
			this.sendIfAllowed();
		};
		if (wait) timer = app.timerRegistry.setTimeout('typedtext', onTime, wait);
		else this.sendIfAllowed();
	}

	private sendIfAllowed(): void {
		const { mostInFlight = Number.POSITIVE_INFINITY } = this.limits;
		if (this.isDue && inFlight.length < mostInFlight) sendWhatWaits();
	}

	end(): void {
		this.lifetime.abort();
		sendWhatWaits();
		inFlight = [];
	}
}
