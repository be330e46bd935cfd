/** Gives the selected picture of a text another size or place. Each is one step for Undo. */

import type { Size } from '../../layout/lines';
import { withLook } from '../looks/letterLooks';
import { comparePositions, recordedMarks } from '../TextModel';
import { markInserted } from '../writing/changes';
import { changeMarks } from '../writing/editing';
import { erase } from '../writing/erasing';
import type { PictureSelection } from './PictureSelection';
import { limitPictureSide } from './pictures';

/** Twips between the two sides of a ratio that count as the same: places are rounded on their way. */
const ROUNDED = 30;

export function sizePicture(pictures: PictureSelection, asked: Partial<Size>): boolean {
	const { picture, view } = pictures;
	if (!picture) return false;
	const { most } = picture;
	const { width, height } = { ...picture, ...asked };
	const keepsRatio = Math.abs((width * picture.height) / picture.width - height) < ROUNDED;
	const scale = keepsRatio ? Math.min(1, most.width / width, most.height / height) : 1;
	const size = {
		width: limitPictureSide(Math.max(1, Math.min(most.width, width * scale))),
		height: limitPictureSide(Math.max(1, Math.min(most.height, height * scale))),
	};
	pictures.reportAgain();
	changeMarks(view, (marks) => withLook(marks, size));
	return true;
}

/** Twips below the upper edge of a picture that is carried: it goes into the line that is there. */
const INTO_LINE = 140;

/** Its upper left corner was put somewhere: it goes to the nearest place of the text. */
export function movePicture(pictures: PictureSelection, x: number, y: number): void {
	const { view, layout } = pictures;
	const { text, history, selection } = view;
	const [from, to] = [{ ...selection.from }, { ...selection.to }];
	const target = layout.positionAt(x, y + INTO_LINE);
	pictures.reportAgain();
	if (comparePositions(from, target) <= 0 && comparePositions(target, to) <= 0) return;
	const runs = text
		.read(from, to)[0]
		.runs.map(({ text, marks }) => ({ text, marks: marks & ~recordedMarks }));
	const moved = [{ style: 'text', runs } as const];
	history.together('picture', () => {
		const edit = history.edit('picture');
		const end = text.insert(edit, target, view.isTracking ? markInserted(moved) : moved);
		// Both stay with the text around them.
		const place = { ...end };
		text.followers.add(place);
		erase(view, edit, view.selection);
		text.followers.delete(place);
		const { paragraph, offset } = place;
		view.select({ from: { paragraph, offset: offset - runs[0].text.length }, to: place });
	});
}
