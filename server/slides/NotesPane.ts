/** The notes of the slide that a person is at, below it. They are written in like any formatted text in a window. */

import type { EditEngineJSON } from '../../src/protocol/dialogs/richTexts';
import { type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { type DialogContent, DialogWindow } from '../dialogs/DialogWindow';
import { RichText } from '../dialogs/RichText';
import { argumentIn } from '../messages/arguments';
import type { StoredPlace } from '../text/TextView';
import type { Slide } from './Slide';
import type { SlidesView } from './SlidesView';

/**
 * Keeps one text field tied to the slide that a view is at. When the document changes, the pane
 * either lets the field follow its text or, if the view has come to another slide, leaves the old
 * notes and opens those of the new one. Whether somebody writes in the field is read from the
 * view's writer, and this decides about the hint in an empty field and about what is stored for a
 * later return.
 */
const FIELD: EditEngineJSON = {
	type: 'customwidget',
	name: 'editengine',
	id: 'notes',
	aria: { label: 'Notes' },
};

/** What the next server has to know of the pane. */
export interface StoredNotes {
	/** Of who writes there. */
	written?: StoredPlace;
}

class NotesText extends RichText {
	get isWritten(): boolean {
		return this.writer.windowText === this;
	}

	get stored(): StoredNotes {
		return { written: this.isWritten ? this.storedPlace : undefined };
	}

	/**
	 * Without a stored place nobody was writing here, and the field isn't entered. Otherwise it is
	 * entered first, and then the place is restored.
	 */
	goBackTo({ written }: StoredNotes): void {
		if (!written) return;
		this.enter();
		this.returnTo(written);
	}

	/** Until somebody writes there, an empty one says what it is for. */
	private get isEmpty(): boolean {
		return this.writer.windowText !== this && this.text.paragraphs.every(({ text }) => !text);
	}

	protected override get state(): string {
		// Includes the two things that describe() adds, so that a change in either makes another
		// state even if the text stays the same.
		return JSON.stringify([super.state, this.isEmpty, this.writer.isReadOnly]);
	}

	override describe(): EditEngineJSON {
		const description = super.describe();
		const { isReadOnly: readOnly } = this.writer;
		const hint = { paragraphs: [{ text: 'Write notes for the speaker' }], placeholder: true };
		// The hint comes last because its paragraphs replace the real, empty ones in the
		// description. They never get into the notes themselves.
		const data = { ...description.data, readOnly, ...(this.isEmpty ? hint : { placeholder: false }) };
		return { ...description, data };
	}
}

export class NotesPane extends DialogWindow<SlidesView> {
	override readonly id = WindowId.NotesPanel;
	protected override readonly jsontype = 'notespanel';
	/**
	 * The order of these two fields matters: openNotes() reads the slide. While this one is being
	 * set, `current` finds no earlier slide, so a pane opened on the master page begins with the
	 * first slide.
	 */
	private slide = this.current;
	private notes = this.openNotes();

	static show(this: void, view: SlidesView, args?: unknown): void {
		const open = [...view.dialogs.values()].find((dialog) => dialog instanceof NotesPane);
		// Without the argument it toggles: if a pane is open, !open gives false and it closes. As
		// a string, true and 'true' count alike.
		const wanted = String(argumentIn(args, 'BottomPaneSlidra') ?? !open) === 'true';
		if (!wanted) open?.close();
		else if (!open) new NotesPane(view).open();
	}

	/** The master page has no notes: those of the last slide stay. */
	private get current(): Slide {
		const { document, part } = this.view;
		return document.slides.find(({ id }) => id === part) ?? this.slide ?? document.slides[0];
	}

	private openNotes(): NotesText {
		const { text } = this.slide.notes;
		// Edits of notes go into the view's own history.
		return new NotesText(this.view, FIELD, this, undefined, { text, history: this.view.history });
	}

	protected override describe(): DialogContent {
		return { type: 'container', children: [this.notes.describe()] };
	}

	override onEvent(event: WidgetEvent): void {
		const isTyping = event.cmd === 'text' || event.cmd === 'key';
		// Only typing asks dropsLetter(); other events reach the field in any case.
		if (!isTyping || !this.view.dropsLetter()) this.notes.take(event);
	}

	override onDocumentChange(): void {
		const { current } = this;
		if (current === this.slide) {
			this.notes.follow();
			return;
		}
		// Must come before the new field is assigned, since it acts on whatever `notes` holds.
		this.leaveNotes();
		this.slide = current;
		this.notes = this.openNotes();
		this.update(this.notes.describe());
	}

	get isWritten(): boolean {
		return this.notes.isWritten;
	}

	get stored(): StoredNotes {
		return this.notes.stored;
	}

	/** The page still shows it. */
	reopen(stored: StoredNotes): void {
		// Registers the pane without open(), under its id as a string.
		this.view.dialogs.set(String(this.id), this);
		this.notes.goBackTo(stored);
	}

	repeat(): void {
		this.notes.repeat();
	}

	private leaveNotes(): void {
		this.notes.release();
		this.notes.leave();
	}

	override close(): void {
		// The field is left while the pane is still open.
		this.leaveNotes();
		super.close();
	}
}
