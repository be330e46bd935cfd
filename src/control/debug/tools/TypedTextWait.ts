/** Holds typed letters back for a while, so that those which follow leave with them. */

import { addWaitingInput } from '../../../app/connection/sendInput';
import { app } from '../../../core/app';

type Send = (text: string) => void;

let text = '';
let sendText: Send | undefined;
let timer: number | undefined;

function sendWhatWaits(): void {
	if (!sendText) return;
	const [waiting, send] = [text, sendText];
	app.timerRegistry.clearTimeout(timer);
	text = '';
	sendText = undefined;
	send(waiting);
}

// Everything else that people do goes behind it.
addWaitingInput(sendWhatWaits);

export class TypedTextWait {
	constructor(private readonly milliseconds: number) {}

	add(typed: string, send: Send): void {
		text += typed;
		if (sendText) return;
		sendText = send;
		timer = app.timerRegistry.setTimeout('typedtext', sendWhatWaits, this.milliseconds);
	}

	end(): void {
		sendWhatWaits();
	}
}
