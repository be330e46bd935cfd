/** The pop-up that shows where the link under the caret leads. */

import { URLPopUpSection } from '../../../canvas/sections/URLPopUpSection';
import { app, type TextCursor } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { DocumentView } from '../../../map/DocumentView';
import { TextSelections } from '../../TextSelections';

export function showLinksUnderCaret(map: DocumentView, signal: AbortSignal): void {
	let last: TextCursor['link'];
	const follow = ({ hasMoved }: { hasMoved: boolean }) => {
		const { link, rectangle } = app.file.textCursor;
		const isSame = !hasMoved && link?.link === last?.link && link?.text === last?.text;
		last = link;
		if (!link?.link || TextSelections.isMouseSelecting()) {
			URLPopUpSection.closeURLPopUp();
			return;
		}
		// There the link opens from the tap. One that is open stays, unless caret or link are others.
		if (window.mode.isSmallScreenDevice() || (isSame && URLPopUpSection.isOpen())) return;
		URLPopUpSection.showURLPopUP(link.link, new SimplePoint(rectangle.x1, rectangle.y1));
	};
	map.on('caretreported', follow, signal);
}
