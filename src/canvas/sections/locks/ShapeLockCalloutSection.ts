/**
 * Stands below the text that this user writes in while another person asks for it, and for a moment after this user has
 * taken a text without asking. Each has one button; when the time is over, things go on as if nobody had pressed it.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { Pair } from '../../../geometry/SimplePoint';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { textEditArguments, textEditCommands } from '../../../protocol/objects/textLocks';
import { HTMLObjectSection } from '../HTMLObjectSection';
import {
	approvalMargin,
	approvalTime,
	createAvatar,
	createButton,
	createSpan,
	fillProgress,
	getName,
	keepPresses,
	undoTime,
} from './lockElements';

const TICK = 250;
/** CSS pixels between the text and the callout. */
const GAP = 4;

export class ShapeLockCalloutSection extends HTMLObjectSection {
	static readonly sectionName = 'ShapeLockCallout';
	private static section?: ShapeLockCalloutSection;
	/** When each view has asked. They count longer than the callout shows: the other one's clock decides. */
	private static readonly requests = new Map<number, number>();

	private readonly countdown = createSpan('shape-lock-callout-countdown');
	private countdownText?: string;
	private readonly duration: number;
	private sawCursor: boolean;
	private readonly tickTimer: number;

	/** `viewId` is who asks, or who had the text that this user has taken. */
	private constructor(
		private readonly viewId: number,
		private readonly isRequest: boolean,
		private readonly objectId: string,
		private readonly startTime: number,
	) {
		const { sectionName } = ShapeLockCalloutSection;
		super(sectionName, null, null, new SimplePoint(0, 0), 'floating shape-lock-callout', false);
		this.duration = isRequest ? approvalTime : undoTime;
		this.sawCursor = isRequest && app.file.textCursor.visible;
		this.countdown.ariaHidden = 'true';
		const text = document.createElement('span');
		if (isRequest) text.append(createSpan('visuallyhidden', getName(viewId)), ` ${_('wants to edit')}`);
		else text.textContent = _('You took over. Made a mistake?');
		const button = isRequest
			? createButton(_('Reject'), () => this.reject())
			: createButton(_('Cancel'), () => this.giveBack());
		const progress = createSpan('shape-lock-callout-progress');
		progress.ariaHidden = 'true';
		const bar = createSpan('shape-lock-bar');
		progress.append(bar);
		const element = this.getHTMLObject();
		element.role = 'alert';
		keepPresses(element);
		element.append(...(isRequest ? [createAvatar(viewId)] : []), text, this.countdown, button, progress);
		fillProgress(bar, this.duration, Date.now() - startTime);
		this.tickTimer = app.timerRegistry.setInterval('shapelockcallout', () => this.onTick(), TICK);
	}

	static showRequest(viewId: number): void {
		const now = Date.now();
		// The latest one stands last.
		ShapeLockCalloutSection.requests.delete(viewId);
		ShapeLockCalloutSection.requests.set(viewId, now);
		ShapeLockCalloutSection.show(viewId, 'request');
	}

	static showGiveBack(viewId: number, objectId: string): void {
		ShapeLockCalloutSection.show(viewId, 'giveback', objectId);
	}

	private static show(
		viewId: number,
		kind: 'request' | 'giveback',
		objectId = '',
		startTime = Date.now(),
	): void {
		ShapeLockCalloutSection.close();
		const section = new ShapeLockCalloutSection(viewId, kind === 'request', objectId, startTime);
		ShapeLockCalloutSection.section = section;
		app.sectionContainer.addSection(section);
		section.onTick();
		app.sectionContainer.requestReDraw();
	}

	private static isOpen(time: number): boolean {
		return Date.now() - time < approvalTime + approvalMargin;
	}

	/** The view has taken over this user's text: whether it had asked. */
	static takeRequestOf(viewId: number): boolean {
		const { requests } = ShapeLockCalloutSection;
		const time = requests.get(viewId);
		requests.clear();
		return time !== undefined && ShapeLockCalloutSection.isOpen(time);
	}

	static close(): void {
		const { section } = ShapeLockCalloutSection;
		if (!section) return;
		ShapeLockCalloutSection.section = undefined;
		app.sectionContainer.removeSection(section.name);
		app.sectionContainer.requestReDraw();
	}

	/** The view has left the document. */
	static closeIfFrom(viewId: number): void {
		ShapeLockCalloutSection.requests.delete(viewId);
		if (ShapeLockCalloutSection.section?.viewId === viewId) ShapeLockCalloutSection.close();
	}

	/** Whoever goes on writing keeps the text; those who wait for it see that themselves. */
	static onOwnInput(): void {
		ShapeLockCalloutSection.requests.clear();
		if (ShapeLockCalloutSection.section?.isRequest) ShapeLockCalloutSection.close();
	}

	/** A request goes along when its writer leaves one text for another. */
	static onTextCursorVisibility({ detail: { visible } }: { detail: { visible: boolean } }): void {
		const { section, requests } = ShapeLockCalloutSection;
		if (section) {
			if (visible) section.sawCursor = true;
			else if (section.sawCursor) ShapeLockCalloutSection.close();
			return;
		}
		const [viewId, time] = [...requests].at(-1) ?? [];
		if (!visible || viewId === undefined || Date.now() - time! >= approvalTime) return;
		ShapeLockCalloutSection.show(viewId, 'request', '', time);
	}

	private reject(): void {
		const { requests, isOpen } = ShapeLockCalloutSection;
		for (const [viewId, time] of requests) {
			if (isOpen(time)) app.map.sendVyxCommand(textEditCommands.reject, textEditArguments(viewId));
		}
		requests.clear();
		ShapeLockCalloutSection.close();
	}

	private giveBack(): void {
		app.map.sendVyxCommand(textEditCommands.giveBack, textEditArguments(this.viewId, this.objectId));
		ShapeLockCalloutSection.close();
	}

	override onRemove(): void {
		const hadFocus = this.getHTMLObject().contains(document.activeElement);
		app.timerRegistry.clearInterval(this.tickTimer);
		super.onRemove();
		if (hadFocus) app.map.focus();
	}

	private onTick(): void {
		const remaining = this.duration - (Date.now() - this.startTime);
		if (remaining <= 0) {
			ShapeLockCalloutSection.close();
			return;
		}
		const text = _('%1 s').replace('%1', String(Math.ceil(remaining / 1000)));
		if (text !== this.countdownText) {
			this.countdownText = text;
			app.layoutingService.appendLayoutingTask(() => {
				this.countdown.textContent = text;
			});
		}
		this.updatePosition();
	}

	private updatePosition(): void {
		const corner = cornerOfOwnText()?.map(Math.round);
		if (!corner) return;
		const [x, y] = corner;
		if (this.showSection && x === this.position[0] && y === this.position[1]) return;
		this.setPosition(x, y);
		this.setShowSection(true);
	}

	/** Its right edge is that of the text, as far as it stays within the document's area. */
	protected override placeElement(): void {
		super.placeElement();
		const { activeLayout } = app.activeDocument;
		const size = activeLayout.getDocumentAnchorSection()?.size ?? [0, 0];
		const start = activeLayout.documentAnchorPosition;
		const edgeAt = (edge: number, axis: number) => Math.round(edge / app.dpiScale) - this.htmlPosition[axis];
		const left = edgeAt(start[0], 0);
		const right = edgeAt(start[0] + size[0], 0);
		const bottom = edgeAt(start[1] + size[1], 1);
		const x = `max(${left}px, ${Math.min(0, right)}px - 100%)`;
		this.getHTMLObject().style.transform = `translate(${x}, min(${GAP}px, ${bottom}px - 100%))`;
	}
}

/** In core pixels: of the selected object, or of the caret where no object is selected. */
function cornerOfOwnText(): Pair | undefined {
	const { rectangle } = app.definitions.graphicSelection;
	if (rectangle && rectangle.width > 0 && rectangle.height > 0) return [rectangle.pX2, rectangle.pY2];
	const { visible, rectangle: caret } = app.file.textCursor;
	return visible && caret.height > 0 ? [caret.pX2, caret.pY2] : undefined;
}
