/** What one view can undo and redo: its edits, in the order in which it made them. */

import { MessageError } from '../../src/protocol/forms';
import type { Edit } from './edits';

/** Lets an edit no longer count, or count again, and gives the place that this changed, if any. */
export interface Edited<Place> {
	setUndone(edit: Edit, undone: boolean): Place | undefined;
	/** Some edits have become final, and needn't be told apart any more. */
	forgetFinal?(): void;
}

/** An edit as people think of it. The numbers grow over all views. */
interface Step extends Edit {
	readonly number: number;
	readonly kind: string;
	readonly at: Date;
	/** It takes back some of what was typed just before. Who types on has only corrected that. */
	isCorrection: boolean;
}

let latestNumber = 0;

/** A word that is typed is one. What lies further back stays as it is. */
const MOST_STEPS = 500;
/** Final edits are forgotten together, as that goes through the whole document. */
const FORGOTTEN_TOGETHER = 100;

/** The change was somebody's attempt that may fail any day: they are told, and there is nothing to log. */
export class EditRefused extends Error {}

export class History<Place> {
	/** Whether the person may change the document. */
	mayWrite = true;
	mayComment = true;
	/** Called before each edit. Whoever throws there keeps it from being made. */
	beforeEdit: (kind: string) => void = () => {};
	/** Called when a step was undone or redone. */
	afterMove: (step: Step) => void = () => {};
	private readonly done: Step[] = [];
	private readonly undone: Step[] = [];
	/** What the latest edit is made of, while the next of the same kind still belongs to it. */
	private open?: string;
	/** What several changes are made of that belong together. */
	private whole?: Edit;
	/** Edits that have become final since the document has last forgotten any. */
	private finalCount = 0;

	constructor(private readonly document: Edited<Place>) {}

	/** The numbers of the steps, if there are any. */
	get nextToUndo(): number | undefined {
		return this.done.at(-1)?.number;
	}

	get nextToRedo(): number | undefined {
		return this.undone.at(-1)?.number;
	}

	get steps(): readonly Step[] {
		return [...this.done, ...this.undone];
	}

	/** What has just been typed, while the next letters still belong to it. */
	get typing(): Edit | undefined {
		return this.opened('typing');
	}

	/** The latest edit, while the next change of that kind still belongs to it. */
	opened(kind: string): Edit | undefined {
		return this.open === kind ? this.done.at(-1) : undefined;
	}

	/** What the next change belongs to. Letters that are typed in a row, for one, are one edit. */
	edit(kind: string, isCorrection = false): Edit {
		if (kind !== 'comment' || !this.mayComment) this.checkRight();
		if (this.whole) return this.whole;
		this.beforeEdit(kind);
		const latest = this.done.at(-1);
		if (this.open === kind && latest) {
			// Who takes back more by and by may want it again.
			latest.isCorrection = false;
			return latest;
		}
		// Input methods write a word anew with each letter.
		if (this.open && kind === 'typing' && latest?.isCorrection) {
			this.makeFinal(this.done.splice(-1));
			this.open = kind;
			return this.done.at(-1)!;
		}
		const edit: Step = { number: ++latestNumber, kind, at: new Date(), isCorrection };
		this.done.push(edit);
		this.makeFinal(this.undone.splice(0));
		const tooMany = this.done.length - MOST_STEPS;
		if (tooMany >= FORGOTTEN_TOGETHER) this.makeFinal(this.done.splice(0, tooMany));
		this.open = kind;
		return edit;
	}

	/** Nobody will take any of it back. */
	end(): void {
		this.makeFinal([...this.done.splice(0), ...this.undone.splice(0)]);
		this.document.forgetFinal?.();
	}

	private makeFinal(edits: readonly Edit[]): void {
		for (const edit of edits) edit.isFinal = true;
		this.finalCount += edits.length;
		if (this.finalCount < FORGOTTEN_TOGETHER) return;
		this.finalCount = 0;
		this.document.forgetFinal?.();
	}

	/**
	 * Whatever is changed in there is one edit, which it gives. It goes on with an `earlier` one, unless that has been
	 * taken back.
	 */
	together(kind: string, change: () => void, earlier?: Edit): Edit {
		// It may be part of something greater itself.
		if (this.whole) {
			change();
			return this.whole;
		}
		this.close();
		const goesOn = this.done.includes(earlier as Step);
		if (goesOn) this.beforeEdit(kind);
		const whole = goesOn ? earlier! : this.edit(kind);
		this.whole = whole;
		try {
			change();
		} finally {
			this.whole = undefined;
			this.close();
		}
		return whole;
	}

	/** Ends the change that somebody tries who may only read. */
	checkRight(): void {
		if (!this.mayWrite)
			throw new MessageError('Somebody who may only read has tried to change the document.');
	}

	/** The next change is an edit of its own. */
	close(): void {
		this.open = undefined;
	}

	/** As if it had never been made. */
	forget(edit: Edit): void {
		const at = this.done.indexOf(edit as Step);
		if (at < 0) return;
		this.done.splice(at, 1);
		this.document.setUndone(edit, true);
		this.makeFinal([edit]);
		this.close();
	}

	/** Takes back the edit that is still being made, for good. */
	cancel(): void {
		const latest = this.open === undefined ? undefined : this.done.pop();
		if (latest) {
			this.document.setUndone(latest, true);
			this.makeFinal([latest]);
		}
		this.close();
	}

	/** Gives the place that changed, or nothing when there is nothing left to undo. */
	undo(): Place | undefined {
		return this.move(this.done, this.undone, true);
	}

	redo(): Place | undefined {
		return this.move(this.undone, this.done, false);
	}

	undoStep(): Place | undefined {
		return this.step(this.done, this.undone, true);
	}

	redoStep(): Place | undefined {
		return this.step(this.undone, this.done, false);
	}

	/** Edits that no longer show, because somebody else removed their text, are passed over. */
	private move(from: Step[], to: Step[], undone: boolean): Place | undefined {
		let place: Place | undefined;
		while (!place && from.length) place = this.step(from, to, undone);
		return place;
	}

	private step(from: Step[], to: Step[], undone: boolean): Place | undefined {
		this.close();
		const edit = from.pop();
		if (!edit) return undefined;
		to.push(edit);
		const place = this.document.setUndone(edit, undone);
		this.afterMove(edit);
		return place;
	}
}
