/**
 * The window of who presents, beside the show; `map.presenterConsole`. It has the slide that shows and the one that comes
 * next, the notes, the time, and buttons that act on the show. It ends with the show, which goes on without it.
 */

import { markup } from '../../app/interface/markup';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { dressWindow } from '../../dom/dressWindow';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { ConsoleScreen } from './ConsoleScreen';

/** Milliseconds in which a new window has come to the front. */
const OPENING = 5000;
const FEATURES = 'popup,width=1100,height=700';

/** How far the notes' text can be scaled. */
const SMALLEST_NOTES = 0.7;
const LARGEST_NOTES = 4;

/** Begins the ids of the previews that are asked for here. */
const PREVIEW = 'presenter-console-';

interface Size {
	width: number;
	height: number;
}

export class PresenterConsole {
	/** From the start of a show with a console until its window is closed: so long the show has no bar. */
	_active = false;
	_proxyPresenter: Window | null = null;
	_screen?: ConsoleScreen;
	/** Ends with the window. */
	private life?: AbortController;
	private _openedAt = 0;
	/** Slides come without what moves. */
	_navigateSkipTransition = false;

	/** The element with the speaker's notes. */
	_notes: HTMLElement | null = null;
	/** How large the notes' text is, in parts of its usual size. It stays for the next show. */
	_notesScale = 1;

	/** Addresses of the pictures of slides, by the index of the slide. */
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

	/** Shows where the talk is: another slide shows, or none any more. */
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

	// --- What the speaker has written for the slide, in a size of their choice

	_showNotes(): void {
		const { _notes: element, _presenter: presenter } = this;
		const index = presenter._slideShowNavigator.currentSlideIndex;
		if (!element || index === undefined) return;
		const html = presenter.getNotesHtml(index);
		const text = presenter.getNotes(index) || _('This slide has no notes.');
		const shown = html ? markup.sanitize(html) : `<p>${markup.escapeHtml(text)}</p>`;
		// Who is reading stays at their line when nothing has changed.
		if (element.dataset.shown === shown) return;
		element.dataset.shown = shown;
		element.innerHTML = shown;
		element.scrollTop = 0;
	}

	_onToggleNotes(event: Event): void {
		if (this._notes?.isConnected) this._onHideNotes(event);
		else this._onShowNotes();
		this._resize();
	}

	_onHideNotes(event?: Event): void {
		const separator = this._find('notes-separator');
		const scaler = this._find('textScaler');
		const button = this._find('notes');
		if (separator) separator.style.color = 'transparent';
		if (scaler) scaler.style.display = 'none';
		if (this._notes) this._notes.style.borderTopColor = 'transparent';
		this._notes?.remove();
		if (button) this.toggleButtonState(button, false);
		event?.stopPropagation();
	}

	_onShowNotes(): void {
		const separator = this._find('notes-separator')!;
		separator.style.color = this._notes!.style.borderTopColor = '';
		this._find('textScaler')!.style.display = '';
		separator.after(this._notes!);
		this.toggleButtonState(this._find('notes')!, true);
	}

	_scaleNotes(factor: number): void {
		this._notesScale = Math.min(LARGEST_NOTES, Math.max(SMALLEST_NOTES, this._notesScale * factor));
		this._notes?.style.setProperty('--notes-scale', String(this._notesScale));
	}

	/** Up and Down are theirs while they have the focus and more text than room. */
	_scrollsNotes({ key, target }: KeyboardEvent): boolean {
		const element = this._notes;
		const hasMore = element !== null && element.scrollHeight > element.clientHeight;
		return target === element && hasMore && (key === 'ArrowUp' || key === 'ArrowDown');
	}

	// --- The slide that shows, as it moves, and a picture of the next one

	/** The frame is gone right after. */
	_drawFrame(frame: CanvasImageSource): void {
		const canvas = this._find('current-slide') as HTMLCanvasElement | null;
		const context = canvas?.getContext('2d');
		if (!canvas || !context) return;
		const pixels = this._proxyPresenter!.devicePixelRatio;
		const [width, height] = [canvas.clientWidth, canvas.clientHeight].map((size) =>
			Math.round(size * pixels),
		);
		if (canvas.width !== width) canvas.width = width;
		if (canvas.height !== height) canvas.height = height;
		if (width && height) context.drawImage(frame, 0, 0, width, height);
	}

	/** The window has another size, or other things in it. */
	_resize(): void {
		this._resizeSlideView('current-view', 'current-slide');
		this._resizeSlideView('next-view', 'next-slide');
		this._showNextSlide();
		this._presenter._slideRenderer?.requestRender();
	}

	_resizeSlideView(viewId: string, imageId: string): void {
		const view = this._find(viewId);
		if (!view) return;
		const image = this._find(imageId);
		const { width, height } = this._fitPreview(view.clientWidth, this._heightLeftForPreview(view, image));
		if (image) Object.assign(image.style, { width: `${width}px`, height: `${height}px` });
	}

	_heightLeftForPreview(view: HTMLElement, image: HTMLElement | null): number {
		const others = [...view.children].filter((child) => child !== image && !child.contains(image));
		const taken = others.reduce((sum, child) => sum + (child as HTMLElement).offsetHeight, 0);
		return Math.max(0, view.clientHeight - taken);
	}

	/** As large as a slide can be in there. */
	_fitPreview(width: number, height: number): Size {
		const options = { fetchThumbnail: false, autoUpdate: false };
		return this._map.previews.getPreview(this._previewId(0), 0, width, height, options);
	}

	// --- The next slide

	_showNextSlide(): void {
		const image = this._find('next-slide') as HTMLImageElement | null;
		const index = this._presenter._slideShowNavigator.currentSlideIndex;
		if (!image || index === undefined) return;
		const next = this._presenter.getNextVisibleSlide(index);
		this._fetchPreview(next, image);
		const address = this._previews[next];
		if (address) image.src = address;
		else image.removeAttribute('src');
	}

	_fetchPreview(index: number, element: HTMLElement): void {
		if (index >= this._getSlidesCount()) return;
		const { offsetWidth, offsetHeight } = element;
		if (!offsetWidth && !offsetHeight) return;
		if (this._previews[index]) return;
		const { width, height } = this._fitPreview(offsetWidth, offsetHeight);
		const options = { autoUpdate: false, slideshow: true };
		this._map.previews.getPreview(this._previewId(index), index, width, height, options);
	}

	/** Once a second: others may have written on it, or the window has grown. */
	_renewNextSlide(): void {
		const { previews } = this._map;
		const index = this._presenter._slideShowNavigator.currentSlideIndex ?? -1;
		const id = this._previewId(this._presenter.getNextVisibleSlide(index));
		const width = this._find('next-slide')?.offsetWidth ?? 0;
		const height = this._find('next-slide')?.offsetHeight ?? 0;
		for (const preview of previews.all) {
			if (preview.id !== id || !('maxWidth' in preview) || !width) continue;
			const isOutdated = preview.invalid || preview.maxWidth < width;
			if (isOutdated) previews.request({ ...preview, maxWidth: width, maxHeight: height, invalid: false });
		}
	}

	_previewId(index: number): string {
		return `${PREVIEW}${index}`;
	}

	_takePreview({ id, partIndex, tile }: MapEvents['tilepreview']): void {
		// The slide may have moved meanwhile.
		if (id !== this._previewId(partIndex)) return;
		this._previews[partIndex] = tile.src;
		this._showNextSlide();
	}

	/** Others work on them during the show. */
	_onSlidesChanged(): void {
		this._previews = [];
		this.update();
	}
}
