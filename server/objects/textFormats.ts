/** The commands for what text looks like go to all text of the selected objects while nobody writes in it. */

import { type Command, formattingCommands } from '../messages/commands';
import type { SlidesView } from '../slides/SlidesView';
import { formatCommands } from '../text/reports';
import type { TextView } from '../text/TextView';
import { marksAtCaret } from '../text/writing/editing';
import { OBJECTS_EDIT } from './editing';
import type { ObjectText } from './ObjectText';
import { selectedCellsOf } from './tables/cells';

const marks = new Map<string, number>(formatCommands);

/** Slides have another name for it. */
const fontColor = formattingCommands.find(([name]) => name === '.vyx:FontColor')![1];

export const textFormats = [...formattingCommands, ['.vyx:Color', fontColor] as const].map(
	([name, run]) =>
		[
			name,
			(view: SlidesView, args?: unknown) => {
				const isForObjects = formatTexts(view, (text) => run(text, args), marks.get(name));
				return isForObjects || run(view, args);
			},
		] as const satisfies readonly [string, Command<SlidesView>],
);

/** A `mark` is first set where it lacks, and cleared when all have it. False where there is no such text. */
export function formatTexts(view: SlidesView, format: (view: TextView) => unknown, mark = 0): boolean {
	const texts = textsOfSelected(view);
	if (!texts.length) return false;
	const { objectSelection, selectedCells, history } = view;
	history.checkRight();
	const { ids } = objectSelection;
	const selectWhole = (text: ObjectText) => {
		view.show(text);
		view.select({ from: { paragraph: 0, offset: 0 }, to: text.text.end });
	};
	const lacking = texts.filter((text) => {
		selectWhole(text);
		return !(marksAtCaret(view) & mark);
	});
	history.together(OBJECTS_EDIT, () => {
		for (const text of lacking.length ? lacking : texts) {
			selectWhole(text);
			format(view);
		}
	});
	objectSelection.select(ids);
	view.selectedCells = selectedCells;
	return true;
}

function textsOfSelected(view: SlidesView): ObjectText[] {
	const { objectSelection, objectPage: page, isWriting, slide } = view;
	if (isWriting || !page) return [];
	const cells = selectedCellsOf(view);
	const objects = cells.length
		? cells
		: page.withMembers(objectSelection.objects).flatMap((object) => [object, ...object.cells.flat()]);
	return objects.filter(({ text }) => text).map((object) => slide.textOf(object));
}
