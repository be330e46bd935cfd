/**
 * A page of the server in a dialog over the document. It stays out of sight until its page has asked its
 * handler (`FramedPageHandler.ts`) to be shown. Whatever happens in the frame is none of the document's: the
 * dialog is modal, and a frame's keys reach nobody outside it.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import { createModal, type ModalButton, showModal } from '../../dom/modal';
import { Point } from '../../geometry/Point';
import type { FramedPageMessage } from '../../protocol/windowMessages/framedPages';
import type { DocumentView } from '../DocumentView';
import './IFrameDialog.css';

export interface IFrameDialogOptions {
	/** What the ids of the dialog's elements begin with. */
	prefix: string;
	/** By default the prefix. */
	id?: string;
	/** With a title the dialog has a bar to move it by. */
	titlebar?: string;
	/** What screen readers call the page; by default the title of the bar. */
	frameTitle?: string;
	modalButtons?: ModalButton[];
	dialogCssClass?: string;
	/** How the parameters reach the page: in its address, or in the body of a form, which no log keeps. */
	method?: 'get' | 'post';
	onUserClose: () => void;
}

/** Milliseconds in which a page has to load, and then to ask to be shown. */
const LOADING_TIME = 30_000;
const SHOWING_TIME = 10_000;

export class IFrameDialog {
	readonly _container: HTMLDialogElement;
	readonly _iframe = document.createElement('iframe');
	/** The page may send messages from here, and only here does it get any. */
	readonly origin: string;

	private readonly _name: string;
	private _loadTimer?: number;
	private _hasLoaded = false;

	constructor(
		private readonly _map: DocumentView,
		address: string,
		params: Record<string, unknown>,
		readonly options: IFrameDialogOptions,
	) {
		const { prefix, id = prefix, titlebar, frameTitle, modalButtons: buttons, dialogCssClass } = options;
		const url = new URL(address, location.href);
		this.origin = url.origin;
		this._name = id;

		const frame = this._iframe;
		frame.id = frame.name = `${prefix}-frame`;
		frame.title = frameTitle ?? titlebar ?? '';
		frame.addEventListener('load', () => this._onLoad());

		const container = createModal({ id, buttons });
		this._container = container;
		container.className = `vexa-modal vexa-iframe-dialog ${dialogCssClass ?? ''}`;
		container.setAttribute('aria-labelledby', frame.id);
		container.prepend(this._createTitleBar(titlebar), frame);
		container.addEventListener('cancel', (event) => {
			event.preventDefault();
			this._closeByUser();
		});
		// Browsers don't ask twice.
		container.addEventListener('close', () => this._closeByUser());

		this._startTimer(LOADING_TIME);
		const texts = Object.entries(params).map(([name, value]) => [name, String(value ?? '')]);
		if (options.method === 'post') {
			postForm(url.href, frame.name, texts);
		} else {
			for (const [name, text] of texts) url.searchParams.append(name, text);
			frame.src = url.href;
		}
	}

	show(): void {
		if (!this.queryContainer()) return;
		this.clearTimeout();
		this._map._iframeDialog = this;
		if (!this.isVisible()) showModal(this._container);
		this.focus();
	}

	remove(): void {
		this.clearTimeout();
		// First, as closing gives the focus back to the document.
		if (this._map._iframeDialog === this) this._map._iframeDialog = undefined;
		const container = this.queryContainer();
		const wasVisible = this.isVisible();
		if (wasVisible) container?.close();
		container?.remove();
		if (wasVisible) this._map.focusAfterModal();
	}

	postMessage(message: FramedPageMessage): void {
		this._iframe.contentWindow?.postMessage(JSON.stringify(message), this.origin);
	}

	isFrameWindow(source: unknown): boolean {
		return source !== null && source === this._iframe.contentWindow;
	}

	hasLoaded(): boolean {
		return this._hasLoaded;
	}

	isVisible(): boolean {
		return this._container.open;
	}

	/** Nothing once the dialog is no longer in the page. */
	queryContainer(): HTMLDialogElement | undefined {
		return this._container.isConnected ? this._container : undefined;
	}

	/** The page has given a sign of life: it may take its time. */
	clearTimeout(): void {
		app.timerRegistry.clearTimeout(this._loadTimer);
	}

	focus(): void {
		this._iframe.focus();
	}

	private _onLoad(): void {
		// Nobody sees into a page of another server.
		const page = this._iframe.contentDocument;
		// The frame is empty first.
		if (page?.URL === 'about:blank') return;
		this._hasLoaded = true;
		if (!this.isVisible()) this._startTimer(SHOWING_TIME);
		// People at work in it aren't away.
		for (const type of ['keydown', 'pointermove']) {
			page?.addEventListener(type, () => app.idleHandler.notifyActive(), { passive: true });
		}
		// Keys stay in the frame, Escape too.
		page?.addEventListener('keydown', (event) => {
			if (event.key === 'Escape' && !event.defaultPrevented) this._closeByUser();
		});
	}

	/** The handler hears when the page has had its time, and then sees whether it shows. */
	private _startTimer(time: number): void {
		this.clearTimeout();
		const message = JSON.stringify({ MessageId: `${this._name}-load` });
		const tell = () => window.postMessage(message, location.origin);
		this._loadTimer = app.timerRegistry.setTimeout(this._name, tell, time);
	}

	private _closeByUser(): void {
		if (!this.queryContainer()) return;
		this.options.onUserClose();
		this.remove();
	}

	private _createTitleBar(title?: string): HTMLElement {
		const bar = DomUtil.create('div', 'vexa-iframe-dialog-bar');
		if (title) {
			DomUtil.create('h2', '', bar).textContent = title;
			bar.classList.add('movable');
			bar.addEventListener('pointerdown', (event) => this._move(bar, event));
		}
		const close = DomUtil.create('button', '', bar);
		close.type = 'button';
		close.ariaLabel = _('Close');
		close.textContent = '×';
		close.addEventListener('click', () => this._closeByUser());
		return bar;
	}

	/** The bar follows the pointer until it is released, also over the frame, and never leaves the window. */
	private _move(bar: HTMLElement, press: PointerEvent): void {
		if (press.button !== 0 || press.target instanceof HTMLButtonElement) return;
		const start = DomUtil.getPosition(this._container);
		const released = new AbortController();
		const follow = ({ clientX, clientY }: PointerEvent) => {
			const x = Math.max(0, Math.min(clientX, innerWidth)) - press.clientX;
			const y = Math.max(0, Math.min(clientY, innerHeight)) - press.clientY;
			DomUtil.setPosition(this._container, start.add(new Point(x, y)));
		};
		bar.setPointerCapture(press.pointerId);
		bar.addEventListener('pointermove', follow, { signal: released.signal });
		bar.addEventListener('lostpointercapture', () => released.abort(), { signal: released.signal });
	}
}

function postForm(action: string, target: string, texts: string[][]): void {
	const form = document.createElement('form');
	Object.assign(form, { action, target, method: 'post', hidden: true });
	for (const [name, value] of texts) {
		form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }));
	}
	document.body.append(form);
	form.submit();
	form.remove();
}
