import type { Edit } from './edits';

/** A value that people change. Changes that were undone don't count. */
export class Undoable<Value> {
	protected readonly changes: { edit: Edit; value: Value }[] = [];

	constructor(protected first: Value) {}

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

/** A record. Each change sets some of its members, and an undo leaves what others have made of the rest. */
export class UndoableRecord<Fields extends object> extends Undoable<Partial<Fields>> {
	constructor(first: Fields) {
		super(first);
	}

	override get value(): Fields {
		const counting = this.changes.filter(({ edit }) => !edit.undone);
		return Object.assign({}, this.first, ...counting.map(({ value }) => value));
	}
}
