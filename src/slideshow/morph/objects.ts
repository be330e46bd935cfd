/** Which objects of a slide that goes turn into which of the one that comes. */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { collect as paragraphsOf } from '../../vector/text/paragraphs';
import { TextRun } from '../../vector/typing/TextRun';

/** What is on a slide, as `VectorPartData` has it. */
export interface MorphedSlide {
	/** From back to front. */
	readonly order: readonly number[];
	readonly objects: ReadonlyMap<number, VectorEntry>;
}

export interface ObjectMatch {
	/** In the order in which they were found. */
	pairs: [leaving: number, entering: number][];
	leavingOnly: number[];
	enteringOnly: number[];
}

/** Objects whose names begin so and are the same belong together, whatever they are. */
const forcedNamePrefix = '!!';

type KeyOf = (object: VectorEntry) => string | undefined;

/** What tells objects apart, the surest first. */
const keys: KeyOf[] = [
	({ name }) => (name?.startsWith(forcedNamePrefix) ? name : undefined),
	(object) => (object.name ? `${objectMatches.kindOf(object)}\n${object.name}` : undefined),
	(object) => {
		const content = objectMatches.contentOf(object);
		return content === undefined ? undefined : `${objectMatches.kindOf(object)}\n${content}`;
	},
];

export const objectMatches = {
	match(
		leaving: MorphedSlide,
		entering: MorphedSlide,
		leavingHidden?: ReadonlySet<number>,
		enteringHidden?: ReadonlySet<number>,
	): ObjectMatch {
		const pairs: ObjectMatch['pairs'] = [];
		const leavingOnly = new Set(objectMatches.candidates(leaving, leavingHidden));
		const enteringOnly = new Set(objectMatches.candidates(entering, enteringHidden));
		const pair = (one: number, other: number) => {
			pairs.push([one, other]);
			leavingOnly.delete(one);
			enteringOnly.delete(other);
		};
		for (const keyOf of keys) {
			const waiting = new Map<string, number[]>();
			for (const id of enteringOnly) {
				const key = keyOf(objectMatches.objectOf(entering, id));
				if (key === undefined) continue;
				const ids = waiting.get(key);
				if (ids) ids.push(id);
				else waiting.set(key, [id]);
			}
			for (const id of [...leavingOnly]) {
				const other = waiting.get(keyOf(objectMatches.objectOf(leaving, id)) ?? '')?.shift();
				if (other !== undefined) pair(id, other);
			}
		}
		const distances = [...leavingOnly].flatMap((id) => {
			const object = objectMatches.objectOf(leaving, id);
			const alike = [...enteringOnly].map(
				(other) => [other, objectMatches.objectOf(entering, other)] as const,
			);
			return alike
				.filter(([, other]) => objectMatches.kindOf(other) === objectMatches.kindOf(object))
				.map(([otherId, other]) => [objectMatches.centerDistance(object, other), id, otherId] as const);
		});
		distances.sort(([one], [other]) => one - other);
		for (const [, id, other] of distances) {
			if (leavingOnly.has(id) && enteringOnly.has(other)) pair(id, other);
		}
		return { pairs, leavingOnly: [...leavingOnly], enteringOnly: [...enteringOnly] };
	},

	/** What is in a group moves with it. */
	candidates({ order, objects }: MorphedSlide, hidden?: ReadonlySet<number>): number[] {
		return order.filter((id) => {
			const object = objects.get(id);
			return object && !object.kind && !object.parent && !object.emptyPlaceholder && !hidden?.has(id);
		});
	},

	objectOf({ objects }: MorphedSlide, id: number): VectorEntry {
		return objects.get(id)!;
	},

	/** A rectangle and an ellipse differ, too. */
	kindOf({ objectKind, shapeType }: VectorEntry): string {
		return `${objectKind ?? ''}:${shapeType ?? ''}`;
	},

	contentOf({ graphicChecksum, primitives }: VectorEntry): string | undefined {
		if (graphicChecksum !== undefined) return `picture ${graphicChecksum}`;
		const text = paragraphsOf(primitives).map(objectMatches.textOf).join('\n');
		return text.trim() ? `text ${text}` : undefined;
	},

	/** Without the labels of lists. */
	textOf(primitive: Primitive): string {
		if (primitive.type === 'textHierarchyBullet') return '';
		if (TextRun.isTextRun(primitive)) return visibleTextOf(primitive);
		return (primitive.children ?? []).map(objectMatches.textOf).join('');
	},

	/** In twips. */
	centerDistance(one: VectorEntry, other: VectorEntry): number {
		const [[x, y], [otherX, otherY]] = [one, other].map(({ x = 0, y = 0, width = 0, height = 0 }) => [
			x + width / 2,
			y + height / 2,
		]);
		return Math.hypot(otherX - x, otherY - y);
	},
};

/** The piece of its paragraph that a run shows. */
export function visibleTextOf({
	text = '',
	textPosition = 0,
	textLength = text.length,
}: RunPrimitive): string {
	return text.slice(textPosition, textPosition + textLength);
}
