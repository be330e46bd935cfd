/**
 * Clicks in the document. The first one leaves at once; a double click leaves when no third one has come in
 * time. Whatever else the user does meanwhile goes after it: see `flushPendingClick`.
 */

import { app } from '../../../core/app';
import { Browser } from '../../../dom/Browser';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import type { PressEvent } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { ScrollSection } from '../scrolling/ScrollSection';
import { isAltClick } from './localClicks';
import type { ClickInfo, MouseControl } from './MouseControl';
import { readModifier } from './mousePlaces';
import { pressTakers } from './presses';

/** Clicks that follow each other within so many milliseconds belong together. */
const MULTI_CLICK_TIME = 250;
/** Unless they are further apart, in CSS pixels. A finger never comes back to the very same place. */
const MULTI_CLICK_DISTANCE = 4;
const MULTI_TAP_DISTANCE = 30;

export const mouseClicks = {
	takeClick(this: MouseControl, event: MouseEvent): void {
		const { map } = app;
		const isDesktop = window.mode.isDesktop();
		if (!isDesktop) map.fire('closemobilewizard');
		map.fire('closepopups');
		map.fire('editorgotfocus');

		const isFirst = this.clickTimer === undefined;
		if (isFirst) {
			map._textInput.cancelKeyboardRequest();
			// Before there is a click to send: what was left half written elsewhere is saved when the focus goes.
			map.focus(isDesktop || this.getMobileKeyboardVisibility());
		}
		const click = readClick(this.currentPosition, event);
		if (isAltClick(click.modifier) && this.takeAltClick(click)) {
			this.forgetPendingClick();
			return;
		}
		// Many people set their system to count slower clicks.
		const isSlowDouble = isFirst && event.detail > 1;
		if (isFirst && !isSlowDouble && !this.takeFirstClick(click)) this.sendClick(click, 1);
		this.clickCount = isSlowDouble ? event.detail : this.clickCount + 1;
		this.pendingClickInfo = click;
		this.timeOfClick = event.timeStamp;
		if (isSlowDouble) {
			this.flushPendingClick();
			return;
		}
		if (this.clickCount === 2 && !isDesktop) {
			// A double tap can bring a caret where there was none.
			map._textInput.requestKeyboardWhenCaretAppears();
		}
		app.timerRegistry.clearTimeout(this.clickTimer);
		this.clickTimer = app.timerRegistry.setTimeout(
			'clicktimer',
			() => this.flushPendingClick(),
			MULTI_CLICK_TIME,
		);
	},

	/** With the wizard of a phone open, a tap only puts it away: the caret stays where it is to work. */
	wizardTakesTheTap(): boolean {
		if (window.mode.isDesktop() || !app.map.uiManager.mobileWizard?.isOpen()) return false;
		// A notice there lets the tap through.
		return !document.getElementById('mobile-wizard')?.classList.contains('snackbar');
	},

	/** Whether text is written where the finger has tapped, so that the keyboard may come. */
	getMobileKeyboardVisibility(this: MouseControl): boolean {
		const { x, y } = this.currentPosition;
		const { _docLayer: layer } = app.map;
		if (layer.isPennar()) return true;
		const { cellCursor } = app.tavlo;
		if (layer.isTavlo()) return cellCursor.visible && cellCursor.rectangle.containsPoint([x, y]);
		return app.file.textCursor.visible;
	},

	/** Sends a double or triple click that still waits. The connection calls it before anything else leaves. */
	flushPendingClick(this: MouseControl): void {
		const { pendingClickInfo: click, clickCount } = this;
		if (!click) return;
		this.forgetPendingClick();
		if (clickCount > 1 && !this.takeMultiClick(click, clickCount)) {
			// The third click in a cell goes on from where the double one has put the caret.
			if (clickCount === 3 && app.map._docLayer.isTavlo()) this.sendClick(click, 2);
			this.sendClick(click, clickCount);
		}
		scrollSection()?.completePendingScroll();
	},

	forgetPendingClick(this: MouseControl): void {
		app.timerRegistry.clearTimeout(this.clickTimer);
		this.clickTimer = undefined;
		this.pendingClickInfo = null;
		this.clickCount = 0;
	},

	/**
	 * A press elsewhere begins a click or a drag of its own, however soon it comes, and so does one that was
	 * made later but reaches a busy page together with the last click. As a double click it would select a word
	 * that nobody meant, and the next letter would replace it.
	 */
	endUnrelatedClicks(this: MouseControl, event: PressEvent): void {
		const last = this.pendingClickInfo?.sendingPosition;
		if (!last) return;
		const distance = Math.hypot(last.pX - this.currentPosition.pX, last.pY - this.currentPosition.pY);
		const tolerance = 'touches' in event ? MULTI_TAP_DISTANCE : MULTI_CLICK_DISTANCE;
		const isSoon = event.timeStamp - this.timeOfClick < MULTI_CLICK_TIME;
		if (isSoon && distance <= tolerance * app.dpiScale) return;
		// The view would leave the place that is being pressed.
		const scroll = scrollSection();
		if (scroll) scroll.pendingScrollEvent = null;
		this.flushPendingClick();
	},

	sendClick(this: MouseControl, { sendingPosition, buttons, modifier }: ClickInfo, count: number): void {
		const followsLink = modifier & (VYXModifier.CTRL | VYXModifier.CTRLMAC);
		if (buttons === QFButtons.left && count === 1 && followsLink) app.map._docLayer.followNextCursorJump();
		this.postCoreMouseEvent('buttondown', sendingPosition, count, buttons, modifier);
		this.postCoreMouseEvent('buttonup', sendingPosition, count, buttons, modifier);
	},

	/** Puts the caret as close to a point of the section as it can go. */
	moveCursorToPoint(this: MouseControl, point: SimplePoint, modifier: number): void {
		this.flushPendingClick();
		this.goToPart(point);
		app.map.focus();
		this.sendClick({ sendingPosition: this.currentPosition, buttons: QFButtons.left, modifier }, 1);
	},

	/** The server answers with the menu for what lies there. */
	openContextMenu(this: MouseControl, event: MouseEvent): void {
		this.flushPendingClick();
		if (readModifier(event)) return;
		app.map.focus();
		const press = { place: this.toDocumentPoint(this.currentPosition), modifier: 0 };
		if (pressTakers.first((taker) => taker.menu?.(press))) return;
		this.postCoreMouseEvent('buttondown', this.currentPosition, 1, QFButtons.right, 0);
	},
};

/** It keeps scrolls to the caret until it is known how many clicks there are: see `scrollToPos`. */
function scrollSection(): ScrollSection | undefined {
	return app.sectionContainer.getSectionWithName(CSections.Scroll.name);
}

function readClick(position: SimplePoint, event: MouseEvent): ClickInfo {
	const sendingPosition = position.clone();
	const modifier = readModifier(event);
	// A Mac's way to press the right button.
	if (Browser.mac && modifier === VYXModifier.CTRL) {
		return { sendingPosition, buttons: QFButtons.right, modifier: 0 };
	}
	return { sendingPosition, buttons: QFButtons.left, modifier };
}
