/** What one view can undo and redo: the numbers of its edits, in the order in which it made them. */

import type { Position, TextModel } from './TextModel';

export class History {
	private readonly done: number[] = [];
	private readonly undone: number[] = [];
	/** What the latest edit is made of, while the next of the same kind still belongs to it. */
	private open?: string;

	constructor(private readonly text: TextModel) {}

	/** The number for the next change. Letters that are typed in a row, for one, share a number. */
	edit(kind: string): number {
		const latest = this.done.at(-1);
		if (this.open === kind && latest !== undefined) return latest;
		const edit = this.text.newEdit();
		this.done.push(edit);
		this.undone.length = 0;
		this.open = kind;
		return edit;
	}

	/** The next change is an edit of its own. */
	close(): void {
		this.open = undefined;
	}

	/** Gives the place that changed, or nothing when there is nothing left to undo. */
	undo(): Position | undefined {
		return this.move(this.done, this.undone, true);
	}

	redo(): Position | undefined {
		return this.move(this.undone, this.done, false);
	}

	/** Edits that no longer show, because somebody else removed their text, are passed over. */
	private move(from: number[], to: number[], undone: boolean): Position | undefined {
		this.close();
		let place: Position | undefined;
		while (!place && from.length) {
			const edit = from.pop()!;
			to.push(edit);
			place = this.text.setUndone(edit, undone);
		}
		return place;
	}
}
