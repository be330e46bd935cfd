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

// Commands go behind it.
addWaitingInput(sendWhatWaits);

export class TypedTextWait {
	private readonly lifetime = new AbortController();

	constructor(private readonly milliseconds: number) {
		// The caret moves among letters that show, and those show once they have left.
		const options = { capture: true, signal: this.lifetime.signal };
		window.addEventListener('pointerdown', sendWhatWaits, options);
		const onKey = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) => {
			if (key.length > 1 || ctrlKey || altKey || metaKey) sendWhatWaits();
		};
		window.addEventListener('keydown', onKey, options);
	}

	add(typed: string, send: Send): void {
		text += typed;
		if (sendText) return;
		sendText = send;
		timer = app.timerRegistry.setTimeout('typedtext', sendWhatWaits, this.milliseconds);
	}

	end(): void {
		this.lifetime.abort();
		sendWhatWaits();
	}
}
