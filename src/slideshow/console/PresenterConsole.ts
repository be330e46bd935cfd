/**
 * The window of who presents, beside the show; `map.presenterConsole`. It has the slide that shows and the one that comes
 * next, the notes, the time, and buttons that act on the show. It ends with the show, which goes on without it.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import { dressWindow } from '../../dom/dressWindow';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { ConsoleScreen } from './ConsoleScreen';
import { notes } from './notes';
import { slideViews } from './slideViews';

/** Milliseconds in which a new window has come to the front. */
const OPENING = 2000;
const FEATURES = 'popup,width=1100,height=700';

const topics = joinTopics(notes, slideViews);
type Topics = typeof topics;

export interface PresenterConsole extends Topics {}

export class PresenterConsole {
	static {
		addTopics(PresenterConsole, topics);
	}

	/** From the start of a show with a console until its window is closed: so long the show has no bar. */
	_active = false;
	_proxyPresenter: Window | null = null;
	_screen?: ConsoleScreen;
	/** Ends with the window. */
	private life?: AbortController;
	private _openedAt = 0;
	/** Slides come without what moves. */
	_navigateSkipTransition = false;

	// --- notes.ts
	_notes: HTMLElement | null = null;
	/** Of their text, in parts of its usual size. It stays for the next show. */
	_notesScale = 1;

	// --- slideViews.ts
	/** Addresses of pictures, by the index of their slide. */
	_previews: string[] = [];

	constructor(
		readonly _map: DocumentView,
		readonly _presenter: SlideShowPresenter,
	) {
		_map.on('newpresentinconsole', this._onStart, this, _map.signal);
	}

	/** The window comes once the show has its screen (`open`). */
	_onStart({ startSlideNumber, inDocumentWindow = false }: MapEvents['newpresentinconsole']): void {
		const { _map: map, _presenter: presenter } = this;
		if (!presenter._checkAlreadyPresenting()) this._active = true;
		map.fire(inDocumentWindow ? 'newpresentinwindow' : 'newfullscreen', { startSlideNumber });
		if (!presenter._checkAlreadyPresenting() && !presenter._notesLeft) this._active = false;
	}

	/** A browser that is asked for a window first refuses the whole screen. */
	async open(): Promise<void> {
		if (!this._active) return;
		const { signal } = this._presenter._screenLife!;
		signal.addEventListener('abort', () => this._close());
		await this._presenter._screenLeft;
		if (signal.aborted) return;
		const opened = (window.origOpen ?? window.open)('', '_blank', FEATURES);
		if (opened) {
			this._openedAt = performance.now();
			this._fill(opened);
			return;
		}
		this._close();
		// Until then the show covers it.
		signal.addEventListener('abort', () => {
			const text = _('The presenter console was blocked. Please allow pop-ups in your browser.');
			this._map.uiManager.showSnackbar(text, undefined, undefined, -1, false, true);
		});
	}

	hasJustOpened(): boolean {
		return this._proxyPresenter !== null && performance.now() - this._openedAt < OPENING;
	}

	private _fill(opened: Window): void {
		const page = opened.document;
		// An empty window would lay it out as browsers did long ago, and some load the empty page once more.
		page.open();
		page.write('<!doctype html><title></title>');
		page.close();
		page.title = `${_('Presenter Console')}: ${document.title}`;
		const stylesReady = dressWindow(page);
		// The show has made the page light.
		if (this._presenter._wasInDarkMode) page.documentElement.dataset.theme = 'dark';
		// Links in notes.
		page.querySelector('base')!.target = '_blank';
		this._proxyPresenter = opened;
		this._navigateSkipTransition = this._presenter._navigateSkipTransition;
		this._previews = [];
		this._screen = new ConsoleScreen(this);
		page.body.append(this._screen.element);
		this._notes = page.getElementById('notes-text');
		this._listen(opened);
		void stylesReady.then(() => this._proxyPresenter === opened && this._resize());
		opened.focus();
	}

	private _listen(opened: Window): void {
		this.life = new AbortController();
		const { signal } = this.life;
		const { _map: map, _presenter: presenter } = this;
		opened.addEventListener('pagehide', () => this._close(), { signal });
		window.addEventListener('pagehide', () => this._close(), { signal });
		opened.addEventListener('resize', () => this._resize(), { signal });
		opened.addEventListener('keydown', (event) => this._scrollsNotes(event) || presenter._onKey(event), {
			signal,
		});
		map.on('newslideshowframe', ({ frame }) => this._drawFrame(frame), signal);
		map.on('transitionstart', () => this.update(), signal);
		map.on('tilepreview', this._takePreview, this, signal);
		map.on('presentationinfo', this._onSlidesChanged, this, signal);
		const beat = () => {
			this._screen?.tellTime();
			this._renewNextSlide();
		};
		const clock = app.timerRegistry.setInterval('presenterconsole', beat, 1000);
		signal.addEventListener('abort', () => app.timerRegistry.clearInterval(clock));
	}

	/** By the show's end, or by hand: then the show has its bar again. */
	_close(): void {
		const { _proxyPresenter: opened, _presenter: presenter } = this;
		this._active = false;
		this._proxyPresenter = this._notes = null;
		this._screen = undefined;
		this.life?.abort();
		opened?.close();
		if (presenter._checkAlreadyPresenting()) presenter._bringSlideNavBack();
	}

	/** Another slide shows, or none any more. */
	update(): void {
		if (!this._screen) return;
		this._screen.showPlace();
		this._showNotes();
		this._resize();
	}

	_find(id: string): HTMLElement | null {
		return this._proxyPresenter?.document.getElementById(id) ?? null;
	}

	_getSlidesCount(): number {
		return this._presenter._getSlidesCount();
	}

	_onSkipTransitions(): void {
		this._navigateSkipTransition = !this._navigateSkipTransition;
		this._presenter._navigateSkipTransition = this._navigateSkipTransition;
		this._labelSkipButton();
	}

	_labelSkipButton(): void {
		const button = this._find('skip');
		if (!button) return;
		const isOn = this._navigateSkipTransition;
		this.toggleButtonState(button, isOn);
		const label = isOn ? _('Enable Animations') : _('Disable Animations');
		button.textContent = button.ariaLabel = button.dataset.vexatip = label;
	}

	/** One whose name changes says by that how it stands. */
	toggleButtonState(button: HTMLElement, on: boolean): void {
		button.classList.toggle('selected', on);
		if (button.ariaPressed) button.ariaPressed = String(on);
	}
}
