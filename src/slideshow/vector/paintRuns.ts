/** Cuts the paint order of a slide into runs of neighbours that an effect moves together, or that stand still. */

import type { PaintRange } from '../../app/vector/SlidraVectorManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { ObjectKind } from '../../protocol/vectors/pages';

/** Positions in the paint order of the slide. */
export interface PaintRun extends PaintRange {
	/** What the effect moves; none for what stands still. */
	owner?: number;
	/** What of the master page is drawn with the slide's background, where a video of it has to lie in between. */
	master?: PaintRange;
}

type Tree = Pick<VectorPartData, 'order' | 'objects'>;

/** Groups in groups, deeper than anybody makes them: broken ones may go in a circle. */
const DEEPEST = 100;

/** An effect on a group moves all that is in it. */
export function ownerOf(
	{ objects }: Tree,
	objectId: number,
	targets: { has(id: number): boolean },
): number | undefined {
	let id: number | undefined = objectId;
	for (let step = 0; step < DEEPEST && id !== undefined; step++) {
		if (targets.has(id)) return id;
		id = objects.get(id)?.parent;
	}
	return undefined;
}

export function paintRuns(tree: Tree, targets: { has(id: number): boolean }): PaintRun[] {
	const runs: PaintRun[] = [];
	for (const [position, id] of tree.order.entries()) {
		const owner = ownerOf(tree, id, targets);
		const last = runs.at(-1);
		if (last && last.owner === owner) last.end = position + 1;
		else runs.push({ start: position, end: position + 1, owner });
	}
	return runs;
}

/** Each video of the master page lies right above what is below it there. */
export function splitAtMasterVideos(
	runs: PaintRun[],
	master: Tree | undefined,
	videoIds: ReadonlySet<number>,
): PaintRun[] {
	const [first, ...others] = runs;
	if (!master || !first || first.start !== 0 || first.owner !== undefined) return runs;
	const split: PaintRun[] = [];
	let start = 0;
	for (const [position, id] of master.order.entries()) {
		if (!videoIds.has(id)) continue;
		split.push({ start: 0, end: 1, master: { start, end: position + 1 } });
		start = position + 1;
	}
	if (!split.length) return runs;
	return [...split, { ...first, master: { start, end: master.order.length } }, ...others];
}

/** Videos and sounds of the master page that the slide doesn't show, as one with a background of its own. */
export function masterVideosLeftOut(
	master: Tree | undefined,
	shownVideoIds: ReadonlySet<number>,
): Set<number> {
	const isLeftOut = (id: number) =>
		master?.objects.get(id)?.objectKind === ObjectKind.media && !shownVideoIds.has(id);
	return new Set(master?.order.filter(isLeftOut));
}
