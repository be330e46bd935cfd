/** The groups into which people fold the columns or the rows of a sheet. They lie in levels, one within the other. */

export interface OutlineGroup {
	/** Counted from 0, from the outermost on. */
	level: number;
	/** Its place among the groups of its level; level and index name it to the server. */
	index: number;
	/** Its elements, both included. */
	start: number;
	end: number;
	/** It is folded. */
	hidden: boolean;
}

export class DimensionOutlines {
	private constructor(private readonly levels: readonly (readonly OutlineGroup[])[]) {}

	static readonly none = new DimensionOutlines([]);

	/**
	 * Reads "start:size:hidden:visible," for each group, and a blank after each level. A text without a blank has no
	 * groups. Nothing when it can't be read.
	 */
	static read(text: string): DimensionOutlines | undefined {
		const levels = text.split(' ').slice(0, -1);
		const groups = levels.map((line, level) =>
			line
				.split(',')
				.slice(0, -1)
				.map((field, index) => {
					const [start, size, hidden, visible] = field.split(':').map((part) => Number.parseInt(part, 10));
					const isWhole = !Number.isNaN(start + size + hidden + visible);
					return isWhole && { level, index, start, end: start + size - 1, hidden: hidden !== 0 };
				}),
		);
		const areGroups = (level: (OutlineGroup | false)[]): level is OutlineGroup[] =>
			level.length > 0 && !level.includes(false);
		return groups.every(areGroups) ? new DimensionOutlines(groups) : undefined;
	}

	getLevels(): number {
		return this.levels.length;
	}

	/** Calls back for every group that has some of the elements, both ends included: the innermost level first. */
	forEachGroupInRange(first: number, last: number, callback: (group: OutlineGroup) => void): void {
		for (const groups of [...this.levels].reverse()) {
			for (const group of groups) if (group.end >= first && group.start <= last) callback(group);
		}
	}
}
