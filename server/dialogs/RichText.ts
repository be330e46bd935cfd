/**
 * A text in a window, with formats. It is written in like the document: by the same keys and, while the page has the
 * focus there, by the same commands.
 */

import type {
	EditEngineJSON,
	EditEngineKey,
	EditEngineParagraph,
	EditEngineRun,
	EditEngineSelection,
} from '../../src/protocol/dialogs/richTexts';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { KEY_MASK, VYXModifier } from '../../src/protocol/modifiers';
import { pressKey } from '../messages/typing';
import { openContextMenu } from '../text/contextMenu';
import { readPlain } from '../text/copying/html';
import { colourOf, hexOf, lookOf } from '../text/looks/letterLooks';
import { paragraphAt } from '../text/movement';
import { tellOfFormat } from '../text/reports';
import { Mark, type Paragraph, type Run, TextModel } from '../text/TextModel';
import { type PartPosition, type TextLayout, TextView, type WrittenPart } from '../text/TextView';
import { type } from '../text/writing/editing';
import type { Edit } from '../undo/edits';
import { type Edited, History } from '../undo/History';
import type { View } from '../View';
import type { Page } from './ListAnswers';
import { styleLooks } from './StylesGallery';

const POINTS_PER_PIXEL = 0.75;

class FieldText implements WrittenPart, Edited<PartPosition> {
	readonly text: TextModel;
	readonly layout: TextLayout;

	constructor(
		readonly id: string,
		paragraphs: readonly Paragraph[],
	) {
		this.text = new TextModel(paragraphs);
		this.layout = layLines(this.text);
	}

	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		const position = this.text.setUndone(edit, undone);
		return position && { part: this, position };
	}

	forgetFinal(): void {
		this.text.forgetFinal();
	}
}

/** Only the page knows where lines break: here each paragraph is one, and places are letters and lines. */
function layLines(text: TextModel): TextLayout {
	const nearest = (x: number, y: number) =>
		y < 0 ? { paragraph: 0, offset: 0 } : text.nearest({ paragraph: Math.floor(y), offset: x });
	return {
		caretAt: ({ paragraph, offset }) => [offset, paragraph, 0, 1],
		positionAt: nearest,
		positionInNextLine: ({ paragraph }, x, step) => nearest(x, paragraph + step),
		endsOfLineAt(position) {
			const { from, to } = paragraphAt(text, position);
			return { start: from, end: to };
		},
		selectionBetween: () => [],
	};
}

export class RichText extends TextView {
	/** What the page has. */
	private shown: string;

	constructor(
		protected readonly writer: View,
		private readonly description: EditEngineJSON,
		private readonly page: Page,
		/** The widgets before and behind it, as the page leaves Tab and Escape to the text. */
		private readonly neighbours?: { previous: string; next: string },
		/** One that belongs to the document, and what takes back changes there. */
		written?: { text: TextModel; history: History<PartPosition> },
	) {
		const paragraphs = (description.data?.paragraphs ?? []).map(readParagraph);
		const own = new FieldText(description.id!, paragraphs);
		const field = written ? { id: own.id, text: written.text, layout: layLines(written.text) } : own;
		// The writer's own client changes with the connection.
		const client = {
			send: (line: string) => writer.client.send(line),
			sendBinary: (line: string, payload?: Uint8Array) => writer.client.sendBinary(line, payload),
		};
		super(writer.document, field, written?.history ?? new History(own), writer.id, writer.userName, client);
		this.shown = this.state;
	}

	describe(): EditEngineJSON {
		const { from, to } = this.selection;
		const selection: EditEngineSelection = {
			startPara: from.paragraph,
			startIndex: from.offset,
			endPara: to.paragraph,
			endIndex: to.offset,
		};
		const paragraphs = this.text.paragraphs.map(writeParagraph);
		return { ...this.description, data: { ...this.description.data, paragraphs, selection } };
	}

	take({ id, type, cmd, data }: WidgetEvent): void {
		if (id === this.description.id && type === 'customwidget') this.answers[cmd]?.(JSON.parse(data) as never);
	}

	/** Shows on the page what any message has changed here. */
	follow(): void {
		const { state } = this;
		if (state === this.shown) return;
		this.shown = state;
		this.page.update(this.describe());
		if (this.writer.windowText === this) tellOfFormat(this);
	}

	/** Its page may lack the latest of it. */
	repeat(): void {
		this.shown = '';
	}

	/** The commands are for this text. */
	protected enter(): void {
		this.writer.windowText = this;
		this.told.format = this.writer.told.format;
		tellOfFormat(this);
	}

	/** The commands are for the document again. Called also when the window closes. */
	release(): void {
		if (this.writer.windowText !== this) return;
		this.writer.windowText = undefined;
		// The page knows what was told last, and the rest is told again.
		Object.assign(this.writer.told, { format: this.told.format, state: undefined });
	}

	/** Whatever makes the description another one. */
	protected get state(): string {
		return JSON.stringify([this.text.version, this.anchor, this.caret, this.chosenMarks]);
	}

	/** By the word of the event. */
	private readonly answers: Record<string, (data: never) => void> = {
		key: ({ keyCode, charCode }: EditEngineKey) => {
			const isCommand = keyCode & (VYXModifier.CTRL | VYXModifier.ALT);
			if (charCode && !isCommand) type(this, readPlain(String.fromCodePoint(charCode)));
			else this.press(keyCode);
		},
		text: ({ text }: { text: string }) => type(this, readPlain(text)),
		selection: ({ startPara, startIndex, endPara, endIndex }: EditEngineSelection) =>
			this.select({
				from: { paragraph: startPara, offset: startIndex },
				to: { paragraph: endPara, offset: endIndex },
			}),
		focus: () => this.enter(),
		blur: () => this.release(),
		contextmenu: () => openContextMenu(this),
	};

	private press(key: number): void {
		const code = key & KEY_MASK;
		const isCtrl = (key & VYXModifier.CTRL) !== 0;
		if (this.neighbours && (code === VYXKey.ESCAPE || code === VYXKey.TAB)) {
			const { previous, next } = this.neighbours;
			const control_id = key & VYXModifier.SHIFT ? previous : next;
			this.page.order({ control_id, action_type: 'grab_focus' });
		} else if (isCtrl && code === VYXKey.Z) this.showChange(this.history.undo());
		else if (isCtrl && code === VYXKey.Y) this.showChange(this.history.redo());
		else pressKey(this, key);
	}

	private showChange(change?: PartPosition): void {
		if (change?.position) this.moveTo(change.position);
	}
}

function readParagraph({ text = '', runs }: EditEngineParagraph): Paragraph {
	const covered: EditEngineRun[] = runs?.length ? runs : [{ start: 0, end: text.length }];
	return { style: 'text', runs: covered.map((run) => readRun(run, text)) };
}

function readRun({ start, end, bold, italic, underline, strikeout }: EditEngineRun, text: string): Run {
	const marks = [
		bold && Mark.bold,
		italic && Mark.italic,
		underline && Mark.underline,
		strikeout && Mark.strikeout,
	];
	return { text: text.slice(start, end), marks: marks.reduce<number>((all, mark) => all | Number(mark), 0) };
}

function writeParagraph({ style, text, runs }: Paragraph & { text: string }): EditEngineParagraph {
	const [size, ownMarks] = styleLooks[style];
	let end = 0;
	return {
		text,
		size: style === 'text' ? undefined : size * POINTS_PER_PIXEL,
		runs: runs.map((run) => {
			const { text } = run;
			const marks = run.marks | ownMarks;
			const start = end;
			end += text.length;
			const color = colourOf(marks);
			const { font, size } = lookOf(marks);
			const isRaised = (marks & Mark.superscript) !== 0;
			return {
				start,
				end,
				bold: (marks & Mark.bold) !== 0,
				italic: (marks & Mark.italic) !== 0,
				underline: marks & Mark.underline ? 'single' : undefined,
				strikeout: (marks & Mark.strikeout) !== 0,
				escapement: isRaised ? 'super' : marks & Mark.subscript ? 'sub' : undefined,
				family: font,
				size,
				color: color ? hexOf(color) : undefined,
			};
		}),
	};
}
