/** The names over other people's text carets. */

import { OtherViewGraphicSelectionSection } from './OtherViewGraphicSelectionSection';
import { TextCursorSection } from './TextCursorSection';

export class CursorHeaderSection {
	/** Shows the name for a while. A view without a caret has none; where the frame around it has one, that is enough. */
	static showCursorHeader(viewId: number): void {
		const caret = TextCursorSection.getViewCursorSection(viewId);
		const frame = OtherViewGraphicSelectionSection.getViewSection(viewId);
		if (caret?.showSection && !frame?.isWrittenIn()) caret.showName();
	}

	static deletePopUpNow(viewId: number): void {
		TextCursorSection.getViewCursorSection(viewId)?.hideName();
	}
}
