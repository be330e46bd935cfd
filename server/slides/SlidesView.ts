/** One person's view of a presentation or a drawing: the slide it shows and how, and whether text is being written. */

import { a11yEditingInSelectionState } from '../../src/protocol/accessibility';
import { graphicViewSelection, viewLock } from '../../src/protocol/cursors';
import type { Context } from '../../src/protocol/notices';
import { type SlideViewMode, setPart, slideViewModes, viewPart } from '../../src/protocol/parts';
import { EMPTY, writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import { reportSlideComments } from '../comments/slideComments';
import { tellOfComments } from '../comments/tell';
import { LostWordsNotice } from '../dialogs/LostWordsNotice';
import { objectStates } from '../objects/commands/commands';
import { formSwitches } from '../objects/controls/switches';
import type { StoredObject } from '../objects/fields';
import type { ObjectPage } from '../objects/ObjectPage';
import { ObjectSelection } from '../objects/Selection';
import { History } from '../text/History';
import { contextInText, tellOfContext } from '../text/reports';
import type { Position } from '../text/TextModel';
import { TextView, type WrittenPart } from '../text/TextView';
import type { Person, View } from '../View';
import { SLIDE, type Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';

/** Milliseconds for which letters are still on their way to a slide that somebody else has just deleted. */
const LETTERS_UNDERWAY = 1000;

export class SlidesView extends TextView {
	override isWriting = false;
	/** The ids of slides that are selected together, beside the one that is shown. */
	readonly selected = new Set<string>();
	/** For the objects that it makes. */
	readonly reservedIds = new Set<number>();
	/** What is selected on it. */
	readonly objectSelection = new ObjectSelection(this);
	/** What the pointer is to look like; clients that draw objects themselves know it. */
	hearsOfPointer = true;
	/** What Cut and Copy took, for the command Paste. */
	copiedObjects: readonly StoredObject[] = [];
	private viewMode: SlideViewMode = 'normal';
	/** When the slide that was written on was deleted, or the last letter for it came. */
	private textLostAt = Number.NEGATIVE_INFINITY;

	constructor(
		override readonly document: SlidesDocument,
		public slide: Slide,
		...person: Person
	) {
		super(document, slide, new History(document), ...person);
		if (document.hasForm) for (const [name, isOn] of formSwitches) this.switches.set(name, isOn);
	}

	/** The page whose objects can be selected. */
	get objectPage(): ObjectPage | undefined {
		return this.viewMode === 'normal' ? this.slide.objects : undefined;
	}

	/** What the view leafs through. */
	get parts(): Slide[] {
		return this.viewMode === 'master' ? [this.document.master] : this.document.slides;
	}

	override get states(): Record<string, boolean | string | object> {
		const modes = Object.entries(slideViewModes).map(([mode, { command }]) => [
			command,
			mode === this.viewMode,
		]);
		const { parts, part, document } = this;
		const place = `${parts.findIndex(({ id }) => id === part) + 1} of ${parts.length}`;
		return {
			...super.states,
			...Object.fromEntries(modes),
			...objectStates(this),
			...(document.type === 'drawing' ? { PageStatus: `Page ${place}` } : { SlideStatus: `Slide ${place}` }),
		};
	}

	/** Who comes back from the master page is on the slide that they left. */
	lookAt(viewMode: SlideViewMode): void {
		this.viewMode = viewMode;
		this.mode = slideViewModes[viewMode].mode;
		const isStillThere = this.document.slides.includes(this.slide);
		if (viewMode === 'master') this.showText(this.document.master);
		else this.show(isStillThere ? this.slide : this.document.slides[0]);
	}

	/** Shows the slide that many places further on, or the last one there is. */
	turn(steps: number): void {
		const index = this.parts.findIndex(({ id }) => id === this.part) + steps;
		this.show(this.parts[Math.max(0, Math.min(index, this.parts.length - 1))]);
	}

	override show(slide: Slide): void {
		if (this.viewMode === 'master') return;
		this.slide = slide;
		this.showText(this.viewMode === 'notes' ? slide.notes : slide);
	}

	private showText(part: WrittenPart): void {
		if (part.text === this.text) return;
		super.show(part);
		this.isWriting = false;
		this.objectSelection.clear();
	}

	/** Something else is selected. */
	leaveText(): void {
		if (this.isWriting) this.stopWriting();
	}

	stopWriting(): void {
		this.moveTo(this.caret);
		this.isWriting = false;
	}

	/** Beside the page nobody means its text. */
	isOnPage({ x, y }: { x: number; y: number }): boolean {
		const { width = 0, height = 0 } = this.document.drawnPage(this.part, this.mode) ?? {};
		return x >= 0 && y >= 0 && x <= width && y <= height;
	}

	/** The page in whose text it writes. */
	get writtenPage(): ObjectPage | undefined {
		const { isWriting, text, slide } = this;
		return isWriting && text === slide.text ? slide.objects : undefined;
	}

	/** On the slide, or in its notes. */
	get isWritingAnywhere(): boolean {
		return this.isWriting || this.windowText !== undefined;
	}

	/** Whoever writes there types on for a while. */
	loseText(): void {
		this.textLostAt = Date.now();
		new LostWordsNotice(this).open();
	}

	/** Whether a letter that comes now was meant for a slide that is gone, and not for the one in its place. */
	dropsLetter(): boolean {
		if (Date.now() - this.textLostAt >= LETTERS_UNDERWAY) return false;
		this.textLostAt = Date.now();
		return true;
	}

	override setCaret(position: Position, extendSelection?: boolean): void {
		super.setCaret(position, extendSelection);
		this.textLostAt = Number.NEGATIVE_INFINITY;
		this.isWriting = this.viewMode !== 'master';
	}

	override tell(author: View, wasInput: boolean): void {
		if (this.sendNews(setPart.write({ part: this.part }))) this.sendToOthers(this.viewPart());
		this.objectSelection.tell();
		tellOfContext(this);
		const wasWriting = this.told.isWriting;
		if (this.isReadOut && Boolean(wasWriting) !== this.isWriting) this.tellOfWriting();
		super.tell(author, wasInput);
		if (this.told.comments) tellOfComments(this, reportSlideComments(this.document));
		// It grows with the text.
		const place = this.frame;
		const frame = place === EMPTY ? EMPTY : `${this.part} ${this.isWriting} ${place}`;
		if (this.told.frame !== frame) for (const line of this.box()) this.sendToOthers(line);
		this.told.frame = frame;
	}

	override introduce(): string[] {
		return [this.viewPart(), ...super.introduce(this.mode), ...this.box()];
	}

	/** Places on a slide mean nothing on its page of notes: they go by this view's mode. */
	override sendToOthers(line: string | ((mode: number) => string)): void {
		super.sendToOthers(typeof line === 'string' ? line : line(this.mode));
	}

	/** Screen readers forget the text when it is left, and hear it anew when it is written in again. */
	private tellOfWriting(): void {
		const { text } = this.text.paragraphs[this.caret.paragraph];
		const state = { cell: 0, enabled: Number(this.isWriting), selection: 'Text', paragraph: text };
		this.client.send(a11yEditingInSelectionState.write(state));
		this.told.paragraph = undefined;
	}

	private viewPart(): string {
		return viewPart.write({ viewId: this.id, part: this.part });
	}

	override get context(): Context {
		const inText = this.isWriting ? contextInText(this) : undefined;
		const onPage = this.objectSelection.context ?? slideViewModes[this.viewMode].context;
		return { appId: this.document.type, contexts: [inText ?? onPage] };
	}

	/** What others see around the text that is written in, or else around what is selected. */
	private get frame(): string {
		const { layout, text, isWriting, objectSelection } = this;
		if (!isWriting) return writeRectangles(objectSelection.rectangle ? [objectSelection.rectangle] : []);
		const [left, top] = layout.caretAt({ paragraph: 0, offset: 0 });
		const [, lastTop, , lastHeight] = layout.caretAt(text.end);
		return writeRectangle([left, top, SLIDE.width - 2 * left, lastTop + lastHeight - top]);
	}

	private box(): string[] {
		const { id: viewId, part, mode, frame: selection } = this;
		const rectangle = this.isWriting ? selection : EMPTY;
		return [
			graphicViewSelection.write({ viewId, selection, part, mode }),
			viewLock.write({ viewId, rectangle, part, mode, objectId: `text of ${part}`, changed: true }),
		];
	}
}
