/** What a text input that screen readers can read takes of the server's reports. `TextInput` alone has none of it. */

import type { TableSize } from '../../protocol/accessibility';
import type { ContentControl } from '../../protocol/fields';
import type { InlineElements } from '../tile/notices/inlineElements';

type Inline = Record<'paragraph' | 'before' | 'after', InlineElements>;

/** The paragraphs around the one with the caret, and what the paragraphs hold beside text. */
export type Surroundings = [
	before: string[] | undefined,
	after: string[] | undefined,
	beforeRects: string[] | undefined,
	afterRects: string[] | undefined,
	headingLevel: number,
	beforeLevels: (number | string)[] | undefined,
	afterLevels: (number | string)[] | undefined,
	inline: Inline,
	list: unknown,
	table: unknown,
	area: unknown,
];

/**
 * Offsets count in the paragraph's own text, from 0, without the blanks that `A11yTextInput` puts
 * around it.
 */
export interface AccessibleInput {
	onAccessibilityFocusChanged?(
		content: string,
		position: number,
		start: number,
		end: number,
		listPrefixLength: number,
		force: boolean,
		...surroundings: Surroundings
	): void;
	/**
	 * A selection counts only where `start < end`; otherwise `position` is the caret, so 4, 0, 0
	 * puts it at 4. The paragraph waits while a composition runs or typed text is still
	 * unreported.
	 */
	setA11yFocusedParagraph(
		content: string,
		position: number,
		start: number,
		end: number,
		...surroundings: Surroundings
	): void;
	/**
	 * `inputSequence` is the newest own input that the report reflects: with 7 reported and 8
	 * still pending, the caret stays put. 0 counts as up to date.
	 */
	onAccessibilityCaretChanged?(position: number, inputSequence: number): void;
	/**
	 * Without a sequence, it counts as reflecting all input sent so far.
	 */
	setA11yCaretPosition(position: number): void;
	onAccessibilityTextSelectionChanged(start: number, end: number, inputSequence: number): void;
	onAccessibilityFocusedCellChanged(
		outCount: number,
		inList: TableSize[],
		row: number,
		col: number,
		rowSpan: number,
		colSpan: number,
		paragraph: string | undefined,
	): void;
	/**
	 * With `enabled` false, the area is emptied and its surroundings dropped until a paragraph
	 * gets the focus again.
	 */
	onAccessibilityEditingInSelectionState(
		cell: boolean,
		enabled: boolean,
		selection: string | undefined,
		paragraph: string | undefined,
	): void;
	onAccessibilitySelectionChanged(
		cell: boolean,
		action: string | undefined,
		name: string | undefined,
		text: string | undefined,
		contentControl: ContentControl | undefined,
	): void;
	setA11yHeadings?(values: unknown): void;
}
