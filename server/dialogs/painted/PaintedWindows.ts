/**
 * The windows on somebody's page whose content the server paints, as the engine does with those that have no description
 * of widgets. The page asks for pictures of them, and sends what the person does there.
 */

import { createHash } from 'node:crypto';
import { createCanvas } from '@napi-rs/canvas';
import {
	dialogWindow,
	KEPT_PICTURES,
	paintWindow,
	type WindowChange,
	windowClose,
	windowGesture,
	windowMouse,
	windowPaint,
} from '../../../src/protocol/dialogs/paintedWindows';
import { excerpt, MessageError, type MessageForm } from '../../../src/protocol/forms';
import { removeTextContext, textInput, windowKey } from '../../../src/protocol/input';
import type { Client } from '../../View';
import type { PaintedWindow } from './PaintedWindow';

/** The page: a view of a document, or one that has none yet. */
interface Page {
	client: Client;
	inputSequence: number;
}

/** In pixels of the screen. */
const LARGEST_SIDE = 4000;

type Handler = (windows: PaintedWindows, line: string) => void;

function on<Fields extends { id: string }>(
	{ prefix, read }: Pick<MessageForm<Fields>, 'prefix' | 'read'>,
	handle: (window: PaintedWindow, fields: Fields, windows: PaintedWindows) => void,
): [word: string, handler: Handler] {
	return [
		prefix,
		(windows, line) => {
			const fields = read(line);
			// It may have closed while the message was under way.
			const window = windows.find(fields.id);
			if (window) handle(window, fields, windows);
		},
	];
}

const handlers = new Map([
	on(paintWindow, (window, request, windows) => windows.paint(window, request)),
	on(windowMouse, (window, { type, x, y }) => window.onMouse(type, x, y)),
	on(windowGesture, (window, { type, offset }) => window.onPan(type, offset)),
	on(windowKey, (window, { type, key }) => type === 'input' && window.onKey(key)),
	on(textInput, (window, { text }) => window.onText(text)),
	on(removeTextContext, (window, { before, after }) => window.onRemoval(before, after)),
	on(windowClose, (window, _fields, windows) => windows.forget(window)),
]);

export class PaintedWindows {
	private readonly open = new Map<string, PaintedWindow>();
	/** The hashes of the pictures that the page has; the one that was used last comes last. */
	private readonly sentPictures = new Set<string>();

	constructor(private readonly page: Page) {}

	/** Handles a message that is for a window. Others are the document's. */
	take(word: string, line: string): boolean {
		const handler = handlers.get(word);
		const isText = /^textinput|^removetextcontext/.test(line);
		const [, id = ''] = / id=(\S+)/.exec(line) ?? [];
		// What follows the answer to a window is for the document, also while the page doesn't know that it has closed.
		if (!handler || id === '0' || (isText && !this.find(id))) return false;
		handler(this, line);
		const sequence = isText && / sequence=(\d+)/.exec(line)?.[1];
		// The document has no answer to it, and later ones name a newer input.
		if (sequence) this.page.inputSequence = Number(sequence);
		return true;
	}

	find(id: string): PaintedWindow | undefined {
		return this.open.get(id);
	}

	add(window: PaintedWindow): void {
		this.open.set(String(window.id), window);
	}

	/** With the lists and tooltips in it. */
	forget(window: PaintedWindow): void {
		this.open.delete(String(window.id));
		for (const other of this.open.values()) if (other.parent === window) this.forget(other);
	}

	tell(change: WindowChange): void {
		this.page.client.send(dialogWindow.write(change));
	}

	/** The page begins anew with each connection. */
	forgetPictures(): void {
		this.sentPictures.clear();
	}

	paint(window: PaintedWindow, { id, rectangle, dpiscale }: ReturnType<typeof paintWindow.read>): void {
		const [x, y, width, height] = rectangle;
		const isPossible = [width, height].every((side) => side > 0 && side <= LARGEST_SIDE) && dpiscale > 0;
		if (!isPossible) throw new MessageError(`Impossible picture: ${excerpt(rectangle.join())}`);
		const canvas = createCanvas(width, height);
		const context = canvas.getContext('2d');
		context.translate(-x, -y);
		context.scale(dpiscale, dpiscale);
		window.paint(context);

		const png = canvas.toBuffer('image/png');
		const hash = createHash('sha256').update(png).digest('base64url').slice(0, 16);
		const nopng = this.sentPictures.delete(hash);
		this.sentPictures.add(hash);
		if (this.sentPictures.size > KEPT_PICTURES) {
			this.sentPictures.delete(this.sentPictures.values().next().value!);
		}
		const line = windowPaint.write({ id, width, height, rectangle: rectangle.join(), hash, nopng });
		this.page.client.sendBinary(line, nopng ? undefined : png);
	}
}
