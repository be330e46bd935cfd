/** The elements of a painted window: a frame with a title bar, and in it the canvas with the text cursor. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import './paintedWindows.css';

export interface WindowFrame {
	frame: HTMLElement;
	titleBar: HTMLElement;
	titleText: HTMLElement;
	closeButton: HTMLButtonElement;
	/** Holds what the server paints. */
	container: HTMLElement;
	canvas: HTMLCanvasElement;
	/** Stands at the text cursor's top left corner; the cursor itself is in it. */
	cursor: HTMLElement;
	/** Takes the keys as long as the document's text input can't. */
	keyInput: HTMLTextAreaElement;
}

interface FrameOptions {
	width: number;
	height: number;
	title: string;
	uniqueId?: string;
}

/** Not on the page yet. `id` is that of the container. */
export function createFrame(id: string, { width, height, title, uniqueId }: FrameOptions): WindowFrame {
	const frame = create('div', 'qfkdialog_container painted-window ui-dialog');
	frame.classList.toggle('qfkdialog_notitle', !title);
	frame.role = 'dialog';
	// A popup has no name that could be read out.
	if (title) frame.setAttribute('aria-labelledby', `${id}-title`);
	else frame.ariaLabel = _('Dialog');

	const titleBar = create('div', 'ui-dialog-titlebar');
	const titleText = create('h2', 'ui-dialog-title');
	titleText.id = `${id}-title`;
	titleText.textContent = title;
	const closeButton = create('button', 'ui-dialog-titlebar-close');
	closeButton.type = 'button';
	closeButton.ariaLabel = _('Close');
	// Tab goes round in what the server paints.
	closeButton.tabIndex = -1;
	// The keyboard stays where it is.
	titleBar.addEventListener('mousedown', (event) => event.preventDefault());
	titleBar.append(titleText, closeButton);

	const container = create('div', 'qfkdialog');
	container.id = id;
	if (uniqueId) container.dataset.uniqueId = uniqueId;
	const canvas = create('canvas', 'qfkdialog_canvas');
	canvas.id = `${id}-canvas`;
	fitCanvas(canvas, width, height);

	const cursor = create('div', 'tarnel-cursor-container');
	cursor.hidden = true;
	const caret = create('div', 'tarnel-cursor qfkdialog-cursor blinking-cursor');
	caret.id = `${id}-cursor`;
	const keyInput = create('textarea', 'painted-window-keys');
	keyInput.ariaLabel = title || _('Dialog');
	keyInput.tabIndex = -1;
	keyInput.spellcheck = false;
	cursor.append(caret);
	container.append(canvas, keyInput, cursor);
	frame.append(titleBar, container);
	return { frame, titleBar, titleText, closeButton, container, canvas, cursor, keyInput };
}

/** One that fits already keeps its pixels. Says whether it had to change. */
export function fitCanvas(canvas: HTMLCanvasElement, width: number, height: number): boolean {
	const scale = app.roundedDpiScale;
	const [wasWidth, wasHeight] = [canvas.width, canvas.height];
	if (wasWidth !== width * scale) canvas.width = width * scale;
	if (wasHeight !== height * scale) canvas.height = height * scale;
	Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` });
	return wasWidth !== canvas.width || wasHeight !== canvas.height;
}

export function create<Tag extends keyof HTMLElementTagNameMap>(
	tag: Tag,
	className: string,
): HTMLElementTagNameMap[Tag] {
	const element = document.createElement(tag);
	element.className = className;
	return element;
}
