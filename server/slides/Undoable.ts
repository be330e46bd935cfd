import type { Edit } from '../text/TextModel';

/** A value that people change. Changes that were undone don't count. */
export class Undoable<Value> {
	private readonly changes: { edit: Edit; value: Value }[] = [];

	constructor(private first: Value) {}

	get value(): Value {
		const latest = this.changes.findLast(({ edit }) => !edit.undone);
		return latest ? latest.value : this.first;
	}

	set(edit: Edit, value: Value): void {
		this.changes.push({ edit, value });
	}

	/** Those that an undo would bring back, too. */
	get all(): Value[] {
		return [this.first, ...this.changes.map(({ value }) => value)];
	}

	replaceAll(replace: (value: Value) => Value): void {
		this.first = replace(this.first);
		for (const change of this.changes) change.value = replace(change.value);
	}

	isConcernedBy(edit: Edit): boolean {
		return this.changes.some((change) => change.edit === edit);
	}
}
