/** What a document counts over all of its pages. */
export class Counters {
	/** 1 is the entry of the page itself, on every page. */
	latestId = 1;
	private readonly taken = new Set<number>();
	private latestVersion = 0;

	/** Before any is taken: new ids begin behind those that stand in the file. */
	reserve(ids: Iterable<number | undefined>): void {
		for (const id of ids) if (isId(id)) this.latestId = Math.max(this.latestId, id);
	}

	/** This id, unless it is another object's or none; no id ever comes twice. */
	take(id?: number): number {
		const own = isId(id) && !this.taken.has(id) ? id : this.latestId + 1;
		this.latestId = Math.max(this.latestId, own);
		this.taken.add(own);
		return own;
	}

	/** Gives the first of so many ids that nobody else gets. */
	reserveNext(count: number): number {
		const first = this.latestId + 1;
		for (let i = 0; i < count; i++) this.take();
		return first;
	}

	/** Of a page that has just changed. */
	nextVersion(): number {
		return ++this.latestVersion;
	}
}

/** Damaged files may name any number, and there must be others behind it. */
const LARGEST = 2 ** 48;

const isId = (id: unknown): id is number =>
	Number.isSafeInteger(id) && (id as number) > 1 && (id as number) < LARGEST;
