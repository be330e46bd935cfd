/** Selected objects for the browser's clipboard, and objects from there. */

import { getTextSelection, pasteHeader, textSelectionContent } from '../../../src/protocol/input';
import { pasteIntoText, sendSelectedText } from '../../messages/clipboard';
import { type MessageHandler, on } from '../../messages/handler';
import type { SlidesView } from '../../slides/SlidesView';
import { sendSelectedSlides } from '../../slides/slideClipboard';
import { characterFor } from '../../text/pictures/pictures';
import { insertPictureOnSlide } from '../creating/files';
import { writeInSelected } from '../keys';
import { pasteWhole, writeSelection } from './clipboard';
import { selectedIn } from './selected';

export const objectClipboard: MessageHandler[] = [
	on(getTextSelection, (view: SlidesView, asked) => {
		if (asked.kind === 'slide') {
			sendSelectedSlides(view, asked.mimetype.split(','));
			return;
		}
		// Nothing is selected here while the view writes in a text, so the words marked there are
		// sent instead of the object around them.
		const selected = selectedIn(view);
		if (!selected) {
			sendSelectedText(view, asked);
			return;
		}
		// Formats that don't start with "text/" are left out of the answer; the others become its
		// keys.
		const formats = asked.mimetype.split(',').filter((format) => format.startsWith('text/'));
		const content = formats.map((format) => [format, writeSelection(selected, format)]);
		view.client.send(textSelectionContent.write(Object.fromEntries(content)));
	}),

	on(pasteHeader, (view: SlidesView, header, payload) => {
		// An image that characterFor can't use falls through to the pasting of text below.
		const picture = header.mimetype.startsWith('image/') && characterFor(payload);
		if (picture) {
			insertPictureOnSlide(view, picture);
			return;
		}
		const html = header.mimetype.startsWith('text/html') ? new TextDecoder().decode(payload) : '';
		// HTML is first offered as whole objects. If pasteWhole declines, the same payload goes
		// into a text.
		if (pasteWhole(view, html)) return;
		// The assistant has seen its whole text.
		const isAnswer = header.mimetype.startsWith('text/markdown');
		// writeInSelected has to come first: the selection made next reaches to the end of
		// view.text, which must be the text of that object. Who is already writing keeps their own
		// selection, as selectedIn then gives nothing.
		if (isAnswer && selectedIn(view) && writeInSelected(view)) {
			view.select({ from: { paragraph: 0, offset: 0 }, to: view.text.end });
		}
		pasteIntoText(view, header, payload);
	}),
];
