/** The ways in which a show begins, and what may be in its way. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import { slideViewModes } from '../../protocol/parts';
import { getPresentationInfo } from '../../protocol/slides/show';
import type { SlideShowPresenter } from './SlideShowPresenter';

/** Milliseconds after which a show can begin once the notes are left. */
const AFTER_NOTES = 500;

export const starting = {
	/** On the whole screen, if the browser allows it: that is to be asked for while the user's key or click is handled. */
	_onStart(this: SlideShowPresenter, { startSlideNumber = 0 }: MapEvents['newfullscreen']): void {
		if (this.begin(startSlideNumber)) void this._fillScreen();
	},

	/** In the place of the editor. */
	_onStartInWindow(
		this: SlideShowPresenter,
		{ startSlideNumber = 0 }: MapEvents['newpresentinwindow'],
	): void {
		this.begin(startSlideNumber);
	},

	/** Whether the screen stands. The slides follow. */
	begin(this: SlideShowPresenter, startSlide: number): boolean {
		this._startSlide = startSlide;
		if (!this._mayBegin()) return false;
		for (const video of document.querySelectorAll('video')) video.pause();
		this._presentationInfoChanged = this.isAtEnd = false;
		this._createPresenterHTML();
		app.socket.sendMessage(getPresentationInfo);
		return true;
	},

	_mayBegin(this: SlideShowPresenter): boolean {
		const { slidra } = app;
		if (this._map.wopi.DisablePresentation) {
			const text = _('Presentation mode has been disabled for this document');
			this._tell('presentation-disabled-modal', _('Presentation disabled'), text);
		} else if (this._checkAlreadyPresenting()) {
			const text = _('You are already presenting this document');
			this._tell('already-presenting-modal', _('Already presenting'), text);
		} else if (slidra.notesMode) {
			this._beginAfterNotes();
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

	/** The page of notes is left first. No browser grants the whole screen as late as that. */
	_beginAfterNotes(this: SlideShowPresenter): void {
		const arrived = new AbortController();
		const onMode = ({ mode }: MapEvents['slidramodechanged']) => {
			if (mode !== slideViewModes.normal.mode) return;
			arrived.abort();
			setTimeout(() => this.begin(this._startSlide), AFTER_NOTES);
		};
		this._map.on('slidramodechanged', onMode, arrived.signal);
		this._map.sendVyxCommand(slideViewModes.normal.command);
	},
};
