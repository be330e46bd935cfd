/** Counts the words of the text, and goes on counting while people write. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import { TextDocument } from '../text/TextDocument';
import type { TextView } from '../text/TextView';
import { WordCounter } from '../text/WordCounter';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';

/**
 * Shows the words and characters of the view's text as one line, such as "120 / 640". The line
 * that the page has is kept in `shown`; after a change of the document a new one is counted, and
 * sent only if it differs. The widget is built from `shown`, so that has to be set before `words`
 * is called.
 */
export class WordCountDialog extends DialogWindow<TextView> {
	private shown = '';

	protected override describe(): DialogContent {
		this.shown = this.count();
		const counts = {
			type: 'grid',
			id: 'counts',
			children: [
				{ type: 'fixedtext', id: 'words-label', text: 'Words and characters', left: 0, top: 0 },
				{ ...this.words(), left: 1, top: 0 },
			],
		};
		return dialogToClose('WordCountDialog', 'Word Count', [counts], { has_default: true });
	}

	override onDocumentChange(): void {
		const counted = this.count();
		if (counted === this.shown) return;
		this.shown = counted;
		// The place in the grid is given again, just as in the description, since `words` itself
		// doesn't contain it.
		this.update({ ...this.words(), left: 1, top: 0 });
	}

	private words(): WidgetJSON {
		return { type: 'fixedtext', id: 'words', text: this.shown, ariaLive: 'polite' };
	}

	private count(): string {
		const { document, text } = this.view;
		// A document keeps count; the text of a slide is short.
		const counter = document instanceof TextDocument ? document.counter : new WordCounter(text.paragraphs);
		const { words, characters } = counter.total;
		return `${words} / ${characters}`;
	}
}
