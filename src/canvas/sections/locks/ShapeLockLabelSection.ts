/**
 * The label at an object in whose text another person writes: who that is, how busy they are, and a button with which this
 * user gets the text. Whoever writes has time to answer first; from somebody who has left the desk it is taken at once.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { SimplePoint } from '../../../geometry/SimplePoint';
import {
	type TextEditReason,
	textEditArguments,
	textEditCommands,
} from '../../../protocol/objects/textLocks';
import type { RawRectangle } from '../../../protocol/rectangles';
import { OtherViewGraphicSelectionSection } from '../carets/OtherViewGraphicSelectionSection';
import { HTMLObjectSection } from '../HTMLObjectSection';
import {
	approvalMargin,
	approvalTime,
	createAvatar,
	createButton,
	createSpan,
	fillProgress,
	getColor,
	getName,
	keepPresses,
} from './lockElements';
import { closeMessage, showMessage } from './lockMessages';
import { ShapeLockCalloutSection } from './ShapeLockCalloutSection';
import { forgetTakeOver, noteEnd, noteInput, noteTakeOver } from './takenTexts';

/** Milliseconds without a change after which the other person counts as such. */
const activeAfter = 5000;
const inactiveAfter = 30_000;

const TICK = 250;

const statusTexts = {
	editing: () => _('is editing'),
	active: () => _('is active'),
	inactive: () => _('is inactive'),
};

interface Shown {
	statusText: string;
	hideTakeOver: boolean;
	countdownText?: string;
}

export class ShapeLockLabelSection extends HTMLObjectSection {
	static readonly namePrefix = 'ShapeLockLabel ';
	/** By their views: each writes in one text at most. */
	private static readonly sections = new Map<number, ShapeLockLabelSection>();
	private static tickTimer?: number;
	/** What stands above an object itself, so many CSS pixels high: labels stay clear of it. */
	private static above?: { objectId: number; height: number };

	private lockRectangle: RawRectangle = [0, 0, 0, 0];
	private objectId = '';
	/** By its id, as slides may come before it. */
	private part = '';
	private mode = 0;
	private lastInput = Date.now();
	/** When this user has asked for the text. */
	private requestTime?: number;
	private takeOverTime = Number.NEGATIVE_INFINITY;
	private shown?: Shown;

	private readonly status = createSpan('shape-lock-label-status');
	private readonly takeOverButton = createButton(_('Take over'), () => this.onTakeOverClick());
	private readonly wait = createSpan('shape-lock-label-wait');
	private readonly waitText = document.createElement('span');
	private readonly waitBar = createSpan('shape-lock-bar');

	private constructor(private readonly viewId: number) {
		super(ShapeLockLabelSection.namePrefix + viewId, null, null, new SimplePoint(0, 0), 'shape-lock-label');
		this.isAlwaysVisible = false;
		const element = this.getHTMLObject();
		element.role = 'group';
		element.ariaLabel = getName(viewId);
		element.style.backgroundColor = getColor(viewId);
		keepPresses(element);
		const buttons = createSpan('shape-lock-label-buttons');
		this.wait.hidden = true;
		this.wait.append(this.waitText, this.waitBar);
		buttons.append(this.takeOverButton, this.wait);
		const name = createSpan('visuallyhidden', `${getName(viewId)} `);
		element.append(createAvatar(viewId), name, this.status, buttons);
	}

	// What the document layer tells

	/** Without a rectangle the lock has ended. `existing`: it was there before this user. */
	static setLock(
		viewId: number,
		rectangle: RawRectangle | undefined,
		part: string,
		mode: number,
		objectId = '',
		existing = false,
	): void {
		const { sections } = ShapeLockLabelSection;
		let label = sections.get(viewId);
		if (!rectangle) {
			if (label) {
				if (label.requestTime !== undefined) closeMessage();
				app.sectionContainer.removeSection(label.name);
			}
			noteEnd(viewId);
			return;
		}
		if (!label) {
			label = new ShapeLockLabelSection(viewId);
			if (existing) label.lastInput -= activeAfter;
			sections.set(viewId, label);
			app.sectionContainer.addSection(label);
			ShapeLockLabelSection.tickTimer ??= app.timerRegistry.setInterval(
				'shapelocklabel',
				() => {
					const now = Date.now();
					for (const each of sections.values()) each.onTick(now);
				},
				TICK,
			);
		}
		Object.assign(label, { lockRectangle: rectangle, objectId, part, mode });
		label.updatePosition();
		label.render(Date.now());
		app.sectionContainer.requestReDraw();
	}

	/** The view has changed the text or its formatting. */
	static onTextChanged(viewId: number): void {
		noteInput(viewId);
		ShapeLockLabelSection.sections.get(viewId)?.onInput();
	}

	static onTextEditLocked(viewId: number, reason: TextEditReason): void {
		const label = ShapeLockLabelSection.sections.get(viewId);
		if (reason === 'refused') label?.onRefused();
		else if (reason === 'rejected') label?.onRejected();
		else if (reason === 'requested') ShapeLockCalloutSection.showRequest(viewId);
		else if (reason === 'returned') forgetTakeOver(viewId);
		else if (reason === 'takenover') {
			const wasAsked = ShapeLockCalloutSection.takeRequestOf(viewId);
			ShapeLockCalloutSection.close();
			noteTakeOver(viewId, wasAsked, () => ShapeLockLabelSection.sections.has(viewId));
		}
	}

	static removeView(viewId: number): void {
		forgetTakeOver(viewId);
		ShapeLockLabelSection.setLock(viewId, undefined, '', 0);
		ShapeLockCalloutSection.closeIfFrom(viewId);
	}

	static stayClearOf(above: { objectId: number; height: number } | undefined): void {
		ShapeLockLabelSection.above = above;
		for (const label of ShapeLockLabelSection.sections.values()) label.placeElement();
	}

	// What the frames around selected objects tell

	static hasLabel(viewId: number): boolean {
		return ShapeLockLabelSection.sections.has(viewId);
	}

	/** The frame of the view has moved. */
	static update(viewId: number): void {
		ShapeLockLabelSection.sections.get(viewId)?.updatePosition();
	}

	/** The part or mode in view may have changed. */
	static updateVisibilities(): void {
		for (const label of ShapeLockLabelSection.sections.values()) label.checkMyVisibility();
	}

	// Its place

	override onInitialize(): void {
		super.onInitialize();
		app.map.on('zoomend', () => this.updatePosition(), this.signal);
	}

	override onRemove(): void {
		const { sections, tickTimer } = ShapeLockLabelSection;
		const hadFocus = this.getHTMLObject().contains(document.activeElement);
		super.onRemove();
		sections.delete(this.viewId);
		if (hadFocus) app.map.focus();
		if (sections.size) return;
		app.timerRegistry.clearInterval(tickTimer);
		ShapeLockLabelSection.tickTimer = undefined;
	}

	/** At the frame of the same view, which goes round the whole object. */
	private updatePosition(): void {
		const frame = OtherViewGraphicSelectionSection.getViewSection(this.viewId);
		const isAtFrame = frame?.sectionProperties.part === this.part;
		this.setPositionAndSizeFromTwipRectangles([(isAtFrame && frame.rectangle) || this.lockRectangle]);
		this.checkMyVisibility();
	}

	private checkMyVisibility(): void {
		const { _docLayer } = app.map;
		const isShown = _docLayer.getIndexFromPart(this.part) === _docLayer._selectedPart;
		this.setShowSection(isShown && app.activeDocument.isModeActive(this.mode));
	}

	/** Just above the object, and over it where there is no room. */
	protected override placeElement(): void {
		super.placeElement();
		const element = this.getHTMLObject();
		element.hidden = !this.isInSight();
		const [x, y] = app.activeDocument.activeLayout.documentAnchorPosition.map(
			(edge, axis) => Math.round(edge / app.dpiScale) - this.htmlPosition[axis],
		);
		const above = ShapeLockLabelSection.above;
		const distance = 1 + (above?.objectId === Number(this.objectId) ? above.height : 0);
		element.style.transform = `translate(${Math.max(0, x)}px, max(${y}px, -100% - ${distance}px))`;
	}

	// How busy the other person is

	private phaseAt(now: number): keyof typeof statusTexts {
		const idle = now - this.lastInput;
		if (idle < activeAfter) return 'editing';
		return idle < inactiveAfter ? 'active' : 'inactive';
	}

	private onTick(now: number): void {
		// Whoever may no longer write, or can't hear an answer, has nothing to wait for.
		const isLost = !app.map.isEditMode() || !app.socket.connected();
		if (this.requestTime !== undefined && isLost) this.dropRequest();
		if (this.requestTime !== undefined && now - this.requestTime >= approvalTime) {
			closeMessage();
			this.takeOverNow(false);
		}
		this.render(now);
	}

	private render(now: number): void {
		const { requestTime, shown } = this;
		const phase = this.phaseAt(now);
		const isAsking = requestTime !== undefined;
		const seconds = isAsking && Math.ceil(Math.max(0, approvalTime - (now - requestTime)) / 1000);
		const next: Shown = {
			statusText: statusTexts[phase](),
			hideTakeOver: phase === 'editing' || isAsking || !app.map.isEditMode(),
			countdownText: isAsking ? _('Take over in %1 s').replace('%1', String(seconds)) : undefined,
		};
		const isSame =
			next.statusText === shown?.statusText &&
			next.hideTakeOver === shown.hideTakeOver &&
			next.countdownText === shown.countdownText;
		if (isSame) return;
		this.shown = next;
		app.layoutingService.appendLayoutingTask(() => {
			const hadFocus = this.takeOverButton === document.activeElement;
			this.status.textContent = next.statusText;
			this.takeOverButton.hidden = next.hideTakeOver;
			this.wait.hidden = next.countdownText === undefined;
			if (next.countdownText !== undefined) this.waitText.textContent = next.countdownText;
			if (hadFocus && next.hideTakeOver) app.map.focus();
		});
	}

	// Getting the text

	private onTakeOverClick(): void {
		const phase = this.phaseAt(Date.now());
		if (phase === 'active') this.askForText();
		else if (phase === 'inactive') this.takeOverNow(true);
	}

	private askForText(): void {
		this.requestTime = Date.now();
		fillProgress(this.waitBar, approvalTime);
		this.send('request');
		const text = _('%1 needs to approve. After %2 seconds you can edit automatically.');
		const withTime = text.replace('%2', String(approvalTime / 1000));
		showMessage(this.withName(withTime), approvalTime);
		this.render(this.requestTime);
	}

	private takeOverNow(canGiveBack: boolean): void {
		this.requestTime = undefined;
		this.takeOverTime = Date.now();
		this.send('takeOver');
		if (canGiveBack) ShapeLockCalloutSection.showGiveBack(this.viewId, this.objectId);
		app.map.focus();
	}

	private send(command: 'request' | 'takeOver'): void {
		app.map.sendVyxCommand(textEditCommands[command], textEditArguments(this.viewId, this.objectId));
	}

	/** Each key that this user types into the text, and each double click on it, comes here. */
	private onRefused(): void {
		const now = Date.now();
		const isUnderWay = this.requestTime !== undefined || now - this.takeOverTime < approvalMargin;
		if (isUnderWay || !app.map.isEditMode()) return;
		const phase = this.phaseAt(now);
		if (phase === 'inactive') this.takeOverNow(true);
		else if (phase === 'active') {
			showMessage(this.withName(_('%1 is active. Use Take over in the label.')));
		} else showMessage(this.withName(_("You can't edit right now, %1 is actively editing.")));
	}

	private onRejected(): void {
		this.dropRequest(_('%1 rejected your request.'));
	}

	private onInput(): void {
		this.lastInput = Date.now();
		this.dropRequest(_('%1 started typing again, so nothing changes.'));
	}

	private dropRequest(reason?: string): void {
		if (this.requestTime !== undefined) {
			this.requestTime = undefined;
			if (reason) showMessage(this.withName(reason));
			else closeMessage();
		}
		this.render(Date.now());
	}

	private withName(text: string): string {
		return text.replace('%1', () => getName(this.viewId));
	}
}
