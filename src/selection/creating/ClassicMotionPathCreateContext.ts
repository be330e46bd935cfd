/**
 * Draws the path along which an animation moves objects, when the pane of animations asks for one. It makes no object:
 * each target gets an effect. Then the targets are selected again, so that the path shows and another one can follow.
 */

import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import type { Range2D } from '../../geometry/Range2D';
import type { MotionPathRequest } from '../../protocol/objects/creating';
import { objectOf } from '../objects/page';
import { selection } from '../selection';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ClassicPathCreateContext } from './ClassicPathCreateContext';
import type { PathKind } from './PathDrawing';

/** By the names that the pane has for them: which command draws so, and how. All have one open part. */
const ways = new Map<string, { drawnAs: string; kind: PathKind }>([
	['curve', { drawnAs: 'Bezier_Unfilled', kind: { curves: true } }],
	['polygon', { drawnAs: 'Polygon_Unfilled', kind: {} }],
	['freeform', { drawnAs: 'Freeline_Unfilled', kind: { freehand: true } }],
]);

export class ClassicMotionPathCreateContext extends ClassicPathCreateContext {
	/** Once the first of them has more paths than it had. */
	static selectAgain: { targets: number[]; pathCount: number } | null = null;
	static followingTheAnswers = false;

	constructor(
		readonly kind: string,
		readonly targets: MotionPathRequest['targets'],
		readonly duration: number | string,
	) {
		const { drawnAs, kind: way } = ways.get(kind)!;
		super(drawnAs, way);
	}

	static override makes(_command: string): boolean {
		return false;
	}

	static startFor({ kind, targets, duration = 0 }: Partial<MotionPathRequest>): void {
		if (!kind || !ways.has(kind) || !Array.isArray(targets) || !targets.length) return;
		ClassicCreateContext.startWith(new ClassicMotionPathCreateContext(kind, targets, duration));
	}

	static pathCount(target: number): number {
		return objectOf(target)?.motionPaths?.length ?? 0;
	}

	static selectWhenAdded(): void {
		const { selectAgain, pathCount } = ClassicMotionPathCreateContext;
		if (!selectAgain || pathCount(selectAgain.targets[0]) <= selectAgain.pathCount) return;
		ClassicMotionPathCreateContext.selectAgain = null;
		ClassicCreateContext.answered();
		selection.selectObjects(selectAgain.targets);
		selection.updateSelectionSection();
	}

	override command(): string {
		return '.vyx:AddMotionPath';
	}

	override moreArguments(): EngineArguments {
		const { kind, targets, duration } = this;
		const values = { Kind: kind, Targets: JSON.stringify({ targets }), Duration: String(duration) };
		return Object.fromEntries(
			Object.entries(values).map(([name, value]) => [name, { type: 'string', value }]),
		);
	}

	/** Until the server has the effect, the path stays drawn over the page. */
	override wasSent(_box: Range2D): void {
		const targets = this.targets.map(({ id }) => Number(id));
		const pathCount = ClassicMotionPathCreateContext.pathCount(targets[0]);
		ClassicMotionPathCreateContext.selectAgain = { targets, pathCount };
		if (ClassicMotionPathCreateContext.followingTheAnswers) return;
		ClassicMotionPathCreateContext.followingTheAnswers = true;
		vectorChanges.add(() => ClassicMotionPathCreateContext.selectWhenAdded());
	}
}
