/** The ways in which a show begins, and what may be in its way. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import { slideViewModes } from '../../protocol/parts';
import { getPresentationInfo } from '../../protocol/slides/show';
import type { SlideShowPresenter } from './SlideShowPresenter';

/** Milliseconds after which a show can begin once the notes are left. */
const AFTER_NOTES = 500;
/** Milliseconds after which a show says that it loads. */
const LONG_START = 500;
/** Milliseconds after which people may pass over a first slide that hasn't come. */
const FIRST_SLIDE = 5000;

export const starting = {
	/** Begins a show on the whole screen, if the browser allows it. */
	_onStart(this: SlideShowPresenter, { startSlideNumber = 0 }: MapEvents['newfullscreen']): void {
		this.begin(startSlideNumber, false);
	},

	/** Begins a show in the place of the editor. */
	_onStartInWindow(
		this: SlideShowPresenter,
		{ startSlideNumber = 0, isWelcomePresentation = false }: MapEvents['newpresentinwindow'],
	): void {
		this.begin(startSlideNumber, true, isWelcomePresentation);
	},

	/**
	 * Whether the screen stands. The slides follow. Browsers give the whole screen only while they handle a key or a
	 * click, so all up to there happens at once.
	 */
	begin(this: SlideShowPresenter, startSlide: number, inWindow: boolean, isWelcome = false): boolean {
		if (!this._mayBegin(startSlide, inWindow)) return this._forgetOthers();
		for (const video of document.querySelectorAll('video')) video.pause();
		this._startSlide = startSlide;
		this._isWelcomePresentation = isWelcome;
		this._beganFollowing = this._isFollowing;
		this._beganAt = performance.now();
		if (!this._makeScreen(inWindow)) return this._forgetOthers();
		this._startingPresentation = true;
		const timer = setTimeout(() => this._showThatItLoads(), LONG_START);
		this._screenLife!.signal.addEventListener('abort', () => clearTimeout(timer));
		this._presentationInfoChanged = false;
		this._slideShowNavigator.disable();
		this._changeSurroundings(inWindow);
		this.sendSlideShowFollowMessage('newfollowmepresentation');
		this.schedulePresentingSnackbarUpdate();
		void this._map.presenterConsole?.open();
		app.socket.sendMessage(getPresentationInfo);
		return true;
	},

	/** Without a connection it takes a while until the server describes the slides. */
	_showThatItLoads(this: SlideShowPresenter): void {
		if (!this._startingPresentation) return;
		[this._slideShowCanvas!.width, this._slideShowCanvas!.height] = [960, 540];
		this.startLoader();
		this._startingPresentation = true;
	},

	hasWaitedForFirstSlide(this: SlideShowPresenter): boolean {
		return performance.now() - this._beganAt > FIRST_SLIDE;
	},

	/** A show doesn't begin: this view leads nobody and follows nobody, unless one is on or waits. */
	_forgetOthers(this: SlideShowPresenter): false {
		if (this._checkAlreadyPresenting() || this._notesLeft) return false;
		this.setLeader(false);
		this.setFollowing(false);
		return false;
	},

	_mayBegin(this: SlideShowPresenter, startSlide: number, inWindow: boolean): boolean {
		const { slidra } = app;
		if (this._map.wopi.DisablePresentation) {
			const text = _('Presentation mode has been disabled for this document');
			this._tell('presentation-disabled-modal', _('Presentation disabled'), text);
		} else if (this._checkAlreadyPresenting()) {
			const text = _('You are already presenting this document');
			this._tell('already-presenting-modal', _('Already presenting'), text);
		} else if (slidra.notesMode || app.activeDocument?.isModeActive(slideViewModes.master.mode)) {
			// There, the server tells of other pages than the slides.
			this._beginAfterNotes(startSlide, inWindow);
		} else if (slidra.areAllSlidesHidden()) {
			this._tell('allslidehidden-modal', _('Empty Slide Show'), _('All slides are hidden.'));
		} else {
			return true;
		}
		return false;
	},

	_tell(this: SlideShowPresenter, id: string, title: string, text: string): void {
		this._map.uiManager.showInfoModal(id, title, text, '', _('OK'));
	},

	/** Begins once the pages of notes are left. Of several shows that wait for that, the last one counts. */
	_beginAfterNotes(this: SlideShowPresenter, startSlide: number, inWindow: boolean): void {
		app.console.debug('SlideShowPresenter._onPrepareScreen: notes mode is enabled, exiting');
		this._notesLeft?.abort();
		const left = new AbortController();
		this._notesLeft = left;
		// The server says both, in either order.
		const look = () => {
			if (app.slidra.notesMode || !app.activeDocument.isModeActive(slideViewModes.normal.mode)) return;
			left.abort();
			setTimeout(() => {
				if (this._notesLeft !== left) return;
				this._notesLeft = undefined;
				this.begin(startSlide, inWindow);
			}, AFTER_NOTES);
		};
		this._map.on('slidramodechanged', look, left.signal);
		app.events.on('contextchange', () => queueMicrotask(look), left.signal);
		this._map.sendVyxCommand(slideViewModes.normal.command);
	},
};
