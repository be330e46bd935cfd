/** The objects that are drawn apart from their page, such as those that are being dragged. */
export class DrawnElsewhere {
	ids: ReadonlySet<number> = new Set();
	/** Grows whenever they are others. */
	count = 0;

	set(objectIds: readonly number[]): void {
		const ids = new Set(objectIds);
		if (ids.size === this.ids.size && objectIds.every((id) => this.ids.has(id))) return;
		this.ids = ids;
		this.count++;
	}

	has(objectId: number): boolean {
		return this.ids.has(objectId);
	}

	version(): number {
		return this.count;
	}
}
