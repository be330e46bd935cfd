/** Texts and their paragraphs, which may be drawn one by one. */

import { Range2D } from '../../geometry/Range2D';
import type { Primitive, TextParagraph } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

const BLOCK = 'textHierarchyBlock';
const PARAGRAPH = 'textHierarchyParagraph';

export const paragraphs = {
	// Numbers start again at 0 in each block, so a text inside a paragraph counts its own. The
	// finally puts the outer count, context and depth back even when a child throws.
	_renderTextHierarchyBlock(this: VectorPrimitiveRenderer, context: Context, block: Primitive): void {
		const { _paragraphIndex: index, _textContext: before } = this;
		this._paragraphIndex = 0;
		this._textBlockDepth++;
		try {
			const scale = this._textOverride?.sizeScale ?? 1;
			// Inside another text on the same canvas the state is set up already.
			if (before === context && scale === 1) {
				this._renderChildren(context, block);
				return;
			}
			keepState(context, () => {
				this._setupTextState(context);
				// From here on plain runs draw on this canvas without keeping its state, so the
				// setup has to come first.
				this._textContext = context;
				const center = scale === 1 ? undefined : this._drawnParagraphsCenter(block);
				if (center) {
					// The center stays where it is: with x at 50 and a scale of 2, what stood at
					// 10 comes to 2 * (10 - 50) + 50 = -30.
					const [x, y] = center;
					context.translate(x, y);
					context.scale(scale, scale);
					context.translate(-x, -y);
				}
				this._renderChildren(context, block);
			});
		} finally {
			this._textContext = before;
			this._textBlockDepth--;
			this._paragraphIndex = index;
		}
	},

	_renderTextHierarchyParagraph(
		this: VectorPrimitiveRenderer,
		context: Context,
		paragraph: TextParagraph,
	): void {
		// The count goes up for paragraphs left out too, so a number doesn't depend on the filter.
		if (this._drawsParagraph(this._paragraphIndex++)) this._renderChildren(context, paragraph);
	},

	_drawsParagraph(this: VectorPrimitiveRenderer, index: number): boolean {
		// Where one paragraph is asked for, the skipped ones don't matter. Comparing with
		// undefined lets 0 mean the first.
		const { only, skip } = this._paragraphFilter ?? {};
		return only === undefined ? !skip?.includes(index) : index === only;
	},

	/** About it text grows that is drawn larger. */
	_drawnParagraphsCenter(
		this: VectorPrimitiveRenderer,
		{ children = [] }: Primitive,
	): [x: number, y: number] | undefined {
		// Other children are dropped before the index is read, so it is the number that drawing
		// gives. Paragraphs without bounds add nothing; if none has any, the text keeps its size.
		const range = children
			.filter((child) => child?.type === PARAGRAPH)
			.filter((_, index) => this._drawsParagraph(index))
			.map(({ bounds }: TextParagraph) => Range2D.fromArray(bounds))
			.reduce((all, next) => (all && next ? all.union(next) : (all ?? next)), undefined);
		return range && [(range.minX + range.maxX) / 2, (range.minY + range.maxY) / 2];
	},
};

/** What holds texts that aren't the object's own, or that nobody sees. */
export const passedOver = new Set(['shadow', 'hiddenGeometry', 'exclusiveEditView']);

/** The paragraphs of an object's own text, by their numbers. */
export function collect(primitives: readonly Primitive[] | undefined): TextParagraph[] {
	const block = findBlock(primitives);
	return block?.children?.filter((child) => child?.type === PARAGRAPH) ?? [];
}

/** Nothing else is drawn of it. */
export function isOnlyParagraphs(primitives: readonly Primitive[] | undefined): boolean {
	const [block, ...others] = primitives ?? [];
	// An empty child counts in the length but isn't collected, so the answer is no then.
	return block?.type === BLOCK && !others.length && collect(primitives).length === block.children?.length;
}

function findBlock(primitives: readonly Primitive[] = []): Primitive | undefined {
	for (const primitive of primitives) {
		if (!primitive) continue;
		if (primitive.type === BLOCK) return primitive;
		// The search ends at the first block and doesn't enter it, so texts nested in its
		// paragraphs aren't found.
		const block = passedOver.has(primitive.type) ? undefined : findBlock(primitive.children);
		if (block) return block;
	}
	return undefined;
}

export const paragraphKinds = [
	kind(BLOCK, {
		ownsChildren: true,
		draw: (renderer, context, block) => renderer._renderTextHierarchyBlock(context, block),
	}),
	kind<TextParagraph>(PARAGRAPH, {
		ownsChildren: true,
		draw: (renderer, context, paragraph) => renderer._renderTextHierarchyParagraph(context, paragraph),
	}),
];
